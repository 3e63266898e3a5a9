#include "app/placement/oriented_bounding_box.h"

#include <algorithm>

#include "engine/physics/physics.h"

namespace app {

using engine::Vector3;

OrientedBoundingBox::OrientedBoundingBox(const engine::OrientedBox& box)
    : right(box.rotation * Vector3::Right()),
      up(box.rotation * Vector3::Up()),
      forward(box.rotation * Vector3::Forward()) {
    const Vector3 x = right * box.halfSize.x, y = up * box.halfSize.y, z = forward * box.halfSize.z;
    for (unsigned i = 0; i < vertices.size(); ++i) {
        vertices[i] = box.center + (i & 1 ? x : -x) + (i & 2 ? y : -y) + (i & 4 ? z : -z);
    }
}

namespace {

struct Range {
    float from, to;
};

Range Along(Vector3 axis, const OrientedBoundingBox& box) {
    Range range{engine::INFINITE, -engine::INFINITE};
    for (const Vector3 corner : box.vertices) {
        const float place = Vector3::Dot(corner, axis);
        range = {std::min(range.from, place), std::max(range.to, place)};
    }
    return range;
}

// A plane across the axis has one box on either side.
bool Separates(Vector3 axis, const OrientedBoundingBox& one, const OrientedBoundingBox& other) {
    constexpr float ROUNDING = 1e-5f;     // metres that turned boxes side by side may seem to overlap
    if (axis == Vector3()) return false;  // of two parallel edges
    const Range a = Along(axis, one), b = Along(axis, other);
    return std::min(a.to, b.to) - std::max(a.from, b.from) <= ROUNDING * axis.Length();
}

}  // namespace

// Of two convex bodies apart, a face of either or a pair of their edges shows the plane between them.
bool OrientedBoundingBox::IsIntersect(const OrientedBoundingBox& other) const {
    const std::array mine{right, up, forward}, others{other.right, other.up, other.forward};
    const auto separates = [&](Vector3 axis) { return Separates(axis, *this, other); };
    if (std::any_of(mine.begin(), mine.end(), separates)) return false;
    if (std::any_of(others.begin(), others.end(), separates)) return false;
    return std::none_of(mine.begin(), mine.end(), [&](Vector3 edge) {
        return std::any_of(others.begin(), others.end(),
                           [&](Vector3 otherEdge) { return separates(Vector3::Cross(edge, otherEdge)); });
    });
}

}  // namespace app
