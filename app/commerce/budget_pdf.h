// What a budget's document says and how it looks, as pdfmake wants to be told.
#pragma once

#include <string>
#include <vector>

#include "app/commerce/budget_conditions.h"
#include "app/commerce/buy_cart_items_to_budget.h"
#include "engine/host.h"

namespace app {

struct PurchaseBudgetData {
    static constexpr size_t ITEMS_PER_PAGE = 18;

    std::string projectName, numericCode, currentDate;
    std::vector<BuyCartItemsToBudget> purchaseList;
    BudgetConditions conditions;
    std::string base64ImageLogo;  // a PNG or JPEG file
    engine::Bytes projectImage;   // a JPEG file; none for past purchases
};

// The first page has the home's picture, the next ones the products, the last one the total.
std::string DefinePdf(const PurchaseBudgetData& budget);

}  // namespace app
