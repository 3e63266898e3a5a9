// Where furniture falls into place on its floor: with a corner against walls, and module to module.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/math/vector.h"

namespace app {

// A wall as furniture meets it.
struct SolidWall {
    engine::Vector3 start, end;           // of its middle line
    float frontDepth = 0, backDepth = 0;  // from there to where furniture stands against that face
};

class FurnitureSnap {
public:
    static constexpr float REACH = 0.159f;  // from a wall's face

    // The way that brings the corners against the walls they are near or in: one wall, or two that meet.
    // However far they reach into a wall, they stay on that side of it where their middle is.
    static engine::Vector3 ToWalls(std::span<const engine::Vector3> corners,
                                   std::span<const SolidWall> walls);

    // The shortest way that joins a point of one module to one of another, if it is short enough.
    static std::optional<engine::Vector3> ToModule(std::span<const engine::Vector3> points,
                                                   std::span<const engine::Vector3> others);
};

}  // namespace app
