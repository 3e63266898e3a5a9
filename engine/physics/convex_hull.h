// The smallest convex shape around points.
#pragma once

#include <span>
#include <vector>

#include "engine/physics/geometry.h"

namespace engine {

// Closed, with all triangles facing outward. Flat sets of points get a hull of a hair's thickness.
std::vector<Triangle> ConvexHull(std::span<const Vector3> points);

}  // namespace engine
