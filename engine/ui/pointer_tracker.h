// Turns the touches of each frame into the moments that elements get.
#pragma once

#include <vector>

#include "engine/input/input.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"

namespace engine {

class PointerTracker {
public:
    void Follow();
    void LetGo(int touch);
    void ElementsChanged() { hoverKnown = false; }  // another one may be under the pointer

private:
    struct Press {
        int touch = 0;
        Ref<RectTransform> on;    // the topmost element where it began
        Ref<RectTransform> held;  // the one that has used the press
        float tremble = 8;        // units that don't make a drag yet
        bool dragging = false, dragUsed = false;
    };
    void Begin(Touch& touch);
    bool IsSecondOfDoubleClick(const Touch& touch) const;
    void Move(Press& press, const Touch& touch);
    void End(const Press& press, const Touch& touch);
    void Pinch();
    void Hover();
    void Scroll();

    std::vector<Press> presses;
    std::optional<Touch> lastOnInterface;
    std::vector<Ref<RectTransform>> under;  // the element under the pointer and those around it
    std::optional<Vector2> hoveredAt;
    bool hoverKnown = false;
};

}  // namespace engine
