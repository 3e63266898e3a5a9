// Turning the head: by the first finger on the scene, since another one may hold the joystick.
#pragma once

#include "app/view/cameras/zoom_value.h"
#include "engine/math/vector.h"

namespace engine {
class Transform;
}

namespace app {

struct LookAround {
    static constexpr Range cameraRotBoundsX{-60, 89};  // degrees downward

    float byMouse = 0.1f, byFinger = 0.2f;  // degrees a pixel

    void Turn(engine::Transform& eyes) const;
};

}  // namespace app
