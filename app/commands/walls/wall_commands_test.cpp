// Edits of walls and corners: whatever they did is taken back, and done again, exactly.
#include "app/commands/location_installation_job_command.h"
#include "app/commands/location_removal_job_command.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/commands/objects/wall_object_3d_installation_job_command.h"
#include "app/commands/test_edits.h"
#include "app/commands/test_shown_home.h"
#include "app/commands/test_sound_home.h"
#include "app/commands/walls/vertex_removal_job_command.h"
#include "app/commands/walls/wall_divide_job_command.h"
#include "app/commands/walls/wall_hide_job_command.h"
#include "app/commands/walls/wall_type_change_job_command.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/view/scenery.h"

namespace app::test {
namespace {

using WallCommandsTest = EditsTest;
using engine::Vector3;

TEST_F(WallCommandsTest, EveryEditIsTakenBackAndDoneAgain) {
    const std::string before = Record();
    const std::vector<std::pair<const char*, JobCommand>> edits{
        {"divide an outer wall", std::make_shared<WallDivideJobCommand>(WallOf(room, 1))},
        {"divide the wall between", std::make_shared<WallDivideJobCommand>(WallOf(room, 3))},
        {"hide the wall between", std::make_shared<WallHideJobCommand>(WallOf(neighbour, 0))},
        {"lower an outer wall",
         std::make_shared<WallTypeChangeJobCommand>(WallOf(room, 1), WallType::Exterior)},
        {"lower the wall between",
         std::make_shared<WallTypeChangeJobCommand>(WallOf(room, 3), WallType::Exterior)},
        {"remove a corner", std::make_shared<VertexRemovalJobCommand>(*WallOf(room, 0).m_endVertex)},
        {"remove a room", std::make_shared<LocationRemovalJobCommand>(neighbour)},
        {"add a room in the middle of a wall",
         std::make_shared<LocationInstallationJobCommand>(
             LocationDataBuilder::CreateLocationData({{9, 0, 4}, {9, 0, 6}, {11, 0, 6}, {11, 0, 4}}))},
    };
    for (const auto& [name, edit] : edits) {
        Do(edit);
        const std::string after = Record();
        EXPECT_NE(after, before) << name;
        for (int i = 0; i < 2; ++i) {
            Undo();
            EXPECT_EQ(Record(), before) << name;
            Redo();
            EXPECT_EQ(Record(), after) << name;
        }
        Undo();
    }
}

// What an edit has taken out of the home may only be destroyed when nothing can bring it back.
TEST_F(WallCommandsTest, ARoomComesBackWholeAfterUndoneEditsWereForgotten) {
    const std::string before = Record();
    const std::vector<JobCommand> edits{
        std::make_shared<WallDivideJobCommand>(WallOf(room, 3)),
        std::make_shared<VertexRemovalJobCommand>(*WallOf(room, 0).m_endVertex),
    };
    for (const JobCommand& edit : edits) {
        Do(edit);
        Undo();
        Do(std::make_shared<LocationRemovalJobCommand>(room));
        Undo();
        EXPECT_EQ(Record(), before);
    }
}

static std::vector<Vector3> CornersOf(const Location& room) {
    return room.GetLocationBehaviour()->GetVerticesPositionInSequence();
}

TEST_F(WallCommandsTest, AWallAndTheOneBehindItAreDividedInTheirMiddle) {
    const Vector3 middle =
        (WallOf(room, 3).m_startVertex->GetPosition() + WallOf(room, 3).m_endVertex->GetPosition()) / 2;
    const auto before = CornersOf(room), behind = CornersOf(neighbour);
    Do(std::make_shared<WallDivideJobCommand>(WallOf(room, 3)));
    auto divided = before, dividedBehind = behind;
    divided.insert(divided.begin() + 4, middle);
    dividedBehind.insert(dividedBehind.begin() + 1, middle);
    EXPECT_EQ(CornersOf(room), divided);
    EXPECT_EQ(CornersOf(neighbour), dividedBehind);
}

TEST_F(WallCommandsTest, WhatHungOnADividedWallComesBackWhenThatIsWholeAgain) {
    const std::string before = Record();
    Do(std::make_shared<WallDivideJobCommand>(WallOf(room, 1)));
    const auto window = WallOf(room, 2).GetWallAssets().m_InWallObjectsAttached.at(0);
    Do(std::make_shared<EntityRemovalJobCommand>(*window));
    Straighten();
    Undo();
    EXPECT_EQ(window->m_attachedWall, &WallOf(room, 1));
    EXPECT_EQ(Record(), before);
    Undo();
    EXPECT_EQ(Record(), before);
}

TEST_F(WallCommandsTest, FurnitureLeavesARoomThatHasLostItsCorner) {
    const Object3dEntity& chair = Place(AddProduct("chair", {"objeto"}), {5, 0, 5.4f});
    const auto outside = [] { return Entities(Home::Scene().GetAllFloorAssetsWithoutLocation()); };
    EXPECT_THAT(outside(), testing::IsEmpty());
    Do(std::make_shared<VertexRemovalJobCommand>(*WallOf(room, 1).m_endVertex));
    EXPECT_THAT(outside(), testing::ElementsAre(&chair));
}

TEST_F(WallCommandsTest, FurnitureMovesIntoTheSmallerRoomThatIsBuiltAroundIt) {
    Place(AddProduct("chair", {"objeto"}), {13, 0, 3});
    const std::vector<Vector3> closet{{12.3f, 0, 2.3f}, {12.3f, 0, 3.7f}, {13.7f, 0, 3.7f}, {13.7f, 0, 2.3f}};
    Do(std::make_shared<LocationInstallationJobCommand>(LocationDataBuilder::CreateLocationData(closet)));
    EXPECT_EQ(SoundHome::Faults(), "");
}

TEST_F(WallCommandsTest, ARemovedRoomsNeighbourIsClosedThoughTheWallBetweenWasHidden) {
    Do(std::make_shared<WallHideJobCommand>(WallOf(neighbour, 0)));
    Do(std::make_shared<LocationRemovalJobCommand>(neighbour));
    EXPECT_FALSE(WallOf(room, 3).GetWallVisibility().GetIsHideWall());
}

TEST_F(WallCommandsTest, ADoorStaysOpenWhenARoomThatWasBehindItTooHasGone) {
    Location& closet = home.Rectangle(8, 0, 2, 4);
    Do(std::make_shared<LocationRemovalJobCommand>(closet));
    EXPECT_EQ(SoundHome::Faults(), "");
}

TEST_F(WallCommandsTest, ARoomIsClosedWhenTheOneAroundItWithdraws) {
    const Location& alcove = home.Rectangle(0.5f, 4.5f, 1, 1);
    Do(std::make_shared<WallHideJobCommand>(WallOf(alcove, 0)));
    Do(std::make_shared<VertexRemovalJobCommand>(*WallOf(room, 0).m_endVertex));
    EXPECT_EQ(alcove.GetContainer(), nullptr);
    EXPECT_EQ(SoundHome::Faults(), "");
    Undo();
    EXPECT_TRUE(WallOf(alcove, 0).GetWallVisibility().GetIsHideWall());
}

TEST_F(WallCommandsTest, BaseboardsEndWhereTheyShouldWhicheverWallsAroundThemAreHidden) {
    std::vector<Location*> rooms;
    for (const float z : {20, 24}) {
        for (const float x : {0, 4, 8}) rooms.push_back(&home.Rectangle(x, z, 4, 4));
    }
    for (const auto& [number, side] : {std::pair{4, 0}, {1, 2}, {4, 2}, {1, 0}}) {
        Do(std::make_shared<WallHideJobCommand>(WallOf(*rooms[size_t(number)], side)));
        const ShownHome hidden;
        for (WallEntity& wall : Home::Scene().GetWalls()) wall.GetWallMoldings()->GenerateAllWallMoldings();
        EXPECT_EQ(ShownHome().Without(hidden), "");
    }
}

TEST_F(WallCommandsTest, NeighboursKeepTheirDoorsWhenTheWallBetweenThemIsWholeAgain) {
    const std::string before = Record();
    Do(std::make_shared<WallDivideJobCommand>(WallOf(room, 3)));
    Straighten();
    EXPECT_EQ(Record(), before);
    EXPECT_EQ(SoundHome::Faults(), "");
    EXPECT_TRUE(JobManager::Instance()->GetUndoActions().empty()) << "the division has come to nothing";
}

TEST_F(WallCommandsTest, ThreeWallsBackToBackKnowOneAnotherWhenTheyAreWholeAgain) {
    home.Build({{20, 0, 2}, {20, 0, 6}, {26, 0, 6}, {26, 0, 2}, {21, 0, 2}});
    const Location& alcove = home.Build({{20, 0, 2}, {20, 0, 4}, {22, 0, 4}, {22, 0, 2}, {21, 0, 2}});
    home.Build({{17, 0, -1}, {17, 0, 2}, {21, 0, 2}, {21.4f, 0, 2}, {21.4f, 0, -1}});
    ASSERT_EQ(SoundHome::Faults(), "");
    Straighten();
    EXPECT_EQ(CornersOf(alcove).size(), 5u) << "with that of the room behind it";
    EXPECT_EQ(SoundHome::Faults(), "");
}

TEST_F(WallCommandsTest, WhatCanBeRedoneStillKnowsADividedWallThatIsWholeAgain) {
    Do(std::make_shared<WallDivideJobCommand>(WallOf(room, 4)));
    const Vector3 place{2, 1, 0.3f};
    const auto facing = engine::Quaternion::LookRotation(WallOf(room, 5).GetWallNormal());
    Do(std::make_shared<WallObject3dInstallationJobCommand>(WallPlace{WallOf(room, 5), place, facing},
                                                            AddProduct("shelf", {"cuadros"})));
    const std::string withShelf = Record();
    Undo();
    Straighten();
    EXPECT_EQ(CornersOf(room).size(), 5u);
    Undo();
    Redo();
    Redo();
    EXPECT_EQ(Record(), withShelf);
}

TEST_F(WallCommandsTest, WhatReachesBeforeALowWallGoesToo) {
    home.Rectangle(0, -3, 3, 3);  // its corner divides the wall behind the picture
    Hang(AddProduct("wide picture", {"cuadros"}), WallOf(room, 4), {3.2f, 1, 0.3f});
    ASSERT_EQ(SoundHome::Faults(), "");
    const std::string before = Record();
    Do(std::make_shared<WallTypeChangeJobCommand>(WallOf(room, 5), WallType::Exterior));
    EXPECT_EQ(SoundHome::Faults(), "");
    Undo();
    EXPECT_EQ(Record(), before);
}

TEST_F(WallCommandsTest, ALowWallCanKeepWhatIsLowEnoughForIt) {
    const std::string board = "v -.5 .5 .3\nv .5 .5 .3\nv .5 .5 -.3\nv -.5 .5 -.3\nusemtl board\nf 1 2 3 4\n";
    server.files["low model"] = {board.begin(), board.end()};
    const auto shelf = AddProduct("shelf", {"estanterias de pared"});
    shelf->low.model3D_id = "low model";
    shelf->info.dimensions.height = 500;
    WallEntity& wall = WallOf(room, 4);
    const WallObject3dEntity &high = Hang(shelf, wall, {2, 1.5f, 0.05f}),
                             &low = Hang(shelf, wall, {5, 0.2f, 0.05f});
    Hang(AddProduct("wardrobe", {"cuadros"}), wall, {3.5f, 0, 0.3f});
    const Object3dEntity& vase = Place(AddProduct("vase", {"decoracion"}), {2, 2, 0.3f});
    home.application.Until([&] { return IsShown(high) && IsShown(vase); });
    const std::string before = Record();
    Do(std::make_shared<WallTypeChangeJobCommand>(wall, WallType::Exterior,
                                                  WallTypeChangeJobCommand::WhatHangs::StaysWhereItFits));
    EXPECT_THAT(wall.GetWallAssets().GetAllAttachedWallObjects(), testing::UnorderedElementsAre(&high, &low));
    EXPECT_FLOAT_EQ(high.Pose().Position().y, 0.45f);
    EXPECT_FLOAT_EQ(low.Pose().Position().y, 0.2f);
    EXPECT_FLOAT_EQ(vase.Pose().Position().y, 0.95f);
    EXPECT_EQ(SoundHome::Faults(), "");
    const std::string after = Record();
    Undo();
    EXPECT_EQ(Record(), before);
    Redo();
    EXPECT_EQ(Record(), after);
}

TEST_F(WallCommandsTest, APointedCornerCanBeDividedAgainAndAgain) {
    const Location& pointed = home.Build(
        {{20, 0, 0}, {20, 0, 1.5f}, {19, 0, 1.5f}, {19, 0, 4}, {22, 0, 4}, {22, 0, 1.5f}, {20.24f, 0, 1.5f}});
    for (const size_t corners : {8, 9}) {
        Do(std::make_shared<WallDivideJobCommand>(WallOf(pointed, 0)));
        EXPECT_EQ(CornersOf(pointed).size(), corners);
        EXPECT_EQ(SoundHome::Faults(), "");
    }
}

// Only where both rooms have a wall can it be hidden: their corners divide each other's walls.
TEST_F(WallCommandsTest, AShownWallIsHiddenAgainAsFarAsItWas) {
    Location& offset = home.Rectangle(-4, 3, 4, 6);
    const auto hidden = [&] {
        std::vector<std::pair<float, float>> parts;
        for (const WallEntity& wall : Home::Scene().GetWalls()) {
            if (wall.GetWallVisibility().GetIsHideWall())
                parts.emplace_back(wall.m_startVertex->GetPosition().z, wall.m_endVertex->GetPosition().z);
        }
        return parts;
    };
    using testing::UnorderedElementsAre;
    WallEntity& shared = WallOf(room, 1);
    Do(std::make_shared<WallHideJobCommand>(shared));
    EXPECT_THAT(hidden(), UnorderedElementsAre(std::pair(3, 6), std::pair(6, 3)));
    Do(std::make_shared<ShowHideWallJobCommand>(shared));
    EXPECT_THAT(hidden(), testing::IsEmpty());
    Undo();
    EXPECT_THAT(hidden(), UnorderedElementsAre(std::pair(3, 6), std::pair(6, 3)));
    EXPECT_EQ(CornersOf(offset).size(), 5u);
}

TEST_F(WallCommandsTest, WhatHangsOnAHiddenWallGoesAndComesWithIt) {
    WallEntity& shared = WallOf(room, 3);
    Hang(AddProduct("picture between", {"cuadros"}), shared, {7.95f, 1.5f, 2});
    const auto hanging = shared.GetWallAssets().GetAllAttachedWallObjects();
    ASSERT_EQ(hanging.size(), 3u) << "with the doors of both rooms";
    const auto countShown = [&] {
        return std::count_if(hanging.begin(), hanging.end(), [](const auto& one) { return one->IsActive(); });
    };
    Do(std::make_shared<WallHideJobCommand>(WallOf(neighbour, 0)));
    EXPECT_EQ(countShown(), 0);
    Do(std::make_shared<ShowHideWallJobCommand>(shared));
    EXPECT_EQ(countShown(), 3);
    EXPECT_EQ(shared.GetWallAssets().GetOpenings().size(), 2u);
    Undo();
    EXPECT_EQ(countShown(), 0);
}

TEST_F(WallCommandsTest, WhatStoodOnAHiddenWallsShelfStandsThereAgainUnlessItWasMoved) {
    MakeScenery();  // with the ground
    WallEntity& shared = WallOf(room, 3);
    Hang(AddProduct("shelf", {"estanterias de pared"}), shared, {7.75f, 0.5f, 2.5f});
    const auto put = [&](float z) {
        Object3dEntity& object = Place(AddProduct("vase", {"decoracion"}), {7.75f, 2.5f, z});
        home.application.Until([&] { return IsShown(object); });
        return &object;
    };
    const std::vector<Object3dEntity*> vases{put(2.3f), put(2.7f)};
    const auto heights = [&] {
        std::vector<float> list;
        for (const auto* one : vases) list.push_back(engine::Round(one->Pose().Position().y * 100) / 100);
        return list;
    };
    using testing::ElementsAre;
    Do(std::make_shared<WallHideJobCommand>(shared));
    EXPECT_THAT(heights(), ElementsAre(0, 0));
    const ObjectPose pose = ObjectPose::Of(*vases[1]), aside{{5, 0, 2}, pose.rotation};
    Do(std::make_shared<Object3dTransformationJobCommand>(*vases[1], pose, aside));
    Do(std::make_shared<ShowHideWallJobCommand>(shared));
    EXPECT_THAT(heights(), ElementsAre(2.5f, 0));
    Undo();
    EXPECT_THAT(heights(), ElementsAre(0, 0));
    Undo();
    Do(std::make_shared<ShowHideWallJobCommand>(shared));
    EXPECT_THAT(heights(), ElementsAre(2.5f, 2.5f));
}

TEST_F(WallCommandsTest, ALampWhoseModelArrivesAfterAnEditStaysBelowTheCeilingWhenThatIsUndone) {
    const auto product = AddProduct("lamp", {"techo"});
    product->low.model3D_id = "slow model";
    server.files["slow model"] = model;
    server.held.insert("slow model");
    const Object3dEntity& lamp = Place(product, {3, 3.1f, 3});
    Do(std::make_shared<WallDivideJobCommand>(WallOf(room, 1)));
    server.Release("slow model");
    home.application.Until([&] { return IsShown(lamp); });
    const float height = lamp.Pose().Position().y;
    EXPECT_FLOAT_EQ(height, 3.1f - 2);
    Undo();
    EXPECT_FLOAT_EQ(lamp.Pose().Position().y, height);
    Redo();
    EXPECT_FLOAT_EQ(lamp.Pose().Position().y, height);
}

TEST_F(WallCommandsTest, AWallGetsItsOwnHeightBack) {
    WallEntity& wall = WallOf(room, 0);
    wall.height = 2.5f;
    Do(std::make_shared<WallTypeChangeJobCommand>(wall, WallType::Exterior));
    EXPECT_FLOAT_EQ(wall.height, 1);
    Undo();
    EXPECT_FLOAT_EQ(wall.height, 2.5f);
}

}  // namespace
}  // namespace app::test
