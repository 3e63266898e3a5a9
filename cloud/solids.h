// The solids that furniture is put together from. Each fills the box between two corners, in metres.
#pragma once

#include <array>
#include <vector>

#include "engine/math/quaternion.h"

namespace cloud {

struct Vertex {
    engine::Vector3 position, normal;
    engine::Vector2 texture;  // in metres too, so that a pattern keeps its scale; it runs along the solid
};
using Triangle = std::array<Vertex, 3>;
using Faces = std::vector<Triangle>;

Faces Box(engine::Vector3 from, engine::Vector3 to, float rounding);
// A box whose sides swell, the more the nearer to their middle.
Faces Cushion(engine::Vector3 from, engine::Vector3 to, float rounding, float swelling);
// Turned on a lathe. The profile leads up the outside, and down again inside what is hollow; its points have
// their distance from the axis and their height, both from 0 to 1.
Faces Turned(engine::Vector3 from, engine::Vector3 to, const std::vector<engine::Vector2>& profile);
Faces Ball(engine::Vector3 from, engine::Vector3 to);
// Round, from one point to another; `thickness` is that of both ends.
Faces Rod(engine::Vector3 from, engine::Vector3 to, engine::Vector2 thickness);
Faces Cloth(engine::Vector3 from, engine::Vector3 to, int folds);
// Stems from the middle of the bottom, and the leaves on them.
Faces Stems(engine::Vector3 from, engine::Vector3 to, int count);
Faces Leaves(engine::Vector3 from, engine::Vector3 to, int count, float length);

Faces Turn(Faces faces, const engine::Quaternion& rotation, engine::Vector3 about);

}  // namespace cloud
