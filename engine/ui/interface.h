// The interface as a whole: who is under the pointer, who has the keyboard, what the display has to be told.
#pragma once

#include <cstdint>

#include "engine/graphics/texture.h"
#include "engine/math/vector.h"

namespace engine {

class Canvas;
class Control;
class RectTransform;
class SceneObject;
struct ElementEvent;
enum class InterfaceCommand : uint32_t;

class Interface {
public:
    // The topmost element that takes the pointer at this point of the screen, also on canvases in the scene.
    static RectTransform* ElementAt(Vector2 position);
    static bool IsPointerOver(Vector2 position) { return ElementAt(position) != nullptr; }
    static bool IsPointerOver();  // at Input::PointerPosition()

    // The control with the keyboard's focus.
    static Control* Selected();
    static void Select(Control* control);  // null: nobody
    // A place is left, as by closing it: what had the focus before gets it back when the frame is shown,
    // unless something else has taken it by then; if nothing of that is left, the first control does. The
    // same happens to the focus of a control that vanishes.
    static void Leave(const SceneObject& place);
    // Scrolls whatever is around an element just as far as needed.
    static void Reveal(const RectTransform& element);

    // What a press on the interface has picked up goes on in the scene, and so does the press: the interface
    // hears no more of it.
    static void LetGo(int touch);

    // Where the host goes with Tab from an element, unless to the next on the screen: then 0.
    static uint32_t NextOf(uint32_t element);

    // Whenever the host's letters have become others.
    static void MeasureTextsAgain();

    // --- For the frame ---
    static void Reset();  // for a new display, which knows nothing yet
    static void HandleInput();
    static void Show();

private:
    friend class Canvas;
    friend class Control;
    friend class ElementPart;
    friend class Image;
    friend class RectTransform;

    static void Enter(Canvas& canvas);
    static void Leave(Canvas& canvas);
    static void SortCanvases();

    // The display is to forget an element, or one aspect of it.
    static void Forget(uint32_t element);
    static void Forget(uint32_t element, InterfaceCommand aspect);
    // The display keeps a texture as long as images use it. Gives its number.
    static uint32_t UseTexture(const Shared<Texture>& texture);
    static void ReleaseTexture(uint32_t number);

    static void Handle(RectTransform& element, const ElementEvent& event);
    static void LoseFocus();
    static void ReturnFocus();
    static void TellTexture(uint32_t number);
    static void ShowTextures();
    static void ForgetHit();  // something has moved
    static RectTransform* Hit(RectTransform& element, Vector2 point);
    static void ShowElement(RectTransform& element, uint32_t parent, const Control* control,
                            bool isNewAround);
};

}  // namespace engine
