/*
 * Builds two rooms side by side with a window in the second, and checks that the plan leads from
 * the home's objects to numbers and back, and places the window on its wall.
 */
#include "app/placement/home_plan.h"

#include <gtest/gtest.h>

#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/placement/movement_validation.h"

namespace app {
namespace {

using engine::Vector3;

TEST(HomePlanTest, ShowsTheHomeAsItStands) {
    test::Home home;
    home.Rectangle(0, 0, 4, 3);
    Location& room = home.Rectangle(4, 0, 5, 3);
    WallEntity& far = test::WallOf(room, 1);  // from (4, 3) to (9, 3)
    test::Hang(test::Product("ventana", 1200, 1000, 100), far, {6, 0.9f, 3});

    HomePlan plan(home.Scene());
    ASSERT_EQ(plan.outlines.Count(), 2);
    // The order in which the scene lists its rooms is not assumed, so the number is asked for.
    const int number = plan.RoomOf(room);
    const PlanPlace corner = plan.PlaceOf(*far.m_startVertex);
    EXPECT_EQ(corner, (PlanPlace{number, 1}));
    EXPECT_EQ(plan.WallAt(corner), &far);
    EXPECT_EQ(plan.outlines.Corner(corner), (Vector3{4, 0, 3}));

    const RoomOutline& outline = plan.outlines.Room(number);
    ASSERT_EQ(outline.objects.size(), 1u);
    const WallObjectOutline& window = outline.objects[0];
    EXPECT_EQ(window.wall, 1);
    EXPECT_EQ(window.type, WallAssetTypes::ventana);
    // The centre is counted from the wall's start at (4, 3): 6 - 4 = 2 along it and 3 - 3 = 0
    // across it, where a few centimetres are allowed.
    EXPECT_NEAR(window.center.x, 2, 1e-3f);
    EXPECT_NEAR(window.center.z, 0, 0.06f);
    // A built home keeps to the rules.
    for (int i = 0; i < plan.outlines.Count(); ++i)
        EXPECT_EQ(MovementValidation::RoomDrag(plan.outlines, i), "");
}

}  // namespace
}  // namespace app
