// A line of the cart: a product of the home, how many of it, what it costs and whether it is wanted. Whoever
// goes on to buy gets a copy of the lines and may change quantities there.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/catalogue/catalogue_fwd.h"
#include "app/commerce/stock_control_api.h"

namespace app {

struct BuyCart_UIElement {
    std::shared_ptr<ObjectJson> product;
    int quantity = 1;
    double normalPrice = 0, currentPrice = 0;  // of one, in euros; 0 while unknown
    ProductStockStatus::Status m_itemStatus = ProductStockStatus::Status::CHECKING_STATUS;
    int stock = 0;          // what the retailer has left, when it says so
    bool isWanted = true;   // by the user
    bool isLocked = false;  // can't be had

    bool IncludeInBudget() const { return isWanted && !isLocked && quantity > 0; }
    // What is known by now, as a whole.
    void GetPricesCompleted(const StockControlApi::Prices& products, const ProductStockStatus& status);
};

// Of the included lines, in euros. People pay the total: the tax is a part of it.
struct CartTotals {
    explicit CartTotals(const std::vector<BuyCart_UIElement>& lines);

    double subTotal = 0, promotions = 0, total = 0;  // promotions are negative
    double iva = 0;
    int selectedObjectsQuantity = 0;
};

}  // namespace app
