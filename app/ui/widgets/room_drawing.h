// An empty room, seen from above and drawn to scale.
#pragma once

#include <span>

#include "engine/math/shapes.h"

namespace engine {
class SceneObject;
}

namespace app {

class RoomDrawing {
public:
    // In the middle of its place. The rectangles of its floor are in metres, a metre in interface units.
    static void Add(engine::SceneObject& place, std::span<const engine::Rect> floor, float metre);
    static engine::Vector2 Outside(engine::Vector2 floor);  // with its walls
};

}  // namespace app
