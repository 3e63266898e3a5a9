// Cuts a flat polygon with holes into triangles, without cracks between them.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/vector.h"

namespace engine {

struct Triangulation {
    std::vector<Vector3> vertices;    // those of the outline are exactly the given ones
    std::vector<uint32_t> triangles;  // three indices each, facing the side of the normal
};

// The outline minus all holes, in the plane of the outline; everything else is projected onto it. The normal
// only says which side of that plane the triangles face. Holes may share edges with the outline, cross it,
// overlap or have no height. An outline without an area gives no triangles.
Triangulation Triangulate(std::span<const Vector3> outline, std::span<const std::vector<Vector3>> holes,
                          Vector3 normal);

}  // namespace engine
