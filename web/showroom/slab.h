// Plates with holes: floors, and walls with openings.
#pragma once

#include <vector>

#include "engine/graphics/mesh.h"

namespace showroom {

using Outline = std::vector<engine::Vector3>;

// Everything from a flat outline down to `thickness` behind it. Outlines and holes run the way round of
// triangles that face along the normal. Texture coordinates are metres.
engine::Shared<engine::Mesh> Slab(const Outline& outline, const std::vector<Outline>& holes,
                                  engine::Vector3 normal, float thickness);

}  // namespace showroom
