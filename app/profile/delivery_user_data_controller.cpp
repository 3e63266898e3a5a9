/*
 * Reads, keeps and saves the delivery data of whoever is signed in, and hands the current record
 * to UserDataProvider for others to use. Keep stores what was typed as unsaved, and Save then
 * sends that copy, so Keep has to come first. Saves wait for one another and for the stored record
 * to be read, as its id decides what Store has to do. User ids are remembered beside the data, so
 * that one user's records aren't taken for another's.
 */
#include "app/profile/delivery_user_data_controller.h"

#include "app/core/session.h"
#include "app/profile/delivery_asset_data.h"
#include "app/profile/own_records.h"
#include "app/profile/user_data_provider.h"

namespace app {

// Sets the record and the customer id together; null clears both. The id is read before the record
// is moved away.
static void Provide(std::shared_ptr<DeliveryAssetData> record) {
    auto& provider = UserDataProvider::Instance();
    provider.BraintreeCustomerId = record ? record->braintreeCustomerId : "";
    provider.DeliveryAssetData = std::move(record);
}

engine::Promise<bool> DeliveryUserDataController::DownloadDeliveryDataOfCurrentUser() {
    if (!IsRead()) {  // what is known is somebody else's
        Provide(nullptr);
        // Stays so if the download fails, and the next ReadOnce tries again.
        readOf = 0;
    }
    return GetOwnRecords<DeliveryAssetData>().Then([this](const auto& records) {
        Provide(records.empty() ? nullptr : records.front());
        readOf = Session::m_userId;
        return !records.empty();
    });
}

bool DeliveryUserDataController::IsRead() const {
    return readOf == Session::m_userId;
}

engine::Promise<bool> DeliveryUserDataController::ReadOnce(int32_t user) {
    return readOf == user ? engine::Promise<bool>::Resolved(true) : DownloadDeliveryDataOfCurrentUser();
}

DeliveryUserDataController::Record DeliveryUserDataController::Unsaved() const {
    // Somebody else's data are withheld here, not deleted.
    return unsavedOf == Session::m_userId ? unsaved : nullptr;
}

void DeliveryUserDataController::Keep(const DeliveryAssetData& typed, bool isMeant) {
    // A new object at each call: Store compares pointers to see whether anything was typed since.
    unsaved = std::make_shared<DeliveryAssetData>(typed);
    isUnsavedMeant = isMeant;
    unsavedOf = Session::m_userId;
}

// One after the other: what was slow would else replace what people have corrected since.
engine::Promise<bool> DeliveryUserDataController::Save() {
    const engine::Promise<bool> saved;
    // Puts this save at the end of the queue before waiting for the one ahead. What is sent, and
    // for whom, is fixed now, not when its turn comes; a failed save doesn't stop the next.
    std::exchange(latestSave, saved)
        .WhenSettled([this, saved, sent = unsaved, user = unsavedOf](const auto&) {
            ReadOnce(user).WhenSettled([=, this](const auto&) { Store(sent, user, saved); });
        });
    return saved;
}

void DeliveryUserDataController::Store(const Record& sent, int32_t user, const engine::Promise<bool>& saved) {
    if (user != Session::m_userId) return saved.Reject("Somebody else has signed in");
    // Changes go into a copy, since sent may still be what Unsaved returns.
    const auto record = std::make_shared<DeliveryAssetData>(*sent);
    const auto& stored = UserDataProvider::Instance().DeliveryAssetData;
    if (stored) {
        record->_id = stored->_id;
        record->braintreeCustomerId = stored->braintreeCustomerId;
    }
    record->name = record->file = record->type = DeliveryAssetData::TYPE;
    const auto provide = [record, user] {
        // Asked again because the answer may come after another user has signed in.
        if (user == Session::m_userId) Provide(record);
    };
    const auto finish = [this, saved, sent, record, provide](const std::string& id) {
        record->_id = id;
        provide();
        // If B is typed while A is being saved, A resolves to false and B stays unsaved.
        const bool isLatest = unsaved == sent;
        // An empty id means that nothing is stored, so the typed data remain the only copy.
        if (isLatest && !id.empty()) unsaved = nullptr;
        saved.Resolve(isLatest);
    };
    const auto fail = [saved, provide](const char* reason) {
        provide();  // a purchase goes on with it
        saved.Reject(reason);
    };
    if (record->consentDataSave) {
        WebApi::Instance()->CreateAsset(*record, [fail, finish](const AssetDataResponse& answer) {
            answer._id.empty() ? fail("The delivery data wasn't stored") : finish(answer._id);
        });
    } else if (record->_id.empty()) {
        // Without consent and without an id there is nothing to delete, but that is certain only
        // if the stored data have been read.
        IsRead() ? finish("") : fail("Nobody knows whether delivery data are stored");
    } else {
        WebApi::Instance()->DeleteAssetById(record->_id, [fail, finish](bool isDeleted) {
            isDeleted ? finish("") : fail("The delivery data wasn't deleted");
        });
    }
}

}  // namespace app
