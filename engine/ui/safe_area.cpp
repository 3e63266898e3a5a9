/*
 * Sets the element's anchors to the safe area as shares of the screen, so 100 of 2000 units below
 * give 0.05, and does so again when either changes.
 */
#include "engine/ui/safe_area.h"

#include "engine/host.h"
#include "engine/ui/rect_transform.h"

namespace engine {

void SafeArea::Fit() {
    const ScreenShape shape = Host::Current().display.Shape();
    if (screen == shape.size && free == shape.safeArea) return;
    screen = shape.size;
    free = shape.safeArea;
    auto& element = *Get<RectTransform>();
    element.SetAnchors({free.Left() / screen.x, free.Bottom() / screen.y},
                       {free.Right() / screen.x, free.Top() / screen.y});
    element.SetInsets({});
}

}  // namespace engine
