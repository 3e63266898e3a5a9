// A past purchase, as the shop has stored it.
#pragma once

#include <ctime>
#include <optional>
#include <vector>

#include "app/commerce/buy_cart_items_to_budget.h"
#include "app/net/records/asset_data.h"

namespace app {

struct PurchaseAssetData : AssetData {
    static constexpr const char* TYPE = "Purchase";

    engine::OptionalText transactionId;
    engine::OptionalText total;  // as the shop has written it
    engine::OptionalText status, customerId;
    engine::OptionalText date;  // "yyyy/MM/dd hh:mm:ss"
    std::vector<BuyCartItemsToBudget> purchases;

    std::optional<std::tm> Date() const;

    ZELMORA_DERIVED_RECORD(PurchaseAssetData, AssetData, transactionId, total, status, customerId, date,
                           purchases)
};

}  // namespace app
