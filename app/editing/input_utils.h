// What hands do in this frame, as the editor asks for it: one finger, or two. A mouse counts as fingers too.
#pragma once

#include "engine/math/vector.h"
#include "engine/object/object.h"

namespace app {

class PinchCameraZoom;

class InputUtils {
public:
    static bool isMobile();  // fingers are the main pointer: a phone or a tablet

    static engine::Vector2 position();  // of the first finger, or else of the mouse
    // Where something is that a hand carries: beside the finger, which would hide it, or at the mouse.
    static engine::Vector2 positionOnDrag();
    // Of all fingers together, since the last frame: a finger that comes or goes makes no jump.
    static engine::Vector2 movement();

    // --- Exactly one finger ---
    static bool isPressDown();  // began; away from the interface also: was lifted after a short, still tap
    static bool isPressUp();

    // --- Exactly two, which the right mouse button stands for ---
    static bool isPressDownRight();    // the second began or rests
    static bool isPressUpRight();      // the second was lifted
    static float twoFingerDistance();  // 0 for any other number

    static bool IsPointerOverGameObject();  // the first finger belongs to the interface
    // The pointer is over the interface now, wherever it went down: things carried out of a panel.
    static bool IsPointerOverInterface();

    // Can be switched off while fingers mean something else.
    static inline engine::Ref<PinchCameraZoom> pinchCameraZoom;

private:
    static bool IsTap();
};

}  // namespace app
