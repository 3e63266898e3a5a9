/*
 * Builds whole rooms from lists of corners in an application without a screen and checks what
 * follows from them: outline, area, floor and ceiling meshes, nesting, and the way into a record
 * and back. Tests that build rooms start with a Home, since rooms are built through the managers
 * that it sets up. Floors are checked by the surface of their mesh or by a ray cast down on them,
 * so a hole shows by what is left around it. Corners given at height 0 or 5 end up at 0.215.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/commands/walls/vertex_removal_action.h"
#include "app/home/joining/wall_map.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/rooms/location_state.h"
#include "app/home/rooms/room_holes_builder.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/reflection_probe.h"
#include "engine/physics/physics.h"

namespace app::test {
namespace {

using engine::Mesh;
using engine::Vector3;

// Refers to the mesh that the renderer holds, not to a copy, so the room must outlive the use of
// it.
const Mesh& FloorMesh(const Location& room) {
    return *room.GetFloor().Get<engine::MeshRenderer>()->GetMesh();
}

// The ray starts 1 m up and is 5 m long. The mask lets it meet nothing but floors, so walls and
// ceilings don't get in the way, and an empty name means that there is no floor.
std::string FloorBelow(float x, float z) {
    const auto hit =
        engine::Physics::Raycast({{x, 1, z}, Vector3::Down()}, 5, engine::Layers::Mask({"Floor"}));
    return hit ? hit->object->Get<FloorEntity>()->GetLocationBehaviour()->Name() : "";
}

TEST(Room, StandsWithWallsFloorAndCeiling) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    const ILocationBehaviour& behaviour = *room.GetLocationBehaviour();
    EXPECT_EQ(behaviour.Name(), "Room_0");
    EXPECT_EQ(home.Scene().GetWallsCount(), 4);
    EXPECT_EQ(behaviour.GetVerticesPositionInSequence(),
              (std::vector<Vector3>{{0, 0.215f, 0}, {0, 0.215f, 3}, {4, 0.215f, 3}, {4, 0.215f, 0}}));
    // The walls are 10 cm thick with their middle on the outline, so the outer face of the left
    // wall is at x = -0.05, between these two points.
    EXPECT_TRUE(behaviour.CheckPositionInOutsideRoomBounds({-0.04f, 0, 1}));
    EXPECT_FALSE(behaviour.CheckPositionInOutsideRoomBounds({-0.06f, 0, 1}));

    // The area ends at the inner faces, 5 cm inside the corners: 3.9 * 2.9 = 11.31. The floor
    // below reaches the middle of the walls instead: 4 * 3 = 12.
    EXPECT_FLOAT_EQ(room.Area, 11.31f);
    EXPECT_EQ(room.m_RoomArea->Text(), "11,3 m²");
    EXPECT_FLOAT_EQ(SurfaceOf(FloorMesh(room)), 12);
    EXPECT_EQ(FloorBelow(1, 1), "Room_0");
    EXPECT_EQ(room.GetLocationType(), LocationType::Interior);
    EXPECT_TRUE(room.GetCeiling()->GetVisibilityStatus());

    const auto& probe = room.m_ReflectionProbe;
    EXPECT_EQ(probe->pose.Position(), (Vector3{2, 1.25f, 1.5f}));
    EXPECT_EQ(probe->Get<engine::ReflectionProbe>()->Size(), (Vector3{4, 3.2f, 3}));
}

TEST(Room, RoundsItsAreaToTheEvenNeighbour) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    // 0.125 and 0.375 are exact in binary, so these are true ties: 12.5 hundredths go down to 12
    // and 37.5 go up to 38. Rounding halves up would give 0.13 for the first.
    room.SetRoomArea(0.125f);
    EXPECT_FLOAT_EQ(room.Area, 0.12f);
    room.SetRoomArea(0.375f);
    EXPECT_FLOAT_EQ(room.Area, 0.38f);
}

TEST(Room, IsAsLargeWithACornerInTheMiddleOfAWall) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    const float area = room.Area;
    WallEntity& wall = *room.GetLocationGraph().WallList.front();
    // The point lies on the straight left wall, so the outline gains a fifth corner without
    // changing its shape.
    room.GetLocationBehaviour()->AddSuccessiveWallTo(wall, {0, 0, 1});
    room.GetLocationBehaviour()->ReBuild();
    EXPECT_EQ(room.GetLocationBehaviour()->GetVerticesCount(), 5);
    EXPECT_FLOAT_EQ(room.Area, area);
}

TEST(Room, CatchesItsLightWhereItsWallsAreNow) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    for (const auto& corner : room.GetLocationGraph().GetVertexInSequence())
        corner->MoveVertex(corner->GetPosition() + engine::Vector3{10, 0, 0});
    // Moving the corners by 10 m takes the middle of the room from x = 2 to x = 12. The probe is
    // looked at after the rebuild, which has to bring it there.
    room.GetLocationBehaviour()->ReBuild();
    EXPECT_NEAR(room.m_ReflectionProbe->pose.Position().x, 12, 0.01f);
}

TEST(Room, RemembersWhetherItsAreaWasShown) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    // The first ShowRoom leaves the area text on. After HideRoom, the second one makes the room an
    // interior again but leaves the text off.
    room.GetLocationBehaviour()->ShowMeasurements();
    room.ShowRoom();
    EXPECT_TRUE(room.m_RoomArea->IsActive());
    room.HideRoom();
    EXPECT_EQ(room.GetLocationType(), LocationType::Exterior);
    room.ShowRoom();
    EXPECT_FALSE(room.m_RoomArea->IsActive());
    EXPECT_EQ(room.GetLocationType(), LocationType::Interior);
}

TEST(Room, CeilingClosesTheWallsBelowTheirTop) {
    // Two corners are superfluous: (0, 2) lies within the left wall, and (1, 0) within the near
    // wall, where the last corner leads back to the first. Four remain.
    const RoomHolesBuilder::Outline corners = {{0, 0, 0}, {0, 0, 2}, {0, 0, 3},
                                               {4, 0, 3}, {4, 0, 0}, {1, 0, 0}};
    auto interior = engine::Shared<Mesh>::Make(), exterior = engine::Shared<Mesh>::Make(),
         collider = engine::Shared<Mesh>::Make(), rim = engine::Shared<Mesh>::Make();
    RoomHolesBuilder::BuildCeilingWithHoles(corners, 3.2f, 0.1f, {*interior, *exterior, *collider, *rim});
    // Corners within a straight wall are left out, also where the outline closes.
    EXPECT_EQ(interior->Vertices().size(), 4u);
    // The inner surface lies one thickness below the outer one: 3.2 - 0.1 = 3.1.
    EXPECT_FLOAT_EQ(interior->LocalBounds().max.y, 3.1f);
    EXPECT_EQ(interior->Normals()[0], Vector3::Down());
    EXPECT_FLOAT_EQ(exterior->LocalBounds().min.y, 3.2f);
    EXPECT_EQ(collider->Normals()[0], Vector3::Up());
    // The rim runs once around the room: 2 * (4 + 3) m of length times 0.1 m of thickness make
    // 1.4.
    EXPECT_NEAR(SurfaceOf(*rim), 1.4f, 1e-5f);
}

// --- Rooms inside rooms ---

TEST(Room, InsideAnotherCutsItsFloorAndHasNoCeiling) {
    Home home;
    Location& outer = home.Rectangle(0, 0, 8, 6);
    const float area = outer.Area;
    // Each room lies in the one built before it. Only the direct container counts, so the floor of
    // the outermost room gets one hole, that of the middle room.
    Location& inner = home.Rectangle(2, 2, 3, 2);
    Location& innermost = home.Rectangle(3, 2.5f, 1, 1);
    EXPECT_EQ(inner.GetContainer(), &outer);
    EXPECT_EQ(innermost.GetContainer(), &inner);
    EXPECT_TRUE(inner.isNestedLocation);
    EXPECT_FALSE(inner.GetCeiling()->GetVisibilityStatus());
    EXPECT_EQ(inner.GetLocationType(), LocationType::Interior);
    EXPECT_EQ(outer.Area, area);
    // The hole reaches 95 % of the way from the inner corners to the middle of the walls.
    EXPECT_NEAR(SurfaceOf(FloorMesh(outer)), 48 - 2.995f * 1.995f, 1e-3f);
    // At z = 3 the innermost room spans x from 3 to 4. The first point is beside it but still in
    // the middle room, the second is within it.
    EXPECT_EQ(FloorBelow(2.5f, 3), "Room_1");
    EXPECT_EQ(FloorBelow(3.5f, 3), "Room_2");

    // With a hole in the middle gone, the floor is whole again.
    inner.DestroyMe();
    EXPECT_EQ(home.Scene().GetLocationCount(), 1);
    EXPECT_FLOAT_EQ(SurfaceOf(FloorMesh(outer)), 48);
}

TEST(Room, CutsTheFloorAroundItAnewWhereANeighbourBendsItsWall) {
    Home home;
    const Location& outer = home.Rectangle(0, 0, 2, 4);
    // This room has the outline of the first, except that its right wall bends in to x = 1.75 at z
    // = 1.6.
    home.Build({{0, 0, 0}, {0, 0, 4}, {2, 0, 4}, {1.75f, 0, 1.6f}, {2, 0, 0}});
    home.Rectangle(2, 1, 3, 2.7f);  // with a corner 3 cm beside that wall
    // Between (2, 4) and (1.75, 1.6) the wall is at x = 1.969 where z = 3.7, about 3 cm from the
    // corner (2, 3.7) of the last room. The holes are asked for after that room is built, so the
    // floor mesh must agree with the outline as it is then, not as it was first cut.
    const auto holes = outer.GetFloorHoles();
    ASSERT_EQ(holes.size(), 1u);
    EXPECT_NEAR(SurfaceOf(FloorMesh(outer)), 8 - RoomHolesBuilder::CalculateRoomArea(holes[0]), 1e-3f);
}

TEST(Room, ReachingBeyondAFloorIsNotInside) {
    Home home;
    home.Rectangle(0, 0, 8, 6);
    // The room spans x from 6 to 9, while the floor ends at 8.
    EXPECT_EQ(home.Rectangle(6, 2, 3, 2).GetContainer(), nullptr);
    // All corners lie on this floor, whose right wall bends inwards between them.
    home.Build({{20, 0, 0}, {20, 0, 4}, {22, 0, 4}, {21.6f, 0, 2}, {22, 0, 0}});
    // The four corners fit, but the straight right wall at x = 22 runs up to 0.4 m outside the
    // floor, which ends at 21.6 where z = 2. Testing corners alone would take this room for a
    // nested one.
    EXPECT_EQ(home.Rectangle(20, 0, 2, 4).GetContainer(), nullptr);
}

// Walls that are hardly longer than thick meet on the line that both rooms have there.
TEST(Room, IsInsideAnotherWhereBothHaveShortWalls) {
    // Both outlines share the corners (-4.2, 1.8), (-4.1, 1.9) and (-4, 2), which are only 14 cm
    // apart, with walls 10 cm thick.
    Home home;
    const Location& outer = home.Build(
        {{-4.2f, 0, 1.8f}, {-6, 0, 4}, {-6, 0, 6}, {0, 0, 6}, {0, 0, 2}, {-4, 0, 2}, {-4.1f, 0, 1.9f}});
    const Location& inner =
        home.Build({{-4.2f, 0, 1.8f}, {-6, 0, 4}, {-4, 0, 4}, {-4, 0, 2}, {-4.1f, 0, 1.9f}});
    EXPECT_EQ(inner.GetContainer(), &outer);
}

TEST(Room, WithALowWallIsOpen) {
    Home home;
    auto record = LocationDataBuilder::CreateLocationData({{0, 0, 0}, {0, 0, 3}, {4, 0, 3}, {4, 0, 0}});
    // One wall of this type, here the far one, is enough to take the ceiling away and to make the
    // whole room an exterior.
    record->WallData[1]->wallType = WallType::Exterior;
    Location& terrace = LocationDataBuilder::BuildLocation(*record);
    EXPECT_FLOAT_EQ(WallOf(terrace, 1).height, 1);
    EXPECT_FALSE(terrace.GetCeiling()->GetVisibilityStatus());
    EXPECT_EQ(terrace.GetLocationType(), LocationType::Exterior);
    // What stands in the open has the ceiling that its own walls call for.
    EXPECT_TRUE(home.Rectangle(1, 1, 1, 1).GetCeiling()->GetVisibilityStatus());
    // The record must carry the type as well, or the terrace would come back from storage as
    // something else.
    EXPECT_EQ(std::static_pointer_cast<LocationData>(terrace.GetData(false))->LocationType,
              LocationType::Exterior);
}

TEST(Room, LosesAllCornersWithinStraightWallsAtOnce) {
    Home home;
    Location& room = home.Build({{0, 0, 0}, {0, 0, 1}, {0, 0, 2}, {0, 0, 3}, {4, 0, 3}, {4, 0, 0}});
    // A single call has to remove both (0, 1) and (0, 2), although they are neighbours and the
    // walls between them go away meanwhile.
    JoinLocationLinearWalls(*room.GetLocationBehaviour());
    EXPECT_EQ(room.GetLocationGraph().GetVerticesPositionInSequence(),
              (std::vector<Vector3>{{0, 0.215f, 0}, {0, 0.215f, 3}, {4, 0.215f, 3}, {4, 0.215f, 0}}));
}

TEST(Room, IsMeasuredByItsCornersWhereverTheyHaveMoved) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    WallEntity& wall = WallOf(room, 1);
    // The far wall now runs from (0, 5) to (4, 3), so its direction is (4, 0, -2). The normal (2,
    // 0, 4) is at right angles to it: 4 * 2 - 2 * 4 = 0.
    wall.m_startVertex->MoveVertex({0, 0.215f, 5});
    EXPECT_EQ(wall.GetWallNormal(), (Vector3{2, 0, 4}.Normalized()));
    room.ReBuildLocationMesh();
    const float area = room.Area;
    // Compared exactly: recalculating the measurements must not shift the corners that the area is
    // computed from.
    room.GetLocationBehaviour()->RecalculateWallUI();
    room.ReBuildLocationMesh();
    EXPECT_EQ(room.Area, area);
    // Its neighbours find it there, too.
    EXPECT_THAT(WallMap::Instance().Near({0, 0, 5}, {0, 0, 5}, 0.1f), testing::Contains(&wall));
}

TEST(Room, KeepsACornerThatOnlyOneWallIsLeftAt) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 3);
    // With the left wall hidden, its end corner is left with the far wall alone. Removing the
    // corner must then fail and leave the outline as it was.
    LocationState::HideEntityNode(WallOf(room, 0));
    VertexEntity& corner = *WallOf(room, 0).m_endVertex;
    EXPECT_FALSE(room.GetLocationBehaviour()->RemoveVertex(corner)) << "nobody may take the other wall away";
    EXPECT_EQ(room.GetLocationGraph().RoomVertexList.size(), 4u);
}

// --- Records ---

TEST(Room, RecordLeadsFromCornerToCorner) {
    Home home;
    const auto record = LocationDataBuilder::CreateLocationData({{0, 5, 0}, {4, 5, 0}, {4, 5, 3}, {0, 5, 3}});
    std::vector<Vector3> ends;
    // Each wall ends where the next one starts, and the last ends at the first corner, which
    // closes the outline.
    for (const auto& wall : record->WallData) ends.push_back(wall->GetFinalVertex());
    EXPECT_EQ(ends, (std::vector<Vector3>{{4, 0.215f, 0}, {4, 0.215f, 3}, {0, 0.215f, 3}, {0, 0.215f, 0}}));
}

TEST(Room, ClosesItsOutlineWhateverTheRecordSays) {
    Home home;
    auto record = LocationDataBuilder::CreateLocationData({{0, 0, 0}, {0, 0, 3}, {4, 0, 0}});
    // Corners are stored twice, as the end of one wall and the start of the next. The wrong copies
    // here, the start of the second wall and the end of the last, must not shape the room.
    record->WallData[1]->verticesData->initialVertex->position = {9, 9, 9};
    record->WallData[2]->verticesData->finalVertex->position = {9, 9, 9};
    const Location& room = LocationDataBuilder::BuildLocation(*record);
    EXPECT_EQ(room.GetLocationGraph().GetVerticesPositionInSequence(),
              (std::vector<Vector3>{{0, 0.215f, 0}, {0, 0.215f, 3}, {4, 0.215f, 0}}));
}

TEST(Room, OfADamagedRecordLeavesNothingBehind) {
    Home home;
    const auto makeRecord = [] {
        return LocationDataBuilder::CreateLocationData({{0, 0, 0}, {0, 0, 3}, {4, 0, 3}, {4, 0, 0}});
    };
    // No walls, too few walls, a missing wall, missing corners, a coordinate that is no number,
    // and a type outside the enum. The fifth is the end of the last wall, which must be a number
    // even though it doesn't shape the outline.
    const std::vector<std::function<void(LocationData&)>> damages = {
        [](LocationData& room) { room.WallData.clear(); },
        [](LocationData& room) { room.WallData.resize(2); },
        [](LocationData& room) { room.WallData[2] = nullptr; },
        [](LocationData& room) { room.WallData[1]->verticesData = nullptr; },
        [](LocationData& room) { room.WallData[3]->verticesData->finalVertex->position.x = NAN; },
        [](LocationData& room) { room.LocationType = static_cast<LocationType>(7); },
    };
    // Inactive entities count too, so a half-built room that was merely hidden would be noticed.
    const size_t objects = engine::Scene::FindAll<Entity>(engine::Inactive::Include).size();
    for (const auto& damage : damages) {
        // A fresh record each time, so that the damages don't add up and each has to be detected
        // by itself.
        const auto record = makeRecord();
        damage(*record);
        EXPECT_THROW(LocationDataBuilder::BuildLocation(*record), std::logic_error);
    }
    EXPECT_EQ(engine::Scene::FindAll<Entity>(engine::Inactive::Include).size(), objects);
}

TEST(Room, IsTheSameAfterItsRecordWasStored) {
    Home home;
    Location& room = home.Build({{0, 0, 0}, {0, 0, 3}, {2, 0, 3}, {2, 0, 5}, {4, 0, 5}, {4, 0, 0}});
    // Puts a corner in the middle of the straight wall from (0, 3) to (2, 3). It must survive
    // storing, so nothing may tidy it away while the room is built again.
    room.GetLocationBehaviour()->AddSuccessiveWallTo(WallOf(room, 1), {1, 0.215f, 3});
    const auto record = std::static_pointer_cast<LocationData>(room.GetData(false));
    const auto corners = room.GetLocationGraph().GetVerticesPositionInSequence();
    const float area = room.Area;
    // The record, corners and area are taken before this, since the room is gone afterwards.
    room.DestroyMe();
    const Location& again = LocationDataBuilder::BuildLocation(*record);
    EXPECT_EQ(again.GetLocationGraph().GetVerticesPositionInSequence(), corners);
    EXPECT_EQ(again.Area, area);
}

}  // namespace
}  // namespace app::test
