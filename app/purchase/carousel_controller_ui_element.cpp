/*
 * Shows the lines of a purchase as a row of picture tiles that scrolls sideways. Make builds the
 * frame once: a masked window with the row inside, two arrows over it and an edit button below the
 * carousel's owner. The tiles come from the workflow's lines whenever the element is enabled, and
 * each frame decides from the scroll offset which arrows are of use.
 */
#include "app/purchase/carousel_controller_ui_element.h"

#include <cmath>

#include "app/core/texts/localization_helper.h"
#include "app/purchase/payment_workflow_controller.h"
#include "app/purchase/product_picture.h"

namespace app {

using namespace engine::build;
using engine::Theme;

static constexpr float TILE = 124, GAP = 12, ARROW = 44;
static constexpr float MARGIN = 16;  // above the button

// Over the pictures' edge, so that nothing moves when one of them comes or goes.
static Piece AddArrow(Piece carousel, const char* icon, const std::string& name, engine::Align corner) {
    engine::ControlLook look = Theme::Current().Secondary();
    look.box.radius = ARROW / 2;
    // Half the difference between the heights of arrow and tile, (44 - 124) / 2 = -40, to centre
    // the arrow on the pictures.
    return IconButton(carousel, icon, name, look).Pin(corner, {0, (ARROW - TILE) / 2});
}

void CarouselController_UIElement::Make(DropDownItemCompletedView& view,
                                        PaymentWorkflowController& workflow) {
    Piece place = Element(view.Owner(), "Carousel").FillWidth();
    auto& carousel = place.Add<CarouselController_UIElement>();
    carousel._paymentWorkflowController = workflow;
    Piece window = Element(place, "Window").Stretch().Mask();
    Piece tiles = Row(window, "Tiles").Gap(GAP).Align(engine::Align::TopLeft);
    carousel.carouselScroll = window.Add<engine::ScrollView>().SetContent(&tiles.Rect());
    carousel.carouselScroll->SetDirections(true, false);
    carousel.previousButton =
        AddArrow(place, "caret-left", Localized("PAY_FORM_18", "Anteriores"), engine::Align::TopLeft);
    carousel.nextButton =
        AddArrow(place, "caret-right", Localized("PAY_FORM_19", "Siguientes"), engine::Align::TopRight);
    carousel.previousButton->onClick.Add(&carousel, &CarouselController_UIElement::Previous);
    carousel.nextButton->onClick.Add(&carousel, &CarouselController_UIElement::Next);

    Piece edit = TextButton(view.Owner(), Localized("PAY_12", "Editar"), Theme::Current().Secondary());
    // Belongs to the view and not to the carousel, and opens the finished step again.
    edit.Get<engine::Button>().onClick.Add(&view, &DropDownItemCompletedView::ReStartItem);
}

// --- The tiles ---

static void AddTile(engine::SceneObject& tiles, const BuyCart_UIElement& line) {
    Piece tile = Column(tiles, "Product").Width(TILE).Gap(2);
    AddProductPicture(tile, line.product, TILE);
    // Versions of a product often differ in the last word of their names.
    Text(tile, line.product->GetNameLanguage(), engine::type::Strong).FillWidth();
    Text(tile, line.product->filters.brandProvider_id, engine::type::Small)
        .FillWidth()
        .Tint(Theme::Current().secondary);
    // A single piece goes without a label; three of them read "x3".
    if (line.quantity > 1) Text(tile, "x" + std::to_string(line.quantity), engine::type::Strong);
}

void CarouselController_UIElement::OnEnabled() {
    engine::SceneObject& tiles = carouselScroll->Content()->Owner();
    // Removed at once, so that the size read below counts the new tiles alone.
    for (engine::SceneObject* old : tiles.Children()) engine::Scene::DestroyNow(old);
    for (const auto& line : _paymentWorkflowController->Lines()) {
        if (line.IncludeInBudget()) AddTile(tiles, line);
    }
    // The tiles' texts decide the height, so it is known only after they have been added.
    Piece(Owner()).Height(carouselScroll->Content()->Size().y + MARGIN);
    // The old offset might lie beyond the end of a shorter list.
    carouselScroll->SetOffset({});
}

// --- Moving ---

void CarouselController_UIElement::OnFrame() {
    // What doesn't fit into the window. Five tiles are 5 * 124 + 4 * 12 = 668 wide, which leaves
    // 268 in a window of 400. Three are 396 wide, so room is -4 and both arrows go.
    const float room = carouselScroll->Content()->Size().x - carouselScroll->Element().Size().x;
    const float offset = carouselScroll->Offset().x;
    previousButton->Owner().SetActive(room > 0 && offset > 0);
    nextButton->Owner().SetActive(room > 0 && offset < room);
}

// To the beginning of a tile, also from between two.
void CarouselController_UIElement::Move(int way) {
    const float tile = carouselScroll->Offset().x / (TILE + GAP);
    // Tiles begin every 136. From an offset of 200, which is tile 1.47, next goes to tile 2 at 272
    // and previous to tile 1 at 136. From exactly 136 they go to 272 and 0.
    const float next = way > 0 ? std::floor(tile) + 1 : std::ceil(tile) - 1;
    carouselScroll->SetOffset({next * (TILE + GAP), 0});
}

}  // namespace app
