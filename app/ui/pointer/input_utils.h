// What hands do in this frame, as the editor asks for it: one finger, or two. A mouse counts as fingers too.
#pragma once

#include "engine/math/shapes.h"
#include "engine/object/object.h"

namespace app {

class InputUtils {
public:
    static bool isMobile();  // fingers are the main pointer: a phone or a tablet

    static engine::Vector2 position();  // of the first finger, or else of the mouse
    // Of what is being carried: beside the finger, which would hide it.
    static engine::Vector2 positionOnDrag();
    // What the main camera sees at a place of the screen lies on this.
    static engine::Ray RayThrough(engine::Vector2 position);
    // Of all fingers together, since the last frame: a finger that comes or goes makes no jump.
    static engine::Vector2 movement();

    // --- Exactly one finger ---
    static bool isPressDown();  // began; away from the interface also: was lifted after a short, still tap
    static bool isHoldDown();
    static bool isPressUp();
    // Was lifted about where it went down, with no other finger meanwhile: it means what lies there.
    static bool IsTapOnScene();

    // What is pressed on the interface is pressed by key, or by a screen reader.
    static bool IsPressWithoutPointer();

    // --- Exactly two, which the right mouse button stands for ---
    static bool isPressDownRight();    // the second began or rests
    static bool isPressUpRight();      // the second was lifted
    static float twoFingerDistance();  // 0 for any other number

    // --- The interface ---
    static bool IsPointerOverGameObject();  // the first finger began there and belongs to it
    static bool IsPointerOverInterface();   // the pointer is there now, wherever it went down
    static bool IsAnyTouchOverInterface();
};

}  // namespace app
