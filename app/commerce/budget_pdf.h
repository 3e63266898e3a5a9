// What a budget's document says and how it looks, as pdfmake wants to be told.
#pragma once

#include <string>
#include <vector>

#include "app/commerce/buy_cart_items_to_budget.h"
#include "engine/host.h"

namespace app {

struct PurchaseBudgetData {
    std::string projectName, numericCode, currentDate;
    std::vector<BuyCartItemsToBudget> purchaseList;
    engine::Bytes projectImage = {};  // a JPEG; none for past purchases
};

std::string DefinePdf(const PurchaseBudgetData& budget);

}  // namespace app
