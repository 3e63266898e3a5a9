/*
 * Checks the geometry of walls on a room of 4 by 3 m whose corners the tests move about. The left
 * and right walls run in opposite directions and the far wall at right angles to them, which
 * covers the three cases of direction. The limits of distance are tried from just inside and just
 * outside.
 */
#include "app/home/rooms/utils_walls.h"

#include <gtest/gtest.h>

#include "app/home/rooms/test_rooms.h"
#include "engine/physics/box_collider.h"

namespace app {
namespace {

using engine::Vector3;
using test::Home;

class UtilsWallsTest : public testing::Test {
protected:
    // Must stay first: the members below are built in this order, and the room needs the
    // application.
    Home home;
    Location& room = Home::Rectangle(0, 0, 4, 3);
    WallEntity &left = test::WallOf(room, 0), &far = test::WallOf(room, 1), &right = test::WallOf(room, 2);
};

TEST_F(UtilsWallsTest, DirectionsOfWalls) {
    EXPECT_TRUE(Utils::AreWallsInSameDirection(left, right, 0.999f)) << "either way";
    EXPECT_FALSE(Utils::AreWallsInSameDirection(left, far, 0.999f));
    EXPECT_TRUE(Utils::AreWallsInOppositeDirection(left, right, -0.999f));
    EXPECT_FALSE(Utils::AreWallsInOppositeDirection(left, left, -0.999f));
    EXPECT_FALSE(Utils::AreWallsInOppositeDirection(left, far, -0.999f));
}

TEST_F(UtilsWallsTest, CornersAndPointsOnWalls) {
    // This corner, at (4, 0), is not an end of the far wall, so moving it leaves that wall in
    // place.
    VertexEntity& corner = *right.m_endVertex;  // the far wall runs from (0, 3) to (4, 3)
    const struct {
        Vector3 place;
        bool corner, point;
    } cases[] = {
        {{2, 0, 3}, true, true},      {{2, 0, 3.02f}, true, false}, {{2, 0, 3.03f}, false, false},
        {{2, 9, 3}, true, true},      {{0, 0, 3}, false, false},    {{4, 0, 3}, false, false},
        {{4.5f, 0, 3}, false, false},
    };
    // The wall is 4 m long, so 2 cm beside it give 0.08, below the limit of 0.1, and 3 cm give
    // 0.12. A height of 9 changes nothing.
    for (const auto& [place, isCornerOn, isPointOn] : cases) {
        corner.Pose().SetPosition(place);
        EXPECT_EQ(Utils::IsVertexCollidingWithWall(corner, far), isCornerOn) << place.x << " " << place.z;
        EXPECT_EQ(Utils::IsPointCollidingWithWall(place, far), isPointOn) << place.x << " " << place.z;
    }
    // However short the wall is, a corner 20 cm beside it doesn't touch it.
    far.m_endVertex->Pose().SetPosition({0.3f, 0, 3});
    // Here 0.3 * 0.2 = 0.06 would pass the limit of 0.1, but not the one for short walls, 0.1 *
    // 0.3 = 0.03.
    corner.Pose().SetPosition({0.15f, 0, 3.2f});
    EXPECT_FALSE(Utils::IsVertexCollidingWithWall(corner, far));

    corner.Pose().SetPosition(far.m_startVertex->GetPosition() + Vector3{0, 0, 0.5f});
    EXPECT_TRUE(Utils::IsVertexPositionInDistance(corner, *far.m_startVertex, 0.5f));
    EXPECT_FALSE(Utils::IsVertexPositionInDistance(corner, *far.m_startVertex, 0.49f));
}

TEST_F(UtilsWallsTest, WhatHangsInTheWay) {
    const auto mirror = test::Product("espejos de pared", 1000, 1000, 20);
    const std::vector<engine::Ref<WallObjectEntity>> objects{test::Hang(mirror, far, {1, 1.5f, 3})};
    objects[0]->Owner().Add<engine::BoxCollider>(Vector3(), Vector3{1, 1, 0.02f});  // its model hasn't come
    // The mirror ends at x = 1.5. A radius of 0.1 reaches back to 1.45 from here, but only to 1.55
    // from the next point.
    EXPECT_TRUE(Utils::CheckPointCollisionWithFurniture({1.55f, 0, 3}, objects));
    EXPECT_FALSE(Utils::CheckPointCollisionWithFurniture({1.65f, 0, 3}, objects));
    // The point is right on the mirror, but without objects there is no height to look at.
    EXPECT_FALSE(Utils::CheckPointCollisionWithFurniture({1, 1.5f, 3}, {}));
}

}  // namespace
}  // namespace app
