// A room with its window, seen from above and drawn to scale.
#pragma once

#include "engine/math/vector.h"

namespace engine {
class SceneObject;
}

namespace app {

class RoomDrawing {
public:
    // In the middle of its place. The size is in metres, a metre in interface units.
    static void Add(engine::SceneObject& place, engine::Vector2 size, float metre);
    static engine::Vector2 Outside(engine::Vector2 size);  // with its walls
};

}  // namespace app
