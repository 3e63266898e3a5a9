// The last step of a purchase: the way to whoever takes the payment, and the budget for those who'd rather
// not.
#pragma once

#include "engine/ui/build.h"

namespace app {

class PaymentWorkflowController;

class PaymentMethodSelector final : public engine::Component {
public:
    static void Make(engine::SceneObject& place, PaymentWorkflowController& workflow);
    void OnEnabled() override;  // the amount may have changed

private:
    void Pay();
    void ShowWaiting();

    engine::Ref<PaymentWorkflowController> _paymentWorkflowController;
    engine::Ref<engine::Button> _paymentButton;
    engine::Ref<engine::Label> amount;
    engine::Ref<engine::SceneObject> waiting;
};

}  // namespace app
