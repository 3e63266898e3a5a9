// The way from the cart to the payment, in three steps: what is bought, where it goes, how it is paid.
#pragma once

#include <optional>
#include <vector>

#include "app/commerce/buy_cart_ui_element.h"
#include "app/ui/widgets/custom_drop_down_view.h"

namespace app {

class PurchaseSummaryView;

// Has the order. The steps show it and change it here.
class PaymentWorkflowController final : public engine::Component {
public:
    void Initialise(CustomDropDownView& steps, PurchaseSummaryView& summary,
                    const std::vector<BuyCart_UIElement>& cartUIElements);

    const std::vector<BuyCart_UIElement>& Lines() const { return _cartUIElements; }
    // Wanted, but nobody can buy it here: some brands have no shop that tells their prices.
    const std::vector<BuyCart_UIElement>& WithoutPrice() const { return withoutPrice; }
    void SetQuantity(size_t line, int quantity);  // the cart follows
    void Remove(size_t line);                     // the cart leaves it out too
    // Begins the page anew when the shop has other prices by now than people have seen here.
    bool ShowChangedPrices() const;
    double PurchaseTotal() const { return CartTotals(_cartUIElements).total; }
    void DownloadBudget();

private:
    void AddSteps();
    engine::Routine AskForPrices();
    void CompareSoon();
    engine::Routine ShowPricesOnceCalm();
    bool IsOccupied() const;
    bool HavePricesChanged() const;

    std::vector<BuyCart_UIElement> _cartUIElements, withoutPrice;
    engine::Ref<CustomDropDownView> _customDropDownView;
    engine::Ref<PurchaseSummaryView> _purchaseSummaryView;
    engine::Ref<DropDownHeaderView> addressStep;
    engine::Ref<DropdownItemControllerView> paymentMethods;  // the last step, shown when the others are done
    std::optional<double> comparison;                        // when the shop's prices are to be compared
};

}  // namespace app
