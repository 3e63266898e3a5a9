/*
 * Checks which hint the four drag checks give for small plans with known measures. A case builds
 * its own FloorPlan, brings the outline to where the drag would have left it, with Reshape,
 * MoveCorner or from the start, and compares the key; an empty key means that the place is
 * allowed. The tables pair values on either side of a limit, so a changed tolerance shows up as a
 * failing case. Lengths are in metres, with x to the right and z away from the near side.
 */
#include "app/placement/movement_validation.h"

#include <gtest/gtest.h>

#include "app/placement/test_plan.h"

namespace app {
namespace {

using engine::Vector3;
using test::OnWall;
using test::Rectangle;
using Corners = std::vector<Vector3>;

// A window may not overlap a door, but a curtain may, as the table for ObjectsOnWalls shows.
constexpr auto DOOR = WallAssetTypes::puerta, WINDOW = WallAssetTypes::ventana,
               CURTAIN = WallAssetTypes::cortina;

// Rectangle takes the near left corner, then width and depth. Its corners run near left, far left,
// far right, near right: Rectangle(0, 0, 4, 3) has corner 0 at (0, 0), 1 at (0, 3), 2 at (4, 3)
// and 3 at (4, 0). Wall 0 is therefore the left one and wall 3 the near one.
TEST(MovementValidationTest, ARoomIsDraggedBesideAnother) {
    // Corners of two rooms may be 9 mm or 25 cm apart, but 20 cm gives HINT_19. Walls side by side
    // may be 10 cm apart, but 4 cm gives HINT_45. The wall that is one degree off leads from x = 4
    // to 4.1 over 5 m, so it is 2 to 8 cm away along the other room's wall.
    const struct {
        const char* where;
        Corners other, moved;
        HintKey hint;
    } cases[] = {
        {"apart", Rectangle(0, 0, 4, 3), Rectangle(9, 0, 4, 3), ""},
        {"with a wall in common", Rectangle(0, 0, 4, 3), Rectangle(4, 0, 4, 3), ""},
        {"along a longer wall", Rectangle(0, 0, 4, 9), Rectangle(4, 3, 4, 3), ""},
        {"wholly inside", Rectangle(0, 0, 9, 9), Rectangle(3, 3, 3, 3), ""},
        {"inside, on a wall", Rectangle(0, 0, 9, 9), Rectangle(0, 3, 3, 3), ""},
        {"around it", Rectangle(3, 3, 3, 3), Rectangle(0, 0, 9, 9), ""},
        {"half over it", Rectangle(0, 0, 4, 3), Rectangle(2, 1, 4, 3), "HINT_18"},
        {"half out of it", Rectangle(0, 0, 9, 9), Rectangle(7, 3, 4, 3), "HINT_18"},
        {"across it", Rectangle(0, 2, 6, 2), Rectangle(2, 0, 2, 6), "HINT_04"},
        {"on it", Rectangle(0, 0, 4, 3), Rectangle(0, 0, 4, 3), "HINT_20"},
        {"almost on it", Rectangle(0, 0, 4, 3), Rectangle(0.1f, 0.1f, 4, 3), "HINT_20"},
        {"on it, with a corner in a wall",
         {{0, 0, 0}, {0, 0, 3}, {2, 0, 3}, {4, 0, 3}, {4, 0, 0}},
         Rectangle(0, 0, 4, 3),
         "HINT_20"},
        {"in half of it", Rectangle(0, 0, 4, 3), Rectangle(0, 0, 2, 3), ""},
        {"corners 1 cm apart", Rectangle(0, 0, 4, 3), Rectangle(4, 0.009f, 4, 3), ""},
        {"corners 20 cm apart", Rectangle(0, 0, 4, 3), Rectangle(4, 0.2f, 4, 3), "HINT_19"},
        {"longer, its wall 4 cm beside the other", Rectangle(0, 0, 4, 3), Rectangle(4.04f, -1, 4, 5),
         "HINT_45"},
        {"inside, 4 cm from a wall", Rectangle(0, 0, 9, 9), Rectangle(0.04f, 3, 3, 3), "HINT_45"},
        {"face to face", Rectangle(0, 0, 4, 3), Rectangle(4.1f, -1, 4, 5), ""},
        {"one degree from its wall",
         Rectangle(0, 0, 4, 3),
         {{4, 0, -1}, {4.1f, 0, 4}, {8, 0, 4}, {8, 0, -1}},
         "HINT_45"},
        {"corners 25 cm apart", Rectangle(0, 0, 4, 3), Rectangle(4, 0.25f, 4, 3), ""},
    };
    for (const auto& [where, other, moved, hint] : cases) {
        FloorPlan plan;
        plan.Add(RoomOutline(other));
        // Starts where nothing is near, so that a hint after the Reshape comes from the new place.
        const int room = plan.Add(RoomOutline(Rectangle(-50, -50, 4, 3)));
        EXPECT_EQ(MovementValidation::RoomDrag(plan, room), "") << "far away";
        plan.Reshape(room, moved);
        EXPECT_EQ(MovementValidation::RoomDrag(plan, room), hint) << where;
    }
}

TEST(MovementValidationTest, ACornerIsDragged) {
    // In the square of 1 m, a corner at (c, c) leaves 1 - c square metres: 0.25 at 0.75, which is
    // too small, and 0.34 at 0.66, which is enough. The small squares agree, with 0.25 for 50 cm
    // and 0.36 for 60 cm. The last outline has its corners in the reverse order, which is HINT_16
    // although the corner stays in its place.
    const struct {
        const char* where;
        Corners room;
        Vector3 corner;  // the near left one
        HintKey hint;
    } cases[] = {
        {"outwards", Rectangle(0, 0, 4, 3), {-2, 0, -1}, ""},
        {"beyond the opposite corner", Rectangle(0, 0, 4, 3), {5, 0, 4}, "HINT_16"},
        {"beyond one side only", Rectangle(0, 0, 4, 3), {5, 0, 1}, "HINT_04"},
        {"onto another corner", Rectangle(0, 0, 4, 3), {0.05f, 0, 2.95f}, "HINT_19"},
        {"so near to it that their wall is shorter than any",
         Rectangle(0, 0, 4, 3),
         {0, 0, 2.85f},
         "HINT_19"},
        {"back along the next wall", Rectangle(0, 0, 4, 3), {-3, 0, 3}, ""},
        {"folded over the next wall", Rectangle(0, 0, 4, 3), {2, 0, 3}, "HINT_04"},
        {"until a quarter of a square metre is left", Rectangle(0, 0, 1, 1), {0.75f, 0, 0.75f}, "HINT_17"},
        {"until a third is left", Rectangle(0, 0, 1, 1), {0.66f, 0, 0.66f}, ""},
        {"of half a metre square", Rectangle(0, 0, 0.5f, 0.5f), {0, 0, 0}, "HINT_17"},
        {"of 60 cm square", Rectangle(0, 0, 0.6f, 0.6f), {0, 0, 0}, ""},
        {"inside out", {{0, 0, 0}, {4, 0, 0}, {4, 0, 3}, {0, 0, 3}}, {0, 0, 0}, "HINT_16"},
    };
    for (const auto& [where, outline, corner, hint] : cases) {
        FloorPlan plan;
        // Corner 0, the near left one, between walls 3 and 0.
        const PlanPlace dragged{plan.Add(RoomOutline(outline)), 0};
        plan.MoveCorner(dragged, corner);
        EXPECT_EQ(MovementValidation::CornerDrag(plan, {{dragged}}), hint) << where;
    }
}

TEST(MovementValidationTest, ACornerIsDraggedThroughTheRoomInside) {
    FloorPlan plan;
    // Corners 1 and 5, at (0, 2) and (2, 0), are there for the small room, whose own corners meet
    // the outer walls at these places.
    const int around =
        plan.Add(RoomOutline({{0, 0, 0}, {0, 0, 2}, {0, 0, 4}, {6, 0, 4}, {6, 0, 0}, {2, 0, 0}}));
    plan.Add(RoomOutline(Rectangle(0, 0, 2, 2)));
    const PlanPlace dragged{around, 2};
    plan.MoveCorner(dragged, {0, 0, 3});
    EXPECT_EQ(MovementValidation::CornerDrag(plan, {{dragged}}), "");
    // The wall from corner 1 now leads from (0, 2) to (2, 1.5), straight through the square of 2
    // m.
    plan.MoveCorner(dragged, {2, 0, 1.5f});  // onto the other side of the small room
    EXPECT_EQ(MovementValidation::CornerDrag(plan, {{dragged}}), "HINT_18");
}

// The wall between two rooms, 4 m wide: the upper one's near wall, the lower one's far wall.
TEST(MovementValidationTest, AWallBetweenTwoRoomsIsDragged) {
    const struct {
        const char* where;
        // At 5.93 the upper room is 4 m by 7 cm, which is 0.28 square metres and too small. At 7
        // and -1 one of the rooms is turned inside out; the comparison with the neighbour comes
        // first and says HINT_17.
        float to;  // from 3, with the upper room up to 6
        HintKey hint;
    } cases[] = {
        {"up", 4, ""},
        {"down", 1, ""},
        {"until one room is too small", 5.93f, "HINT_17"},
        {"across the upper room", 7, "HINT_17"},
        {"across the lower one", -1, "HINT_17"},
    };
    for (const auto& [where, to, hint] : cases) {
        FloorPlan plan;
        const int lower = plan.Add(RoomOutline(Rectangle(0, 0, 4, 3)));
        const int upper = plan.Add(RoomOutline(Rectangle(0, 3, 4, 3)));
        // The upper room's wall 3 is the dragged one, so its corners come first. The lower room's
        // wall 1 runs the opposite way, so its end, corner 2, goes with the start of the other.
        const std::array starts{PlanPlace{upper, 3}, PlanPlace{lower, 2}};
        const std::array ends{PlanPlace{upper, 0}, PlanPlace{lower, 1}};
        for (const PlanPlace corner : starts) plan.MoveCorner(corner, {4, 0, to});
        for (const PlanPlace corner : ends) plan.MoveCorner(corner, {0, 0, to});
        EXPECT_EQ(MovementValidation::WallDrag(plan, starts, ends), hint) << where;
    }
}

// The lower one is wider, so that the rest of its far wall turns and meets the room inside.
TEST(MovementValidationTest, ADraggedWallPushesTheNeighboursThroughARoomInside) {
    // The lower room's wall 2 leads from (4, to) to (8, 3). With 1 it is at a depth of 1.5 where x
    // is 5 and cuts through the small room, which reaches from 1 to 2.5. With 2.9 it stays beyond
    // 2.9 and clears it. The upper room ends at x = 4, so the hint has to come from the check of
    // the neighbours' walls.
    for (const auto& [to, hint] : {std::pair{2.9f, ""}, {1, "HINT_18"}}) {
        FloorPlan plan;
        const int lower = plan.Add(RoomOutline({{0, 0, 0}, {0, 0, to}, {4, 0, to}, {8, 0, 3}, {8, 0, 0}}));
        const int upper = plan.Add(RoomOutline({{0, 0, to}, {0, 0, 6}, {4, 0, 6}, {4, 0, to}}));
        plan.Add(RoomOutline(Rectangle(5, 1, 1.5f, 1.5f)));
        EXPECT_EQ(MovementValidation::WallDrag(plan, {{{upper, 3}, {lower, 2}}}, {{{upper, 0}, {lower, 1}}}),
                  hint)
            << to;
    }
}

TEST(MovementValidationTest, AWallIsDraggedThroughItsOwnRoom) {
    // The opposite wall is at 3: 30 cm are left at 2.7 and 20 cm at 2.8, while 4 lies beyond it.
    // No other room shares the wall, so the rule for dragging it across its room gets its turn.
    for (const auto& [to, hint] : {std::pair{2.7f, ""}, {2.8f, "HINT_19"}, {4, "HINT_16"}}) {
        FloorPlan plan;
        const int room = plan.Add(RoomOutline(Rectangle(0, 0, 4, 3)));
        plan.Reshape(room, Corners{{0, 0, to}, {0, 0, 3}, {4, 0, 3}, {4, 0, to}});
        EXPECT_EQ(MovementValidation::WallDrag(plan, {{{room, 3}}}, {{{room, 0}}}), hint) << to;
    }
}

// Its left wall leans outwards, so that there would still be room enough.
TEST(MovementValidationTest, AWallIsDraggedOntoTheOppositeOnesCorner) {
    FloorPlan plan;
    const int room = plan.Add(RoomOutline({{0, 0, 0}, {-0.4f, 0, 2}, {2, 0, 2}, {2, 0, 0}}));
    // Wall 2 has gone from x = 2 to x = 0, which puts corner 3 exactly on corner 0. The triangle
    // that is left has 0.4 * 2 / 2 = 0.4 square metres, so size alone wouldn't stop it.
    plan.Reshape(room, Corners{{0, 0, 0}, {-0.4f, 0, 2}, {0, 0, 2}, {0, 0, 0}});
    EXPECT_EQ(MovementValidation::WallDrag(plan, {{{room, 2}}}, {{{room, 3}}}), "HINT_19");
}

// On the left wall, 3 m long, which the near left corner is dragged along.
TEST(MovementValidationTest, ObjectsOnWalls) {
    // Objects are given by their centre and width along the wall. The door at 1 reaches to 1.5; a
    // window at 1.9 begins at 1.4 and overlaps it, one at 2 begins at 1.5 and just touches, which
    // is allowed. A corner at 1.48 is 2 cm from that window's edge and already too near.
    const struct {
        const char* what;
        std::vector<WallObjectOutline> objects;
        float corner, height;
        HintKey hint;
    } cases[] = {
        {"door over window", {OnWall(0, DOOR, 1, 1), OnWall(0, WINDOW, 1.9f, 1)}, 0, 3.2f, "HINT_21"},
        {"door beside window", {OnWall(0, DOOR, 1, 1), OnWall(0, WINDOW, 2, 1)}, 0, 3.2f, ""},
        {"curtain over door", {OnWall(0, DOOR, 1, 1), OnWall(0, CURTAIN, 1.5f, 1)}, 0, 3.2f, ""},
        {"the corner comes nearer", {OnWall(0, WINDOW, 2, 1)}, 1, 3.2f, ""},
        {"the corner touches it", {OnWall(0, WINDOW, 2, 1)}, 1.48f, 3.2f, "HINT_22"},
        {"the corner has passed it", {OnWall(0, WINDOW, 1, 0.5f)}, 2, 3.2f, "HINT_22"},
        {"as high as the wall", {OnWall(0, WINDOW, 1, 1)}, 0, 1.5f, "HINT_22"},
    };
    for (const auto& [what, objects, corner, height, hint] : cases) {
        FloorPlan plan;
        RoomOutline outline(Rectangle(0, 0, 4, 3));
        outline.objects = objects;
        for (WallOutline& wall : outline.walls) wall.height = height;
        const PlanPlace dragged{plan.Add(outline), 0};
        plan.MoveCorner(dragged, {0, 0, corner});
        EXPECT_EQ(MovementValidation::CornerDrag(plan, {{dragged}}), hint) << what;

        // The same drag on a hidden wall: what was allowed stays allowed, and whatever hint there
        // was becomes HINT_33.
        outline.walls[0].isHidden = true;
        FloorPlan unseen;
        unseen.Add(outline);
        // The place from the first plan fits here too, as the room is the first one added to
        // either.
        unseen.MoveCorner(dragged, {0, 0, corner});
        EXPECT_EQ(MovementValidation::CornerDrag(unseen, {{dragged}}), hint.empty() ? "" : "HINT_33")
            << what << " on a hidden wall";
    }
}

// A room behind the left wall has divided it behind the wardrobe.
TEST(MovementValidationTest, WhatHangsBeforeTwoWallsKeepsThemInLine) {
    RoomOutline outline({{0, 0, 0}, {0, 0, 2}, {0, 0, 5}, {4, 0, 5}, {4, 0, 0}});
    // The wardrobe covers 1.3 to 2.3 on a wall that ends at 2, so it reaches 30 cm over wall 1.
    // Corner 2 moves walls 1 and 2 but not wall 0, on which it hangs, so it is found by its reach
    // alone. At (0, 4) wall 1 is still in line; at (-1, 5) it has turned away.
    outline.objects = {OnWall(0, WallAssetTypes::armario, 1.8f, 1)};
    for (const auto& [corner, hint] : {std::pair{Vector3{0, 0, 4}, ""}, {{-1, 0, 5}, "HINT_22"}}) {
        FloorPlan plan;
        const PlanPlace dragged{plan.Add(outline), 2};
        plan.MoveCorner(dragged, corner);
        EXPECT_EQ(MovementValidation::CornerDrag(plan, {{dragged}}), hint);
    }
}

// The room behind the door's wall ends beside the door. Its far side moves.
TEST(MovementValidationTest, ADoorMayStandRightBesideACorner) {
    for (const auto& [gap, hint] : {std::pair{0.01f, ""}, {-0.01f, "HINT_22"}}) {
        RoomOutline outline({{0, 0, 0}, {0, 0, 3}, {3, 0, 3}, {5, 0, 3}, {5, 0, 0}});
        // With a gap of 0.01 the door ends at 2.54 + 0.4 = 2.94, 6 cm before the corner at 3. With
        // -0.01 it ends at 2.96, and 4 cm are too few.
        outline.objects = {OnWall(1, DOOR, 2.55f - gap, 0.8f)};
        FloorPlan plan;
        plan.Add(outline);
        const int behind = plan.Add(RoomOutline(Rectangle(0, 3, 3, 3)));
        const PlanPlace start{behind, 0}, end{behind, 1};
        plan.MoveCorner(start, {-0.5f, 0, 3});
        plan.MoveCorner(end, {-0.5f, 0, 6});
        EXPECT_EQ(MovementValidation::WallDrag(plan, {{start}}, {{end}}), hint) << gap;
    }
}

// Up against two rooms with a gap between them, wherever in the plan that is.
TEST(MovementValidationTest, APictureMayHangBeforeTheCornersOfRoomsBehindIt) {
    // Shifting the whole plan in steps of 10 cm gives the coordinates different rounding, which
    // must not change the answer.
    for (float aside = 0; aside < 3; aside += 0.1f) {
        FloorPlan plan;
        plan.Add(RoomOutline(Rectangle(aside, aside, 2, 2)));
        plan.Add(RoomOutline(Rectangle(aside + 2.3f, aside, 2, 2)));
        RoomOutline room(Rectangle(aside, 9 + aside, 4.3f, 3));
        // The picture is 1 m wide around 2.2, so it covers 1.7 to 2.7 and hangs before the corners
        // at 2 and 2.3 with the gap between them.
        const Vector3 picture = room.BesideWall(3, {aside + 2.2f, 1.5f, 9 + aside + 0.07f});
        room.objects = {{3, WallAssetTypes::otros, picture, {0.5f, 0.4f, 0.02f}}};
        const int moved = plan.Add(std::move(room));
        plan.Reshape(moved, Rectangle(aside, aside + 2, 4.3f, 3));
        EXPECT_EQ(MovementValidation::RoomDrag(plan, moved), "") << aside;
    }
}

TEST(MovementValidationTest, ANewRoomIsPlaced) {
    const struct {
        const char* where;
        Corners outline;
        HintKey hint;
    } cases[] = {
        {"beside", Rectangle(4, 0, 4, 3), ""},
        {"inside", Rectangle(1, 1, 1.5f, 1.5f), ""},
        {"half over", Rectangle(2, 1, 4, 3), "HINT_18"},
        {"around", Rectangle(-1, -1, 6, 5), "HINT_18"},
        {"a corner in a door", Rectangle(4, 1.5f, 4, 3), "HINT_22"},
    };
    for (const auto& [where, outline, hint] : cases) {
        FloorPlan plan;
        RoomOutline room(Rectangle(0, 0, 4, 3));
        // The door covers 1.05 to 1.95 of the right wall, and the last case puts a corner at 1.5,
        // in its middle.
        room.objects = {OnWall(2, DOOR, 1.5f, 0.9f)};
        plan.Add(room);
        // The room is added before NewRoom runs, which needs its number. Going around the old room
        // is refused here, though a dragged room may do so.
        EXPECT_EQ(MovementValidation::NewRoom(plan, plan.Add(RoomOutline(outline))), hint) << where;
    }
}

}  // namespace
}  // namespace app
