/*
 * Checks what a plain rectangular room consists of once it is built.
 */
#include <gtest/gtest.h>

#include "app/rooms/test_rooms.h"
#include "app/scene/ceiling_entity.h"
#include "app/scene/floor_entity.h"

namespace app::test {
namespace {

TEST(Room, StandsWithFourWallsFloorAndCeiling) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    EXPECT_EQ(room.Owner().name, "Room_0");
    EXPECT_EQ(home.Scene().GetWallsCount(), 4);
    // Corners lie on wall middles, so 0.1 m walls leave 3.9 by 2.9 m of floor.
    EXPECT_FLOAT_EQ(room.Area, 11.31f);
    EXPECT_EQ(room.GetLocationType(), LocationType::Interior);
    EXPECT_TRUE(room.GetCeiling()->GetVisibilityStatus());
}

}  // namespace
}  // namespace app::test
