// The cart's lines and totals, and what people do next with them.
#pragma once

#include "app/commerce/buy_cart_ui_element.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

class ComponentBuyCart final : public PanelComponent {
public:
    ComponentBuyCart() : PanelComponent(ComponentType::BUY_CART) {}

    void Build();
    void OnAfterFrame() override;

private:
    using Piece = engine::build::Piece;
    void AddTotals();
    void AddButtons(Piece buttons);
    engine::Routine FollowPrices();
    void Refresh();
    void ShowTotals();
    void GenerateBudget();
    void OpenPaymentView();

    std::vector<BuyCart_UIElement> lines;
    bool isOutdated = true, isLow = false;
    float shownWidth = 0;
    engine::Ref<engine::RowList> rows;
    engine::Ref<engine::SceneObject> nothing, below;
    engine::Ref<engine::Label> subTotal, promotions, total, note;
    engine::Ref<engine::Button> budgetButton, paymentButton;  // the latter only where one can buy
};

}  // namespace app
