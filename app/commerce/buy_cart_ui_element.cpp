#include "app/commerce/buy_cart_ui_element.h"

#include "app/catalogue/records/object_json.h"
#include "app/commerce/buy_cart_items_to_budget.h"
#include "app/commerce/culture_utils.h"

namespace app {

using Status = ProductStockStatus::Status;

void BuyCart_UIElement::GetPricesCompleted(const StockControlApi::Prices& products,
                                           const ProductStockStatus& status) {
    const bool isAnswered = products && !products->products_stock_prices.empty();
    const auto price = PriceOf(products);
    m_itemStatus = status.GetStatus();
    stock = isAnswered ? products->products_stock_prices[0].stock : 0;
    normalPrice = price ? std::max(price->usual, price->now) : 0;
    currentPrice = price ? price->now : 0;
    isLocked = m_itemStatus == Status::SOLD_OUT || m_itemStatus == Status::NOT_AVAILABLE ||
               (m_itemStatus == Status::NONE && isAnswered);
}

CartTotals::CartTotals(const std::vector<BuyCart_UIElement>& lines) {
    MoneySum normal, current;
    for (const auto& line : lines) {
        if (!line.IncludeInBudget()) continue;
        normal.Add(line.normalPrice, line.quantity);
        current.Add(line.currentPrice, line.quantity);
        selectedObjectsQuantity += line.quantity;
    }
    subTotal = normal.Euros();
    total = current.Euros();
    iva = CultureUtils::CalculateVAT(total);
    promotions = total - subTotal;
}

std::vector<BuyCartItemsToBudget> BuyCartItemsToBudget::Convert_UIElements(
    const std::vector<BuyCart_UIElement>& elements) {
    std::vector<BuyCartItemsToBudget> items;
    for (const auto& line : elements) {
        if (!line.IncludeInBudget()) continue;
        items.push_back({.reference = line.product->_id,
                         .quantity = line.quantity,
                         .description = line.product->GetNameLanguage(),
                         .unitPrice = line.currentPrice,
                         .brand = line.product->brand});
    }
    return items;
}

double BuyCartItemsToBudget::Total(const std::vector<BuyCartItemsToBudget>& lines) {
    MoneySum total;
    for (const auto& line : lines) total.Add(line.unitPrice, line.quantity);
    return total.Euros();
}

}  // namespace app
