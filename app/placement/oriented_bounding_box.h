// A box that is turned as the object in it, and whether it runs into another one.
#pragma once

#include <array>

#include "engine/math/vector.h"

namespace engine {
struct OrientedBox;
}

namespace app {

class OrientedBoundingBox {
public:
    OrientedBoundingBox(const engine::OrientedBox& box);  // what ObjectEntity::GetOrientedBounds() answers

    std::array<engine::Vector3, 8> vertices;  // x changes first, then y, then z; the lower one first
    engine::Vector3 right, up, forward;       // the directions of its edges, of length one

    engine::Vector3 Center() const { return (vertices.front() + vertices.back()) * 0.5f; }
    // Boxes that merely touch don't intersect, and one without any thickness intersects nothing.
    bool IsIntersect(const OrientedBoundingBox& other) const;
};

}  // namespace app
