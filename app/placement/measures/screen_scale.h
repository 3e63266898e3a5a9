// For what keeps its size on the screen, however near it is.
#pragma once

#include "engine/graphics/camera.h"

namespace app {

// How long an interface unit of the screen is at a point of the scene, in metres.
inline float MetresPerUnit(const engine::Camera& camera, engine::Vector3 point) {
    const engine::Vector3 here = camera.WorldToScreen(point),
                          aside = camera.WorldToScreen(point + camera.Pose().Right());
    return 1 / std::max(engine::Vector2::Distance({here.x, here.y}, {aside.x, aside.y}), 1e-3f);
}

}  // namespace app
