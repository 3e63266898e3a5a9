/*
 * Lays out the purchase page: the steps and a summary, side by side on a wide display and one
 * below the other on a narrow one. InitializeView builds the parts and has to run before Populate,
 * which looks them up and hands them to the workflow with the lines to buy. Each frame compares
 * the display's width with the arrangement in use and changes it when needed.
 */
#include "app/purchase/complete_payment_view.h"

#include <algorithm>

#include "app/core/texts/localization_helper.h"
#include "app/purchase/payment_workflow_controller.h"
#include "app/purchase/purchase_summary_view.h"
#include "app/ui/events/panel_events.h"
#include "engine/host.h"

namespace app {

using namespace engine::build;
using engine::Align;

static constexpr float WIDTH = 1080, SUMMARY_WIDTH = 320;
static constexpr float LEAST_FOR_BOTH = 900;  // for the summary beside the steps

namespace {

// Goes along with whoever scrolls down the steps, if it stands beside them.
class StaysInSight final : public engine::Component {
public:
    engine::Ref<engine::RectTransform> steps;

    void OnAfterFrame() override {
        constexpr float MARGIN = 24;  // below the window's upper edge
        const auto& place = *Get<engine::RectTransform>();
        const auto& window = Owner().GetAbove<engine::ScrollView>()->Element();
        // How far the place's top has gone above the window's, plus the margin. The padding moves
        // the child and not the place itself, so the result doesn't feed back into this.
        const float hidden = place.OnScreen().Top() - window.OnScreen().Top() + MARGIN;
        // Measured with the child, since the place's own height includes the padding. Steps of 900
        // and a summary of 300 let it go down by 600 at most.
        const float room = steps->Size().y - place.Children()[0]->Size().y;
        const bool isBeside = place.OnScreen().x >= steps->OnScreen().Right();
        // A summary taller than the steps gives a negative room, and clamp needs an upper bound
        // that isn't below the lower one.
        const float goal = isBeside ? std::clamp(hidden, 0.f, std::max(room, 0.f)) : 0;
        // Touches the layout only when the value has changed.
        if (goal != std::exchange(down, goal)) Piece(Owner()).Padding({0, 0, goal, 0});
    }

private:
    float down = 0;
};

}  // namespace

static bool IsNarrow() {
    return engine::Host::Current().display.Shape().size.x < LEAST_FOR_BOTH;
}

Piece CompletePaymentView::MakeActions(engine::SceneObject& step) {
    // The parent of the scrolling part, so that the bar stays put while the step scrolls.
    engine::SceneObject& page = *step.GetAbove<engine::ScrollView>()->Owner().Parent();
    Piece bar = Column(page, "Actions").FillWidth().Align(Align::Top);
    bar.Edge(Align::Top);
    return Row(bar).FillWidth().MaxWidth(WIDTH).Padding({IsNarrow() ? 20.f : 28.f, 10});
}

void CompletePaymentView::InitializeView() {
    UIEvents::Trigger_AnimClosePanel(PanelContainer::TOP);  // the cart, which was on the way here
    Piece all = Column(Owner(), "Purchase").FillWidth().MaxWidth(WIDTH).Gap(12);
    Piece title = Row(all, "Title").Padding({4, 0});
    Text(title, Localized("PAY_FORM_26", "Tu compra"), engine::type::PageTitle);
    Piece both = Element(all, "Parts").FillWidth();
    // Both layouts sit on the same element, and Arrange leaves one of them enabled.
    both.Add<engine::RowLayout>().SetSpacing(40);
    both.Add<engine::ColumnLayout>().SetSpacing(24);
    Piece steps = Column(both, "Steps").FillWidth();
    steps.Add<CustomDropDownView>();
    Piece sums = Column(both, "Summary");
    PurchaseSummaryView::Make(sums);
    sums.Add<StaysInSight>().steps = steps;
    // Arrange works on these three, so they are set before it is called.
    page = all;
    parts = both;
    summary = sums;
    Arrange();
}

void CompletePaymentView::Arrange() {
    // Kept for OnFrame, which arranges again only when the answer differs.
    isNarrow = IsNarrow();
    Piece(*page).Padding(isNarrow ? engine::Insets{16, 16, 20, 40} : engine::Insets{24, 24, 36, 40});
    parts->Get<engine::RowLayout>()->SetEnabled(!isNarrow);
    parts->Get<engine::ColumnLayout>()->SetEnabled(isNarrow);
    isNarrow ? Piece(*summary).FillWidth() : Piece(*summary).Width(SUMMARY_WIDTH);
}

// What is held in hands may be turned round at any time.
void CompletePaymentView::OnFrame() {
    if (isNarrow != IsNarrow()) Arrange();
}

void CompletePaymentView::Populate(const Options& args) {
    Owner().Add<PaymentWorkflowController>().Initialise(*Owner().GetBelow<CustomDropDownView>(),
                                                        *Owner().GetBelow<PurchaseSummaryView>(),
                                                        OptionAt<std::vector<BuyCart_UIElement>>(args, 0));
}

}  // namespace app
