/*
 * Checks which faces of a wall get baseboards and cornices, what is left once they are removed,
 * and how long a piece grows at a corner. Each test builds a Home of its own and takes the wall by
 * its index in the room's sequence, so index 0 is the wall from the first corner to the second.
 */
#include "app/rooms/moldings/wall_moldings.h"

#include <gtest/gtest.h>

#include "app/projects/molding_data.h"
#include "app/rooms/test_rooms.h"
#include "app/rooms/wall_type_controller.h"
#include "app/scene/shell/molding_entity.h"

namespace app::test {
namespace {

TEST(WallMoldings, NewWallsHaveBaseboardsAndNoCornices) {
    Home home;
    const WallMoldings& moldings = *WallOf(home.Rectangle(0, 0, 4, 3), 0).GetWallMoldings();
    for (const bool isFrontFace : {true, false}) {
        EXPECT_EQ(moldings.GetBaseboardMoldingData(isFrontFace).moldingId, MoldingsId::baseboardBisel);
        EXPECT_TRUE(moldings.GetBaseboardMoldingData(isFrontFace).automaticMaterial);
        EXPECT_EQ(moldings.GetCeilingCorniceMoldingData(isFrontFace).moldingId, MoldingsId::none);
        // The corners run clockwise, so front faces look into the room. The back face has a full
        // record as well, but without a room before it no piece is made.
        EXPECT_EQ(moldings.GetBaseboard(isFrontFace) != nullptr, isFrontFace) << "only where there is a room";
        EXPECT_EQ(moldings.GetCeilingCornice(isFrontFace), nullptr);
    }
}

TEST(WallMoldings, OnlyCornicesGoOnFollowingTheirRoomWhenTheyComeBack) {
    Home home;
    WallMoldings& moldings = *WallOf(home.Rectangle(0, 0, 4, 3), 0).GetWallMoldings();
    const auto isShown = [](const MoldingEntity* molding) {
        return molding->GetSections().at(0).moldingObject->IsActive();
    };
    moldings.SetCeilingCorniceMoldingId(MoldingsId::ceilingCorniceCurve, true);
    moldings.RemoveBaseboard(true);
    moldings.RemoveCeilingCornice(true);
    // Removal hides the pieces and keeps the entities: isShown follows the pointers without a
    // check, so both must still exist here.
    EXPECT_FALSE(isShown(moldings.GetBaseboard(true)) || isShown(moldings.GetCeilingCornice(true)));

    moldings.SetBaseboardMoldingId(MoldingsId::baseboardCurve, true);
    moldings.SetCeilingCorniceMoldingId(MoldingsId::ceilingCorniceClassic, true);
    EXPECT_TRUE(isShown(moldings.GetBaseboard(true)) && isShown(moldings.GetCeilingCornice(true)));
    // Choosing a profile again does not bring back the automatic material of a removed baseboard,
    // while a cornice has it again.
    EXPECT_FALSE(moldings.GetBaseboardMoldingData(true).automaticMaterial);
    EXPECT_TRUE(moldings.GetCeilingCorniceMoldingData(true).automaticMaterial);
}

TEST(WallMoldings, LowWallsHaveNoCornices) {
    Home home;
    WallEntity& wall = WallOf(home.Rectangle(0, 0, 4, 3), 0);
    // The wall must be low before the profile is chosen, since the choice is what would make the
    // cornice.
    WallTypeController::SetWallType(WallType::Exterior, wall);
    wall.GetWallMoldings()->SetCeilingCorniceMoldingId(MoldingsId::ceilingCorniceCurve, true);
    EXPECT_EQ(wall.GetWallMoldings()->GetCeilingCornice(true), nullptr);
}

// Where a wall juts out into the room, its baseboard reaches around the corner.
TEST(WallMoldings, ReachAroundOuterCorners) {
    const std::vector<std::pair<float, float>> cases = {{79, 0.05f}, {85, 0.06f}, {95, 0.06f}, {101, 0.05f}};
    for (const auto& [corner, reach] : cases) {
        Home home;
        // The corner is measured outside the room, between the two walls. At 79 degrees the next
        // wall turns by 101, so it leans back to x = 3.43 and z = 2.94.
        const float turn = (180 - corner) * engine::RADIANS;
        const float x = 4 + 3 * std::cos(turn), z = 3 * std::sin(turn);
        const Location& room =
            home.Build({{0, 0, 0}, {4, 0, 0}, {x, 0, z}, {10, 0, z}, {10, 0, -5}, {0, 0, -5}});
        const MoldingEntity& baseboard = *WallOf(room, 0).GetWallMoldings()->GetBaseboard(true);
        // The local x scale is the length of the piece: 4.06 for the 4 m wall at 85 degrees.
        EXPECT_NEAR(baseboard.GetSections().at(0).moldingObject->pose.LocalScale().x, 4 + reach, 1e-4f)
            << corner;
    }
}

}  // namespace
}  // namespace app::test
