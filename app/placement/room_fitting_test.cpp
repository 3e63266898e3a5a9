#include "app/placement/room_fitting.h"

#include <gtest/gtest.h>

#include "app/placement/test_plan.h"

namespace app {
namespace {

// A gap between two rooms that a new one fills but for a few centimetres.
TEST(RoomFitting, PutsNoWallRightBeforeADoorOrWindow) {
    constexpr int LEFT = 0;
    for (const auto type : {WallAssetTypes::otros, WallAssetTypes::puerta, WallAssetTypes::ventana}) {
        FloorPlan home;
        home.Add(RoomOutline(test::Rectangle(0, 0, 4, 4)));
        RoomOutline beyond(test::Rectangle(7.12f, 0, 4, 4));
        beyond.objects = {test::OnWall(LEFT, type, 2, 1)};
        home.Add(beyond);
        const bool isBetween = WayToHome(home, test::Rectangle(0, 0, 3, 4)) == engine::Vector3{4, 0, 0};
        EXPECT_EQ(isBetween, type == WallAssetTypes::otros);
    }
}

}  // namespace
}  // namespace app
