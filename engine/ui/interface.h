// The interface as a whole: who is under the pointer, who has the keyboard, what the display has to be told.
#pragma once

#include "engine/math/vector.h"

namespace engine {

class Control;
class RectTransform;
struct ElementEvent;

class Interface {
public:
    // The topmost element that takes the pointer at this point of the screen, canvases in the scene included.
    static RectTransform* ElementAt(Vector2 position);
    static bool IsPointerOver(Vector2 position) { return ElementAt(position) != nullptr; }
    static bool IsPointerOver();  // at Input::PointerPosition()

    // The control with the keyboard focus.
    static Control* Selected();
    static void Select(Control* control);  // null: nobody

    // --- For the frame ---
    static void Reset();  // for a new display, which knows nothing yet
    static void HandleInput();
    static void Show();

private:
    friend class Control;
    friend class ElementPart;
    friend class RectTransform;
    friend class Canvas;
};

}  // namespace engine
