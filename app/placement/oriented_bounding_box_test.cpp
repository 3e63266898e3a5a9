/*
 * Checks OrientedBoundingBox::IsIntersect with pairs of boxes, most of them cubes of 1 m, that
 * overlap, touch or stay just apart. The cases cover the directions in which a gap can show: faces
 * of either box and pairs of edges.
 */
#include "app/placement/oriented_bounding_box.h"

#include <gtest/gtest.h>

#include "engine/physics/physics.h"

namespace app {
namespace {

using engine::OrientedBox;
using engine::Quaternion;
using engine::Vector3;

constexpr Vector3 HALF{0.5f, 0.5f, 0.5f};

Quaternion Turned(float degrees) {
    return Quaternion::AngleAxis(degrees, Vector3::Up());
}

TEST(OrientedBoundingBoxTest, Overlaps) {
    const OrientedBox unit{{}, HALF, {}};
    // Far from the origin, rounding is coarser, and boxes side by side must still count as apart.
    const Vector3 farAway{37.3f, 1.1f, -21.7f}, alongWall = Turned(33) * Vector3::Right();
    // For the cubes told apart by edges, both reach 0.707 m along the upright axis, 1.414
    // together: 1.45 leaves a gap, 1.38 doesn't. The cube at (1, 0, 1) is 1.414 away on the
    // diagonal, where the two reach just 0.707 + 0.5.
    const struct {
        const char* what;
        OrientedBox one, other;
        bool overlap;
    } cases[] = {
        {"the same box", unit, unit, true},
        {"one inside the other", unit, {{0.1f, 0, 0}, HALF * 0.2f, Turned(20)}, true},
        {"faces touch", unit, {{1, 0, 0}, HALF, {}}, false},
        {"a millimetre into each other", unit, {{0.999f, 0, 0}, HALF, {}}, true},
        {"one above the other", unit, {{0, 1.2f, 0}, HALF, Turned(45)}, false},
        {"only the turned one's faces tell", unit, {{1, 0, 1}, HALF, Turned(45)}, false},
        {"only a pair of edges tells",
         {{}, HALF, Quaternion::Euler(0, 0, 45)},
         {{0, 1.45f, 0}, HALF, Quaternion::Euler(45, 0, 0)},
         false},
        {"edges across each other",
         {{}, HALF, Quaternion::Euler(0, 0, 45)},
         {{0, 1.38f, 0}, HALF, Quaternion::Euler(45, 0, 0)},
         true},
        {"without thickness", unit, {{}, {0.5f, 0.5f, 0}, {}}, false},
        {"door beside window on a slanting wall",
         {farAway, HALF, Turned(33)},
         {farAway + alongWall, HALF, Turned(33)},
         false},
        {"door over window there",
         {farAway, HALF, Turned(33)},
         {farAway + alongWall * 0.999f, HALF, Turned(33)},
         true},
    };
    for (const auto& [what, one, other, overlap] : cases) {
        // Asked from both sides, as the answer mustn't depend on which box is asked.
        EXPECT_EQ(OrientedBoundingBox(one).IsIntersect(other), overlap) << what;
        EXPECT_EQ(OrientedBoundingBox(other).IsIntersect(one), overlap) << what << ", the other way round";
    }
}

}  // namespace
}  // namespace app
