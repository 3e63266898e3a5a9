// Finds what people mean by a tap: what they see there, and of objects close to each other the smallest.
#pragma once

#include "engine/math/shapes.h"

namespace engine {
class SceneObject;
}

namespace app {

// The part of an entity that a ray from the camera meets, or null. In the plan, corners and the signs of
// doors and windows lie above everything else.
engine::SceneObject* PickFromScene(const engine::Ray& ray, bool isPlan);

}  // namespace app
