// The corners of a placed object on the floor.
#pragma once

#include <array>

#include "engine/math/shapes.h"
#include "engine/object/scene_object.h"

namespace app {

class CustomVertexHelper {
public:
    // Mirrored about the object's origin, which the bounds, in its own space, need not be centred at.
    static std::array<engine::Vector3, 4> GetColliderVertexPositions(const engine::SceneObject& go,
                                                                     const engine::Bounds& originalBounds) {
        const float x = originalBounds.max.x, z = originalBounds.max.z;
        return {go.pose.ToWorld({x, 0, z}), go.pose.ToWorld({-x, 0, z}), go.pose.ToWorld({x, 0, -z}),
                go.pose.ToWorld({-x, 0, -z})};
    }
};

}  // namespace app
