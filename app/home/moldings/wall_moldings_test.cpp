/*
 * Each test builds its own small home, takes a wall by its index through WallOf and changes its
 * mouldings by the calls the app uses, so nothing carries over from test to test. The results are
 * read in two places: the records, and the scene objects of the pieces with their activity, mesh,
 * material and scale. A moulding that is absent gives a null GetMolding, while one that is merely
 * hidden keeps its entity and has inactive sections. The tests tell these two states apart, so a
 * change that swaps one for the other shows up here.
 */
#include "app/home/moldings/wall_moldings.h"

#include <gtest/gtest.h>

#include "app/home/moldings/molding_prefabs.h"
#include "app/home/rooms/merged_entity_component.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "engine/graphics/mesh_renderer.h"

namespace app::test {
namespace {

// Both lie on the front face, the one that looks into the room when Home::Rectangle stands alone.
constexpr WallMoldings::Place BASEBOARD{MoldingKind::Baseboard, true},
    CORNICE{MoldingKind::CeilingCornice, true};

TEST(WallMoldings, NewWallsHaveBaseboardsAndNoCornices) {
    Home home;
    const WallMoldings& moldings = *WallOf(home.Rectangle(0, 0, 4, 3), 0).GetWallMoldings();
    // The records are the same for both faces, yet a piece exists only in front. A record that
    // names a profile isn't enough without a room before the face.
    for (const bool isFrontFace : {true, false}) {
        const WallMoldings::Place baseboard{MoldingKind::Baseboard, isFrontFace};
        const WallMoldings::Place cornice{MoldingKind::CeilingCornice, isFrontFace};
        EXPECT_EQ(moldings.GetMoldingData(baseboard).moldingId, MoldingsId::baseboardBisel);
        EXPECT_TRUE(moldings.GetMoldingData(baseboard).automaticMaterial);
        EXPECT_EQ(moldings.GetMoldingData(cornice).moldingId, MoldingsId::none);
        EXPECT_EQ(moldings.GetMolding(baseboard) != nullptr, isFrontFace) << "only where there is a room";
        EXPECT_EQ(moldings.GetMolding(cornice), nullptr);
    }
}

TEST(WallMoldings, OnlyCornicesGoOnFollowingTheirRoomWhenTheyComeBack) {
    Home home;
    WallMoldings& moldings = *WallOf(home.Rectangle(0, 0, 4, 3), 0).GetWallMoldings();
    const auto isShown = [](const MoldingEntity* molding) {
        return molding->GetSections().at(0).moldingObject->IsActive();
    };
    moldings.SetMoldingId(CORNICE, MoldingsId::ceilingCorniceCurve);
    moldings.Remove(BASEBOARD);
    moldings.Remove(CORNICE);
    // Both results are dereferenced without a check, so Remove has to leave the entities in place
    // and only make their sections inactive.
    EXPECT_FALSE(isShown(moldings.GetMolding(BASEBOARD)) || isShown(moldings.GetMolding(CORNICE)));

    moldings.SetMoldingId(BASEBOARD, MoldingsId::baseboardCurve);
    moldings.SetMoldingId(CORNICE, MoldingsId::ceilingCorniceClassic);
    EXPECT_TRUE(isShown(moldings.GetMolding(BASEBOARD)) && isShown(moldings.GetMolding(CORNICE)));
    // Neither record was given a material in between, so the difference comes from Remove and the
    // return alone: the baseboard comes back with its automatic material off, the cornice with it
    // on.
    EXPECT_FALSE(moldings.GetMoldingData(BASEBOARD).automaticMaterial);
    EXPECT_TRUE(moldings.GetMoldingData(CORNICE).automaticMaterial);
}

TEST(WallMoldings, OnesThatComeBackWithAMaterialHaveTheUsualProfile) {
    Home home;
    WallMoldings& moldings = *WallOf(home.Rectangle(0, 0, 4, 3), 0).GetWallMoldings();
    // Inactive objects are searched as well, so the lookup doesn't depend on whether a piece or
    // the prefab is shown. Comparing meshes proves that the piece itself was made anew, which the
    // id in the record can't.
    const auto mesh = [](const engine::SceneObject& piece) {
        return piece.GetBelow<engine::MeshRenderer>(engine::Inactive::Include)->GetMesh();
    };
    for (const bool isAutomatic : {false, true}) {
        // The classic profile differs from the usual one. Without this step the bisel found below
        // could be the one the wall began with, or one left by the pass before.
        moldings.SetMoldingId(BASEBOARD, MoldingsId::baseboardClassic);
        moldings.Remove(BASEBOARD);
        isAutomatic ? moldings.SetAutomaticMaterial(BASEBOARD)
                    : moldings.SetMaterial(BASEBOARD, engine::Shared<engine::Material>::Make());
        EXPECT_EQ(moldings.GetMoldingData(BASEBOARD).moldingId, MoldingsId::baseboardBisel);
        EXPECT_EQ(mesh(*moldings.GetMolding(BASEBOARD)->GetSections().at(0).moldingObject),
                  mesh(MoldingPrefabs::Get(MoldingsId::baseboardBisel)));
    }
}

// Also after everything has been laid again, as happens when a project is opened.
TEST(WallMoldings, CornicesNeedACeiling) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    WallMoldings& moldings = *WallOf(room, 0).GetWallMoldings();
    moldings.SetMoldingId(CORNICE, MoldingsId::ceilingCorniceCurve);
    const auto isShown = [&] {
        return moldings.GetMolding(CORNICE)->GetSections().at(0).moldingObject->IsActive();
    };
    // The cornice belongs to wall 0 but it is wall 2 that changes, so the cornice can vanish only
    // through the room's ceiling. Exterior comes first and Default second, to see it go and then
    // return without being chosen again.
    for (const WallType type : {WallType::Exterior, WallType::Default}) {
        WallTypeController::SetWallType(type, WallOf(room, 2));
        room.GetLocationBehaviour()->SetCeilingDependingOnWallHeight();
        EXPECT_EQ(isShown(), type == WallType::Default);
        // Merging lays everything again. The same expectation before and after it catches a
        // cornice that is shown anew although the ceiling is still missing.
        room.GetEntityComponent<MergedEntityComponent>()->Merge();
        EXPECT_EQ(isShown(), type == WallType::Default);
    }
}

TEST(WallMoldings, CorniceFollowsACeilingWhoseMaterialArrivesLast) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    WallMoldings& moldings = *WallOf(room, 0).GetWallMoldings();
    moldings.SetMoldingId(CORNICE, MoldingsId::ceilingCorniceCurve);
    // The material is set after the cornice exists, so the cornice has to be told of the change.
    // Names are compared, not pointers, so the test also holds when the cornice has a copy of the
    // material.
    const auto wood = engine::Shared<engine::Material>::Make();
    wood->name = "wood";
    room.GetCeiling()->SetNewCeilingMaterial(wood);
    EXPECT_EQ(moldings.GetMolding(CORNICE)->GetMaterial()->name, "wood");
}

TEST(WallMoldings, LowWallsHaveNoCornices) {
    Home home;
    WallEntity& wall = WallOf(home.Rectangle(0, 0, 4, 3), 0);
    // Here the wall of the cornice is itself the low one, and is so before the profile is chosen.
    // No piece is ever made, hence null, whereas a cornice that loses its ceiling later is only
    // hidden.
    WallTypeController::SetWallType(WallType::Exterior, wall);
    wall.GetWallMoldings()->SetMoldingId(CORNICE, MoldingsId::ceilingCorniceCurve);
    EXPECT_EQ(wall.GetWallMoldings()->GetMolding(CORNICE), nullptr);
}

TEST(WallMoldings, AWardrobeInterruptsTheBaseboardOfItsSideAlsoAroundARoomWithinARoom) {
    Home home;
    home.Rectangle(0, 0, 9, 9);
    WallEntity& wall = WallOf(home.Rectangle(3, 3, 4, 3), 0);
    // Only active sections count, as hidden ones may remain in the list.
    const auto pieces = [&](bool isFrontFace) {
        const auto& all =
            wall.GetWallMoldings()->GetMolding({MoldingKind::Baseboard, isFrontFace})->GetSections();
        return std::count_if(all.begin(), all.end(),
                             [](const auto& piece) { return piece.moldingObject->IsActive(); });
    };
    // The inner room begins at 3, so x = 2.7 puts the wardrobe outside it, in the surrounding room
    // and at the back of the wall. With z = 4.5 it stands half way along the side from 3 to 6,
    // which leaves a piece of baseboard on either hand.
    auto& wardrobe = WallObject3dEntityBuilder().InstantiateAsset3dEntity(
        Product("armario empotrado", 1000, 2000, 500), {2.7f, 0, 4.5f},
        engine::Quaternion::LookRotation(-wall.GetWallNormal()), wall);
    // Making the wardrobe doesn't cut the baseboard yet; AddObjectToWall does, and turns one piece
    // into two. The front face keeps its single piece throughout.
    EXPECT_EQ(pieces(false), 1);
    wall.GetWallAssets().AddObjectToWall(wardrobe);
    EXPECT_EQ(pieces(false), 2);
    EXPECT_EQ(pieces(true), 1);
}

TEST(WallMoldings, AWallWithinTheNextOneHasNoneInTheRoomBehindThat) {
    Home home;
    // The last corner is only 0.08 away from the line z = 0, along which the next room is built,
    // so a wall that begins there runs into the wall between the rooms.
    const Location& room = home.Build({{0, 0, 0}, {5, 0, 0}, {5, 0, -3}, {0.54f, 0, -0.08f}});
    home.Rectangle(0, 0, 3, 3);
    const auto walls = room.GetLocationGraph().GetWallsInSequence();
    const WallEntity& hidden = **std::find_if(walls.begin(), walls.end(), [](const auto& wall) {
        // The exact comparison works only while building leaves the corner where it was given.
        // Should no wall match, the result of find_if would be dereferenced at the end of the
        // list.
        return wall->m_startVertex->GetPosition().x == 0.54f;
    });
    const MoldingEntity* baseboard = hidden.GetWallMoldings()->GetMolding(BASEBOARD);
    // Either outcome is accepted: no piece at all, or one that is hidden.
    EXPECT_FALSE(baseboard && baseboard->GetSections().at(0).moldingObject->IsActive());
}

// Where a wall juts out into the room, its baseboard reaches around the corner.
TEST(WallMoldings, ReachAroundOuterCorners) {
    // Each pair has the corner in degrees and the length added to the wall's 4 metres. Corners 5
    // degrees off square reach 0.06, those 11 degrees off only 0.05, to either side alike.
    const std::vector<std::pair<float, float>> cases = {{79, 0.05f}, {85, 0.06f}, {95, 0.06f}, {101, 0.05f}};
    for (const auto& [corner, reach] : cases) {
        Home home;
        // The second wall turns away from the room, which lies towards negative z, and so forms an
        // outer corner at (4, 0). A corner of 95 degrees gives a turn of 85, and the wall then
        // ends near x = 4.26, z = 2.99.
        const float turn = (180 - corner) * engine::RADIANS;
        const float x = 4 + 3 * std::cos(turn), z = 3 * std::sin(turn);
        const Location& room =
            home.Build({{0, 0, 0}, {4, 0, 0}, {x, 0, z}, {10, 0, z}, {10, 0, -5}, {0, 0, -5}});
        const MoldingEntity& baseboard = *WallOf(room, 0).GetWallMoldings()->GetMolding(BASEBOARD);
        // The piece is stretched along x to its length, so its scale is the wall plus the reach.
        // The tolerance is far below the 0.01 between the cases.
        EXPECT_NEAR(baseboard.GetSections().at(0).moldingObject->pose.LocalScale().x, 4 + reach, 1e-4f)
            << corner;
    }
}

}  // namespace
}  // namespace app::test
