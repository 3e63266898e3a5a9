/*
 * Adds a label to the two-handled ruler and keeps it 26 units above the middle of the line. The
 * base class calls Follow when a handle has moved on the screen, so the text follows both dragging
 * and zooming.
 */
#include "app/editing/plans/distance_drag_and_drop.h"

#include "app/core/texts/length.h"

namespace app {

using namespace engine::build;
using engine::Theme;

void DistanceDragAndDrop::OnCreated() {
    DragAndDrop::OnCreated();
    // With the default step of 50 the ends land on multiples of 2 cm.
    snapMovement = true;
    Piece label = Row(*marks, "Length").Padding({8, 3}).Box(Theme::Current().scene, {6});
    label.Pin(engine::Align::BottomLeft).Get<engine::Image>().SetCatchesPointer(false);
    label.Rect().SetPivot({0.5f, 0.5f});
    length = Text(label, "", engine::type::Strong).Tint(Theme::Current().white);
}

void DistanceDragAndDrop::Follow() {
    constexpr float ABOVE = 26;  // the middle of the line
    const engine::Vector2 middle = (handles[0].OnScreen() + handles[1].OnScreen()) / 2;
    length->Owner().Parent()->Get<engine::RectTransform>()->SetAnchoredPosition(middle +
                                                                                engine::Vector2{0, ABOVE});
    length->SetText(InMetres(Distance()));
}

}  // namespace app
