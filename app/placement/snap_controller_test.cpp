/*
 * Builds small plans out of rectangles, asks a SnapController about points, walls and rooms near
 * them, and compares the places and lines that come back. Most tests stand the pointer a few
 * centimetres inside and then outside a limit, so the numbers pin down how far things attract. A
 * SnapController gets its plan when it is made, so rooms and changes to their walls have to be in
 * the plan before that.
 */
#include "app/placement/snap_controller.h"

#include <gtest/gtest.h>

#include "app/placement/test_plan.h"

namespace app {
namespace {

using engine::Vector3;
using test::Rectangle;

constexpr float HEIGHT = 0.215f;  // of corners; every answer keeps it

// Another room's corners are (10, 10), (10, 13), (14, 13) and (14, 10). The dragged one's neighbours are far
// from being in line with them.
TEST(SnapControllerTest, ACorner) {
    // With walls 0.1 m thick, 3 m between the faces is 3.1 m between the corners, so 3.16 goes to
    // 3.1, while 3.18 is 8 cm off and stays. Being in line reaches further: 10.09 goes to 10, and
    // 10.11 doesn't. It also ends with distance along the line: at z -20.5 the nearest corner is
    // 30.5 m away, and 5 cm beside its x no longer count.
    const struct {
        const char* where;
        Vector3 pointer, neighbour, place;
        SnapLines lines;
    } cases[] = {
        {"nothing near", {5.3f, HEIGHT, 5.4f}, {}, {5.3f, HEIGHT, 5.4f}, {}},
        {"6 cm from a whole length", {3.16f, HEIGHT, 0}, {0, HEIGHT, 0}, {3.1f, HEIGHT, 0}, {}},
        {"8 cm from it", {3.18f, HEIGHT, 0}, {0, HEIGHT, 0}, {3.18f, HEIGHT, 0}, {}},
        {"at the same x", {10.09f, HEIGHT, 5}, {}, {10, HEIGHT, 5}, {10.0f, {}}},
        {"not quite", {10.11f, HEIGHT, 5}, {}, {10.11f, HEIGHT, 5}, {}},
        {"at the same z", {5, HEIGHT, 13.05f}, {}, {5, HEIGHT, 13}, {{}, 13.0f}},
        {"too far away for that", {10.05f, HEIGHT, -20.5f}, {}, {10.05f, HEIGHT, -20.5f}, {}},
        {"by the corner, and the wall", {14.08f, HEIGHT, 10.08f}, {}, {14, HEIGHT, 10}, {14.0f, 10.0f}},
        {"by the wall", {12, HEIGHT, 9.92f}, {}, {12, HEIGHT, 10}, {{}, 10.0f}},
        {"not quite", {12, HEIGHT, 9.89f}, {}, {12, HEIGHT, 9.89f}, {}},
    };
    FloorPlan plan;
    plan.Add(RoomOutline(Rectangle(10, 10, 4, 3)));
    const SnapController snap(plan);
    for (const auto& [where, pointer, neighbour, place, lines] : cases) {
        std::vector<Vector3> neighbours;
        // A neighbour left at {} has height 0 and stands for none. A real one in the table
        // therefore needs a height above 0, or the whole lengths would go untested.
        if (neighbour.y > 0) neighbours.push_back(neighbour);
        const SnappedCorner snapped = snap.SnapCorner(pointer, neighbours);
        EXPECT_EQ(snapped.position, place)
            << where << ": " << snapped.position.x << " " << snapped.position.z;
        EXPECT_EQ(snapped.lines, lines) << where;
    }
}

TEST(SnapControllerTest, WhatIsDraggedDoesNotHoldItselfBack) {
    FloorPlan plan;
    const int room = plan.Add(RoomOutline(Rectangle(0, 0, 4, 3)));
    const std::array corners{PlanPlace{room, 0}};
    // Its walls leave it alone too; the two corners that stay are still good to be in line with.
    const SnappedCorner snapped = SnapController(plan, corners).SnapCorner({0.05f, 0, -0.05f}, {});
    // The corner at (0, 3) still gives x 0 and the one at (4, 0) gives z 0, so the dragged corner
    // finds its old place through them, not through itself.
    EXPECT_EQ(snapped.position, Vector3());
    EXPECT_EQ(snapped.lines, (SnapLines{0.0f, 0.0f}));
    // Half a metre up the left wall only x is in line; z 0 is too far away and stays as asked.
    EXPECT_EQ(SnapController(plan, corners).SnapCorner({0.05f, 0, 0.5f}, {}).position, (Vector3{0, 0, 0.5f}));
    EXPECT_EQ(SnapController(plan, corners).SnapCorner({1.5f, 0, 1.5f}, {}).position,
              (Vector3{1.5f, 0, 1.5f}));
}

TEST(SnapControllerTest, AWallWithoutAFaceTowardsThePoint) {
    FloorPlan plan;
    RoomOutline room(Rectangle(0, 0, 4, 3));
    room.walls[2].hasBack = false;  // the right one
    plan.Add(room);
    const SnapController snap(plan);
    // The point is 0.3 m behind the wall, well within the range of 0.5, so it's the missing back
    // face that rules the wall out. The same distance in front finds it, with the foot on the
    // middle line at x 4 and the height of 1 kept. From 3.4 it is 0.6 m, beyond the range.
    EXPECT_FALSE(snap.SnapToWall({4.3f, 1, 1.5f}, 0.5f));
    const auto foot = snap.SnapToWall({3.7f, 1, 1.5f}, 0.5f);
    ASSERT_TRUE(foot);
    EXPECT_EQ(foot->wall, (PlanPlace{0, 2}));
    EXPECT_EQ(foot->position, (Vector3{4, 1, 1.5f}));
    EXPECT_FALSE(snap.SnapToWall({3.4f, 1, 1.5f}, 0.5f));
}

TEST(SnapControllerTest, OnlyRoomsMeetAtHiddenWalls) {
    FloorPlan plan;
    RoomOutline room(Rectangle(0, 0, 4, 3));
    room.walls[2].isHidden = true;  // the right one
    plan.Add(room);
    const SnapController snap(plan);
    const Vector3 inCorner{3.92f, 0, 0.3f};
    // The hidden right wall is just 8 cm away and the near one 30 cm, yet the near one, number 3,
    // is the answer. A dragged corner 8 cm from the hidden wall still goes to x 4.
    EXPECT_EQ(snap.SnapToWall(inCorner, 0.5f)->wall, (PlanPlace{0, 3})) << "the next one that is seen";
    EXPECT_EQ(snap.SnapCorner({3.92f, 0, 1.5f}, {}).position, (Vector3{4, 0, 1.5f}));
}

// One that lies along x and is dragged along z, beside a room from (10, 10) to (14, 13).
TEST(SnapControllerTest, AWall) {
    // In the slanting case the start would need 0.08 to reach z 10 and the end -0.04 to reach z
    // 13; the smaller move wins, and the whole wall takes it. At 9.85 both ends are 15 cm off, so
    // nothing happens.
    const struct {
        const char* where;
        Vector3 start, end;
        float offset;
    } cases[] = {
        {"in line with corners", {5, 0, 9.95f}, {7, 0, 9.95f}, 0.05f},
        {"nothing near", {5, 0, 9.85f}, {7, 0, 9.85f}, 0},
        {"one end on a wall", {8, 0, 10.06f}, {12, 0, 10.06f}, -0.06f},
        {"a slanting one: the nearer end decides", {5, 0, 9.92f}, {7, 0, 13.04f}, -0.04f},
    };
    FloorPlan plan;
    plan.Add(RoomOutline(Rectangle(10, 10, 4, 3)));
    const SnapController snap(plan);
    for (const auto& [where, start, end, offset] : cases) {
        // The direction is neither of length one nor turned the way that the offsets go: neither
        // its length nor its sign may change the answer.
        const Vector3 moved = snap.SnapWall(start, end, {0, 0, -0.7f}).offset;
        EXPECT_EQ(moved, (Vector3{0, 0, offset})) << where << ": " << moved.x << " " << moved.z;
    }
    // Without a direction there is nowhere to move, even though z 10 is 5 cm away.
    EXPECT_EQ(snap.SnapWall({5, 0, 9.95f}, {7, 0, 9.95f}, {}).offset, Vector3()) << "not moved yet";
}

TEST(SnapControllerTest, ARoom) {
    // The offset is for a room 4 m wide, so x 6.05 puts its right side at 10.05, 5 cm past the
    // other room's left wall.
    const struct {
        const char* where;
        float x, z;
        Vector3 offset;
    } cases[] = {
        {"nothing near", 4.5f, 4.5f, {}},
        {"a corner wins over a line", 6.05f, 10.06f, {-0.05f, 0, -0.06f}},
        {"in line", 3, 9.95f, {0, 0, 0.05f}},
        {"a wall, where nothing is in line", 6.05f, 11.2f, {-0.05f, 0, 0}},
    };
    FloorPlan plan;
    plan.Add(RoomOutline(Rectangle(10, 10, 4, 3)));
    const int room = plan.Add(RoomOutline(Rectangle(0, 0, 4, 1.3f)));
    const std::array dragged{PlanPlace{room, 0}, PlanPlace{room, 1}, PlanPlace{room, 2}, PlanPlace{room, 3}};
    // With its four corners named as dragged, the room at (0, 0) attracts nothing; what remains is
    // the one at (10, 10).
    const SnapController snap(plan, dragged);
    for (const auto& [where, x, z, offset] : cases) {
        const SnappedShape snapped = snap.SnapRoom(Rectangle(x, z, 4, 1.3f));
        EXPECT_EQ(snapped.offset, offset) << where << ": " << snapped.offset.x << " " << snapped.offset.z;
        for (const SnapLines& lines : snapped.lines) {
            // A point may have no line at all, but one that is reported has to be at 10, where the
            // room ends up.
            EXPECT_TRUE(!lines.x || *lines.x == 10) << where;
            EXPECT_TRUE(!lines.z || *lines.z == 10) << where;
        }
    }
    // The first point already lies on the far wall, at z 13, and the second is 5 cm off x 14. The
    // correction runs along that wall, so the first point stays on it.
    const std::array slidingAlongWall{Vector3{11, 0, 13}, Vector3{14.05f, 0, 20}};
    EXPECT_EQ(snap.SnapRoom(slidingAlongWall).offset, (Vector3{-0.05f, 0, 0}));
    EXPECT_TRUE(snap.SnapRoom({}).lines.empty());

    const auto aFingersBreadthAway = Rectangle(6.2f, 11, 4, 1.3f);
    EXPECT_EQ(snap.SnapRoom(aFingersBreadthAway).offset, Vector3());
    // The right side is at 10.2, 20 cm from the wall. That is too far for the usual 10 cm or so,
    // but not for 2.5 times as much.
    EXPECT_EQ(SnapController(plan, dragged, 2.5f).SnapRoom(aFingersBreadthAway).offset,
              (Vector3{-0.2f, 0, 0}));
}

}  // namespace
}  // namespace app
