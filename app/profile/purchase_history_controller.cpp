#include "app/profile/purchase_history_controller.h"

#include <algorithm>
#include <set>

#include "app/profile/own_records.h"
#include "app/profile/purchase_asset_data.h"
#include "app/profile/user_data_provider.h"
#include "engine/io/culture.h"

namespace app {

// Some shops count the hours up to 24, others up to 12 without a word on the half of the day.
std::optional<std::tm> PurchaseAssetData::Date() const {
    return engine::ReadDate(date, "yyyy/MM/dd HH:mm:ss");
}

// Dates sort like texts. Those that can't be read come last.
static std::string OrderOf(const PurchaseAssetData& purchase) {
    return purchase.Date() ? purchase.date : "";
}

engine::Promise<> PurchaseHistoryController::DownloadPurchaseHistoryOfCurrentUser() {
    return GetOwnRecords<PurchaseAssetData>().Then([](auto purchases) {
        std::stable_sort(purchases.begin(), purchases.end(),
                         [](auto& one, auto& other) { return OrderOf(*one) > OrderOf(*other); });
        std::set<std::string> known;
        std::erase_if(purchases, [&](auto& one) { return !known.insert(one->transactionId).second; });
        UserDataProvider::Instance().PurchaseHistory = std::move(purchases);
    });
}

}  // namespace app
