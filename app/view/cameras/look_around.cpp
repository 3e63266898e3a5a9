/*
 * Turns a pose by the movement of the first touch that isn't on the interface, and leaves it alone
 * if there is none.
 */
#include "app/view/cameras/look_around.h"

#include "app/ui/pointer/input_utils.h"
#include "engine/input/input.h"
#include "engine/object/transform.h"

namespace app {

using engine::Vector2;
using engine::Vector3;

void LookAround::Turn(engine::Transform& eyes) const {
    const auto touches = engine::Input::Touches();
    const auto touch = std::find_if(touches.begin(), touches.end(),
                                    [](const engine::Touch& one) { return !one.onInterface; });
    if (touch == touches.end() || touch->movement == Vector2{}) return;
    const Vector2 turn = touch->movement * (InputUtils::isMobile() ? byFinger : byMouse);
    const Vector3 angles = eyes.EulerAngles();
    // Angles may come as 350 for 10 degrees upward; as -10 they can be held within the limits.
    const float pitch = angles.x > 180 ? angles.x - 360 : angles.x;
    eyes.SetEulerAngles({cameraRotBoundsX.Clamp(pitch + turn.y), angles.y - turn.x, 0});
}

}  // namespace app
