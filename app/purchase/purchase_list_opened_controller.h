// The first step of a purchase: what is bought, and how much of it.
#pragma once

#include "engine/ui/build.h"

namespace app {

class DropdownItemOpenedView;
class PaymentWorkflowController;
class PurchaseItem_UIElement;

class PurchaseListOpenedController final : public engine::Component {
public:
    static void Make(DropdownItemOpenedView& view, PaymentWorkflowController& workflow);
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void AddItem(size_t line);
    void AddNamesWithoutPrice();
    void AskToDelete(size_t line, const engine::Ref<PurchaseItem_UIElement>& item);
    void ShowWhetherAnythingIsLeft();

    engine::Ref<PaymentWorkflowController> _paymentWorkflowController;
    engine::Ref<engine::SceneObject> nothingLeft, bar;
    engine::Ref<engine::Button> continueButton;
};

}  // namespace app
