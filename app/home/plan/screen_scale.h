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

// Hands are so many times less exact where the plan is shown small.
inline float HandScale() {
    constexpr float SMALLEST = 80;  // interface units that a metre has to have
    const engine::Camera* camera = engine::Camera::Main();
    return camera ? std::max(1.0f, SMALLEST * 2 * camera->OrthographicSize() / camera->PixelSize().y) : 1;
}

}  // namespace app
