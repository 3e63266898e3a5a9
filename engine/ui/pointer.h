// The pointer's moments, for components that want those of their element.
#pragma once

#include "engine/math/vector.h"

namespace engine {

class RectTransform;

struct Pointer {
    int touch = 0;       // as in Input::Touches()
    Vector2 position{};  // on the screen
    Vector2 movement{};  // since the last frame
    Vector2 pressedAt{};
    RectTransform* over = nullptr;  // the topmost element there; null over the scene
    float pinch = 1;                // how many times as far apart two fingers are as in the last frame
};

// Implemented by a component on the element, or on one around it. Whoever answers true has used the moment;
// else it goes on to the element around. So a tile that doesn't use a drag leaves it to the list it lies in.
class PointerHandler {
public:
    virtual ~PointerHandler() = default;
    virtual bool OnPointerDown(const Pointer&) { return false; }
    virtual bool OnPointerUp(const Pointer&) { return false; }  // where it went down, wherever it is now
    virtual bool OnPointerClick(const Pointer&) { return false; }
    // A drag begins after a few units, since fingers tremble; or with the first movement where this says so.
    virtual bool DragsAtOnce() const { return false; }
    virtual bool OnDragStart(const Pointer&) { return false; }
    virtual bool OnDrag(const Pointer&) { return false; }
    virtual bool OnDragEnd(const Pointer&) { return false; }
    // By two fingers, with the point between them, or by a wheel that scrolls nothing.
    virtual bool OnPinch(const Pointer&) { return false; }
    // Told to the element under the pointer and to all around it.
    virtual void OnPointerEnter(const Pointer&) {}
    virtual void OnPointerExit(const Pointer&) {}
};

// Told when the control on the same element gets or loses the keyboard focus, which a press gives it too.
class SelectionHandler {
public:
    virtual ~SelectionHandler() = default;
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
};

}  // namespace engine
