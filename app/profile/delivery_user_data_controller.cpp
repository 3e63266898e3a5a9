#include "app/profile/delivery_user_data_controller.h"

#include "app/core/session.h"
#include "app/profile/delivery_asset_data.h"
#include "app/profile/own_records.h"
#include "app/profile/user_data_provider.h"

namespace app {

static void Provide(std::shared_ptr<DeliveryAssetData> record) {
    auto& provider = UserDataProvider::Instance();
    provider.BraintreeCustomerId = record ? record->braintreeCustomerId : "";
    provider.DeliveryAssetData = std::move(record);
}

engine::Promise<bool> DeliveryUserDataController::DownloadDeliveryDataOfCurrentUser() {
    return GetOwnRecords<DeliveryAssetData>().Then([](const auto& records) {
        Provide(records.empty() ? nullptr : records.front());
        return !records.empty();
    });
}

DeliveryUserDataController::Record DeliveryUserDataController::Unsaved() const {
    return unsavedOf == Session::m_userId ? unsaved : nullptr;
}

void DeliveryUserDataController::Keep(const DeliveryAssetData& typed) {
    unsaved = std::make_shared<DeliveryAssetData>(typed);
    unsavedOf = Session::m_userId;
}

engine::Promise<> DeliveryUserDataController::Save() {
    const engine::Promise<> saved;
    const Record sent = unsaved;
    auto record = std::make_shared<DeliveryAssetData>(*sent);
    const auto& stored = UserDataProvider::Instance().DeliveryAssetData;
    record->_id = stored ? stored->_id : "";
    record->name = record->file = record->type = DeliveryAssetData::TYPE;
    const auto keep = [this, saved, sent, record, user = unsavedOf](const AssetDataResponse& answer) {
        if (answer._id.empty()) return saved.Reject("The delivery data wasn't stored");
        record->_id = answer._id;
        if (user == Session::m_userId) Provide(record);
        if (unsaved == sent) unsaved = nullptr;  // nothing was typed since
        saved.Resolve();
    };
    WebApi::Instance()->CreateAsset(*record, keep);
    return saved;
}

}  // namespace app
