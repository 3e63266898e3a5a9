// The purchase list in short: the pictures of what is bought, in a row that two arrows move.
#pragma once

#include "engine/ui/build.h"

namespace app {

class DropDownItemCompletedView;
class PaymentWorkflowController;

class CarouselController_UIElement final : public engine::Component {
public:
    static void Make(DropDownItemCompletedView& view, PaymentWorkflowController& workflow);
    void OnEnabled() override;  // the list may have changed
    void OnFrame() override;

    void Next() { Move(1); }
    void Previous() { Move(-1); }

private:
    void FillCarouselItems();
    void Move(int way);

    engine::Ref<PaymentWorkflowController> _paymentWorkflowController;
    engine::Ref<engine::Button> previousButton, nextButton;
    engine::Ref<engine::ScrollView> carouselScroll;
};

}  // namespace app
