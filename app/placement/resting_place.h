// Where something comes to stand or hang under the pointer. Nothing: there is no such place.
#pragma once

#include <optional>
#include <span>

#include "engine/math/shapes.h"
#include "engine/object/object.h"

namespace app {

class ObjectEntity;

class RestingPlace {
public:
    using Place = std::optional<engine::Vector3>;

    static Place OnGround(const engine::Ray& pointer, float reach = engine::INFINITE);
    static Place UnderCeiling(const engine::Ray& pointer);
    // On the furniture or the shelf there, or else on the ground. What is being moved doesn't count.
    static Place OnFurniture(const engine::Ray& pointer,
                             std::span<const engine::Ref<ObjectEntity>> moving = {},
                             float reach = engine::INFINITE);
};

}  // namespace app
