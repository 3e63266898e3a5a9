/*
 * Builds rooms and single walls in a test home, changes them and checks what follows: lengths on
 * the plan, the room a face looks at, stored records, the walls counted at a corner and the nodes
 * for rendering. Walls and corners are mostly taken from a room's groups by index, so the tests
 * depend on the order in which a rectangle's parts are added. Several tests check a result, change
 * one thing and check again, so their steps can't be reordered.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/home/moldings/wall_moldings.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/render_nodes/render_node.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_entity_builder.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/io/object_graph.h"

namespace app {
namespace {

using engine::Vector3;
using test::Entities;

class WallsTest : public testing::Test {
protected:
    static std::string Length(const WallEntity& wall) { return wall.m_wallLenght->Text(); }

    // The test framework makes a new fixture for each test, so each starts with a home of its own.
    test::Home home;
};

TEST_F(WallsTest, ThePlanShowsTheLengthBetweenNeighbours) {
    VertexEntity& start = VertexEntityBuilder().InstantiateVertexEntity({0, 0, 0});
    WallEntity& wall = WallEntityBuilder().InstantiateWallEntity(start);
    EXPECT_EQ(Length(wall), "0,00 m") << "there is no end yet";
    EXPECT_EQ(wall.GetOppositeVertex(start), nullptr);

    VertexEntity& end = VertexEntityBuilder().InstantiateVertexEntity({4, 0, 0});
    wall.SetEndVertex(end);
    // The corners are 4 m apart, but the line stops 0.05 m short of each: from 0.05 to 3.95 leaves
    // 3.90 m.
    EXPECT_EQ(Length(wall), "3,90 m");
    EXPECT_EQ(wall.m_lineRenderer->Points()[0].x, 0.05f);
    EXPECT_EQ(wall.m_lineRenderer->Points()[1].x, 3.95f);
    EXPECT_EQ(wall.GetWallNormal(true), Vector3::Back()) << "the front looks to the right";
    EXPECT_EQ(wall.GetWallRotation() * Vector3::Forward(), Vector3::Right());
    // With one wall at the corner, the inside point lies 0.05 m away along the front normal, which
    // is -z here.
    EXPECT_EQ(start.GetRoomInsideVertexPosition(), (Vector3{0, 0, -0.05f}));
}

TEST_F(WallsTest, AFaceKnowsTheRoomItLooksAt) {
    Location& left = home.Rectangle(0, 0, 4, 3);
    // Wall 2 is the side at x = 4, where the second rectangle will begin; wall 0 keeps a room on
    // one side only.
    WallEntity& shared = *Entities(left._sceneLocationNode->Walls())[2];
    WallEntity& outer = *Entities(left._sceneLocationNode->Walls())[0];
    EXPECT_TRUE(shared.GetWallFaces().SetActiveFaceByRoom());
    EXPECT_EQ(shared.GetWallFaces().activeFace, 0);
    EXPECT_FALSE(shared.GetWallFaces().GetBackFaceRoom());

    const Location& right = home.Rectangle(4, 0, 3, 3);
    EXPECT_EQ(shared.GetWallFaces().GetFrontFaceRoom(), left.GetLocationBehaviour());
    EXPECT_EQ(shared.GetWallFaces().GetBackFaceRoom(), right.GetLocationBehaviour());
    // False has two meanings: with rooms on both sides the active face still becomes 1, with no
    // room it keeps its value.
    EXPECT_FALSE(shared.GetWallFaces().SetActiveFaceByRoom());
    EXPECT_EQ(shared.GetWallFaces().activeFace, 1) << "rooms on both sides";

    left.GetFloor().HideMe();
    EXPECT_TRUE(outer.GetWallFaces().GetFrontFaceRoom()) << "a hidden floor is still there";
    // The room is lost to the wall only after this call, so finding it depends on the floor's
    // collider, not on the floor being shown.
    left.GetFloor().HideFloorCollider(false);
    // Neither face has this number, so the last check can tell an untouched field from one set to
    // 0 or 1.
    outer.GetWallFaces().activeFace = -1;
    EXPECT_FALSE(outer.GetWallFaces().SetActiveFaceByRoom());
    EXPECT_EQ(outer.GetWallFaces().activeFace, -1) << "no room, no change";
}

TEST_F(WallsTest, FacesOfWallsInOneLineAreNeverInOnePlane) {
    Location& room = home.Rectangle(0, 0, 4, 3);
    WallEntity& first = test::WallOf(room, 1);
    // The point is halfway along the 4 m side at z = 3, so both walls lie in one line.
    WallEntity& second = *first.SetSuccesiveWall(first, {2, 0.215f, 3}).second;
    // Measured after every call: the gap must neither vanish, which would make the faces flicker,
    // nor add up over repeated calls to 0.1 mm or more.
    for (int i = 0; i < 200; ++i) {
        second.GetWallFaces().SeparateFaces();
        const Vector3 gap =
            first.m_frontFace->pose.LocalPosition() - second.m_frontFace->pose.LocalPosition();
        ASSERT_GT(gap.Length(), 1e-6f);
        ASSERT_LT(gap.Length(), 1e-4f);
    }
}

TEST_F(WallsTest, AHomeIsOpenedAsItWasSaved) {
    Location& room = home.Rectangle(0, 0, 4, 3);
    // Each wall stands for one case: 0 is left as built, 1 is exterior, 2 is hidden and 3 has a
    // height that no type gives.
    const auto walls = Entities(room._sceneLocationNode->Walls());
    walls[1]->RebuildWallHeight(BuildMeasures::buildExteriorHeight, WallType::Exterior);
    walls[2]->GetWallVisibility().SetHideWall();
    walls[3]->height = 2.5f;  // as some older projects have it
    const auto floor = std::static_pointer_cast<FloorData>(room.GetFloor().GetData(false));
    floor->SetNewMaterialId("oak");

    const auto saved = std::static_pointer_cast<LocationData>(room.GetData(false));
    EXPECT_EQ(saved->WallData.at(1)->wallType, WallType::Exterior);
    EXPECT_EQ(saved->WallData.at(1)->height, 0) << "the type stands for the height";
    // From here on only the saved record is used; the references to the first room and its walls
    // must not be touched again.
    WorldManager::Instance()->CleanInventory();

    const auto opened = engine::ReadGraph<LocationData>(engine::WriteGraph(saved));
    // Stops the test here on failure, because the value is dereferenced next.
    ASSERT_TRUE(opened) << opened.error;
    Location& again = LocationDataBuilder::BuildLocation(*opened.value);
    const auto rebuilt = Entities(again._sceneLocationNode->Walls());
    ASSERT_EQ(rebuilt.size(), 4u);
    EXPECT_EQ(rebuilt[0]->height, BuildMeasures::buildHeight);
    EXPECT_EQ(rebuilt[1]->height, BuildMeasures::buildExteriorHeight);
    EXPECT_TRUE(rebuilt[2]->GetWallVisibility().GetIsHideWall());
    EXPECT_FALSE(rebuilt[2]->m_frontRenderer->IsEnabled());
    EXPECT_EQ(rebuilt[3]->height, 2.5f);
    // The ring is closed by one corner object, not by two at the same place, so shared references
    // survive writing and reading.
    EXPECT_EQ(rebuilt[3]->m_endVertex, rebuilt[0]->m_startVertex);
    // The floor's material has not arrived, and may never do: saving now must not lose it.
    EXPECT_EQ(std::static_pointer_cast<FloorData>(again.GetFloor().GetData(false))->GetMaterialId(), "oak");
}

TEST_F(WallsTest, ACopiedWallsRecordIsItsOwn) {
    WallEntity& wall = *Entities(home.Rectangle(0, 0, 4, 3)._sceneLocationNode->Walls())[0];
    const auto copy = wall.GetDataButNowChangeDataInWall(true);
    EXPECT_EQ(copy->verticesData->initialVertex, nullptr) << "whoever makes the copy says where it stands";
    auto red = engine::Shared<engine::Material>::Make();
    red->name = "red";
    // Changed after the copy was made: if both records shared one material record, the copy would
    // read "red" too.
    wall.SetNewFrontMaterial(red);
    EXPECT_EQ(wall.GetWallData()->frontMaterial->materialId, "red");
    EXPECT_EQ(copy->frontMaterial->materialId, "");
}

TEST_F(WallsTest, CornersCountOnlyWallsThatAreThere) {
    Location& room = home.Rectangle(0, 0, 4, 3);
    WallEntity& wall = *Entities(room._sceneLocationNode->Walls())[0];
    VertexEntity& corner = *wall.m_startVertex;
    ASSERT_EQ(corner.GetAttachedWalls().size(), 2u);
    // The wall is hidden in two ways, so that ShowNoMerge() has to undo both.
    wall.GetWallVisibility().SetHideWall();
    wall.HideMe();
    EXPECT_EQ(corner.GetAttachedWalls().size(), 1u);
    wall.ShowNoMerge();
    EXPECT_FALSE(wall.GetWallVisibility().GetIsHideWall()) << "what comes back can be seen";
    EXPECT_EQ(corner.GetAttachedWalls().size(), 2u);
}

TEST_F(WallsTest, CornersAreNamedAfterTheirRoom) {
    home.Rectangle(20, 0, 2, 2);
    Location& room = home.Rectangle(0, 0, 4, 3);
    home.application.Frames(1);
    VertexEntity& corner = *Entities(room._sceneLocationNode->Vertices())[2];
    EXPECT_EQ(corner.Owner().name, "Vertex_R1__2");
    // Each call makes a record with a new id, so an id can't be used to recognise the corner.
    EXPECT_NE(corner.GetData(false)->id, corner.GetData(false)->id);
}

TEST_F(WallsTest, MovedWallsFindTheRoomsTheyRunInto) {
    Location& left = home.Rectangle(0, 0, 4, 3);
    Location& right = home.Rectangle(5, 0, 4, 3);
    WallEntity& far = *Entities(left._sceneLocationNode->Walls())[1];
    std::vector<engine::Ref<Location>> rooms;
    far.SetLocationCollisions(rooms);
    EXPECT_TRUE(rooms.empty());
    // The rooms were 1 m apart. The moved end at x = 7, z = 2 is inside the right one, which spans
    // x from 5 to 9 and z from 0 to 3. The wall's own room is not reported.
    far.m_endVertex->MoveVertex({7, BuildMeasures::GetVertexHeight(), 2});
    far.SetLocationCollisions(rooms);
    EXPECT_THAT(rooms, testing::ElementsAre(engine::Ref(right)));
}

TEST_F(WallsTest, ARendersCeilingLightsItsRoom) {
    const Location& room = home.Rectangle(0, 0, 4, 3);
    home.application.Frames(1);
    const CeilingEntity& ceiling = *room.GetCeiling();
    const auto floor = room.GetFloor().GetRenderData();
    RenderGroupNode group(room.Owner());
    ceiling.CreateInteriorCeilingRenderNode(group);
    ceiling.CreateExteriorCeilingRenderNode(group, *floor, 0.05f);
    ceiling.CreateFrameCeilingRenderNode(group);
    // The interior call adds two nodes, the ceiling and its emitter; the other two add one each.
    // The casts and indices below rely on this order.
    ASSERT_EQ(group.children.size(), 4u);

    const auto& interior = static_cast<const RenderGeometryNode&>(*group.children[0]);
    const auto& emitter = static_cast<const RenderGeometryNode&>(*group.children[1]);
    EXPECT_EQ(emitter.name, "EmitterCeilingPLane");
    // The emitter hangs 1 mm below the ceiling, so the two surfaces don't coincide.
    EXPECT_FLOAT_EQ(emitter.transform.position.y, interior.transform.position.y - 0.001f);
    EXPECT_FALSE(emitter.rayVisibilityCamera);
    EXPECT_EQ(emitter.geometry.positions, interior.geometry.positions) << "shared";
    // Positions can be shared, but normals can't: the emitter faces the opposite way.
    EXPECT_EQ(emitter.geometry.normals->valuesArray.at(1), -interior.geometry.normals->valuesArray.at(1));
    const auto* shining = dynamic_cast<const RenderEmissiveMaterial*>(emitter.material.get());
    ASSERT_NE(shining, nullptr);
    const auto& light = dynamic_cast<const RenderMaterialLuminanceSettings&>(*shining->lightSettings);
    EXPECT_EQ(light.emitterValues.value, 4500);
    EXPECT_FLOAT_EQ(group.children[2]->transform.position.y, floor->transform.position.y + 0.05f);

    room.GetCeiling()->HideMe();
    // A new group, because the first one still holds its four nodes.
    RenderGroupNode hidden(room.Owner());
    ceiling.CreateFrameCeilingRenderNode(hidden);
    EXPECT_TRUE(hidden.children.empty());
}

}  // namespace
}  // namespace app
