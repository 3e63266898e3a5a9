// Rooms next to one another, inside and across one another: how their walls, corners and floors get along.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "app/commands/location_removal_job_command.h"
#include "app/commands/walls/wall_type_change_job_command.h"
#include "app/core/utils.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/rooms/location_state.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/physics.h"

namespace app::test {
namespace {

using engine::Mesh;
using engine::Ref;
using engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAreArray;

constexpr float CORNER = 0.05f;  // corners this near to one another are one

WallMergedEntityComponent::Walls PeersOf(const WallEntity& wall) {
    return WallMergedEntityComponent::GetMergedWalls(wall);
}

std::string ShownFaces(const WallEntity& wall) {
    std::string shown;
    if (wall.m_frontFace->IsActive()) shown += "front ";
    if (wall.m_frameFaces->IsActive()) shown += "frame ";
    if (wall.m_backFace->IsActive()) shown += "back ";
    return shown;
}

// --- What two rooms make of a wall between them ---

TEST(AdjacentRooms, ShareTheWallBetweenThem) {
    Home home;
    WallEntity& left = WallOf(home.Rectangle(0, 0, 4, 3), 2);
    Location& neighbour = home.Rectangle(4, 0, 3, 3);
    WallEntity& right = WallOf(neighbour, 0);
    EXPECT_THAT(PeersOf(left), ElementsAre(Ref(right)));
    EXPECT_THAT(PeersOf(right), ElementsAre(Ref(left)));
    for (const WallEntity* wall : {&left, &right}) EXPECT_EQ(ShownFaces(*wall), "front frame ");

    LocationRemovalJobCommand::Park(neighbour);
    EXPECT_THAT(PeersOf(left), IsEmpty());
    EXPECT_EQ(ShownFaces(left), "front frame back ");
}

TEST(AdjacentRooms, DivideALongerWallAtTheirCorners) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 6);
    WallEntity& inner = WallOf(home.Rectangle(4, 2, 3, 3), 0);
    const auto walls = room.GetLocationGraph().GetWallsInSequence();
    ASSERT_EQ(walls.size(), 6u);
    EXPECT_THAT(PeersOf(inner), ElementsAre(walls[3]));
    EXPECT_EQ(walls[3]->m_endVertex->GetPosition(), (Vector3{4, 0.215f, 2}));
}

TEST(AdjacentRooms, ARoomInACornerHidesTheWallsBehindIt) {
    Home home;
    Location& outer = home.Rectangle(0, 0, 8, 6);
    WallEntity& inner = WallOf(home.Rectangle(0, 0, 3, 2), 0);
    WallEntity& behind = WallOf(outer, 0);
    ASSERT_THAT(PeersOf(inner), ElementsAre(Ref(behind)));
    EXPECT_EQ(ShownFaces(inner), "front frame ");
    EXPECT_EQ(ShownFaces(behind), "back ");
}

TEST(AdjacentRooms, OneInsideAnotherInsideAThirdShareAWall) {
    // However they come together: each order has another wall look for the rest.
    std::vector<int> order{0, 1, 2};
    do {
        Home home;
        std::vector<Location*> rooms{&home.Rectangle(0, 0, 9, 6), &home.Rectangle(0, 0, 6, 4),
                                     &home.Rectangle(0, 0, 3, 2)};
        std::vector<WallEntity*> walls;
        for (const Location* room : rooms) walls.push_back(&WallOf(*room, 0));
        for (const int one : order) walls[one]->GetEntityComponent<MergedEntityComponent>()->Merge();
        EXPECT_EQ(ShownFaces(*walls[0]), "back ");
        EXPECT_EQ(ShownFaces(*walls[1]), "");
        EXPECT_EQ(ShownFaces(*walls[2]), "front frame ");
    } while (std::next_permutation(order.begin(), order.end()));
}

TEST(AdjacentRooms, AWallHasAnOuterFaceAgainWhenTheRoomsBehindItHaveGone) {
    Home home;
    WallEntity& wall = WallOf(home.Rectangle(0, 0, 4, 3), 2);
    Location& behind = home.Build({{4, 0, 0}, {4, 0, 6}, {7, 0, 6}, {7, 0, 3}, {9, 0, 3}, {9, 0, 0}});
    home.Rectangle(4, 0, 2, 3);  // in its corner
    EXPECT_EQ(ShownFaces(wall), "front frame ");
    LocationRemovalJobCommand::Park(behind);
    EXPECT_EQ(ShownFaces(wall), "front frame back ");
}

TEST(AdjacentRooms, OneHighWallMakesBothHigh) {
    Home home;
    auto terrace = LocationDataBuilder::CreateLocationData({{4, 0, 0}, {4, 0, 3}, {7, 0, 3}, {7, 0, 0}});
    for (const auto& wall : terrace->WallData) wall->wallType = WallType::Exterior;
    home.Rectangle(0, 0, 4, 3);
    const Location& outside = LocationDataBuilder::BuildLocation(*terrace);
    EXPECT_FLOAT_EQ(WallOf(outside, 0).height, 3.2f);
    EXPECT_FLOAT_EQ(WallOf(outside, 1).height, 1);
    EXPECT_FALSE(outside.GetCeiling()->GetVisibilityStatus());
}

TEST(AdjacentRooms, LowWallsBetweenThemOpenNeitherRoom) {
    Home home;
    Location &room = home.Rectangle(0, 0, 4, 3), &neighbour = home.Rectangle(4, 0, 3, 3);
    WallTypeChangeJobCommand(WallOf(room, 2), WallType::Exterior).Execute();
    EXPECT_FLOAT_EQ(WallOf(neighbour, 0).height, 1);
    for (const Location* one : {&room, &neighbour}) EXPECT_TRUE(one->GetCeiling()->GetVisibilityStatus());
}

TEST(AdjacentRooms, ADoorOpensBothOfTheirWalls) {
    Home home;
    WallEntity& left = WallOf(home.Rectangle(0, 0, 4, 3), 2);
    const auto triangles = [](const WallEntity& wall) {
        return wall.m_frontRenderer->GetMesh()->Triangles().size();
    };
    auto& door = Hang(Product("puerta", 800, 2000, 100), left, {4, 0, 1.5f});
    Location& neighbour = home.Rectangle(4, 0, 3, 3);
    WallEntity& right = WallOf(neighbour, 0);
    EXPECT_GT(triangles(right), 6u);
    door.DestroyMe();
    for (const WallEntity* wall : {&left, &right}) EXPECT_EQ(triangles(*wall), 6u);
}

// --- Going back ---

TEST(AdjacentRooms, ADoorAboveItsLowWallStandsInTheRightPartOfItWhenThatIsDivided) {
    Home home;
    WallEntity& wall = WallOf(home.Rectangle(0, 0, 4, 5), 0);
    WallTypeController::SetWallType(WallType::Exterior, wall);
    const auto& door = Hang(Product("puerta", 900, 1100, 100), wall, {0, 0, 3});
    home.Rectangle(-3, 1, 3, 4);
    EXPECT_NEAR(door.m_attachedWall->m_startVertex->GetPosition().z, 1, 1e-4f);
}

TEST(AdjacentRooms, ADividedWallIsWholeAgainInAnEarlierState) {
    Home home;
    Location& room = home.Rectangle(0, 0, 4, 6);
    ILocationBehaviour& behaviour = *room.GetLocationBehaviour();
    WallEntity& wall = WallOf(room, 2);
    auto& near = Hang(Product("puerta", 800, 2000, 100), wall, {4, 0, 5});
    auto& far = Hang(Product("ventana", 800, 1000, 100), wall, {4, 0.9f, 1});
    const LocationState before(room);
    const auto corners = behaviour.GetVerticesPositionInSequence();

    const auto [corner, newWall] = behaviour.AddSuccessiveWallTo(wall, {4, 0.215f, 3});
    EXPECT_EQ(room.GetLocationGraph().WallList.back(), newWall);
    EXPECT_EQ(near.m_attachedWall, &wall);
    EXPECT_EQ(far.m_attachedWall, newWall);
    const LocationState after(room);
    const auto dividedCorners = behaviour.GetVerticesPositionInSequence();

    const LeftEntities left = behaviour.RollbackLocationState(before, true);
    EXPECT_THAT(left.first, ElementsAre(newWall));
    EXPECT_EQ(left.second.size(), 1u);
    EXPECT_FALSE(newWall->Owner().IsActive());
    EXPECT_EQ(far.m_attachedWall, &wall);
    EXPECT_EQ(behaviour.GetVerticesPositionInSequence(), corners);

    EXPECT_THAT(behaviour.RollbackLocationState(after, true).first, IsEmpty());
    EXPECT_TRUE(newWall->Owner().IsActive());
    EXPECT_EQ(far.m_attachedWall, newWall);
    EXPECT_EQ(behaviour.GetVerticesPositionInSequence(), dividedCorners);
}

// --- Whatever a home looks like ---

class RandomHome : public testing::TestWithParam<unsigned> {
protected:
    // On a grid, so that corners, walls and whole rooms often meet. Every third one has a corner cut out.
    void BuildRoom() {
        const auto metres = [&](int from, int to) {
            return static_cast<float>(std::uniform_int_distribution(from, to)(random)) / 2;
        };
        const float x = metres(0, 14), z = metres(0, 14), width = metres(3, 10), depth = metres(3, 10);
        if (random() % 3 > 0) {
            home.Rectangle(x, z, width, depth);
            return;
        }
        const float cutX = x + width / 2, cutZ = z + depth / 2;
        home.Build({{x, 0, z},
                    {x, 0, z + depth},
                    {cutX, 0, z + depth},
                    {cutX, 0, cutZ},
                    {x + width, 0, cutZ},
                    {x + width, 0, z}});
    }

    static std::vector<Ref<Location>> Rooms() { return Home::Scene().GetLocations().ToList(); }

    std::mt19937 random{GetParam()};
    Home home;
};

void ExpectClosedOutline(const Location& room) {
    const LocationGraph& graph = room.GetLocationGraph();
    const auto walls = graph.GetWallsInSequence();
    EXPECT_THAT(walls, UnorderedElementsAreArray(graph.WallList));
    EXPECT_THAT(graph.GetVertexInSequence(), UnorderedElementsAreArray(graph.RoomVertexList));
    for (size_t i = 0; i < walls.size(); ++i) {
        EXPECT_EQ(walls[i]->m_endVertex, walls[(i + 1) % walls.size()]->m_startVertex);
        EXPECT_GT(
            Vector3::Distance(walls[i]->m_startVertex->GetPosition(), walls[i]->m_endVertex->GetPosition()),
            CORNER);
    }
    EXPECT_GT(Utils::GetPolygonArea(graph.GetVerticesPositionInSequence()), 0) << "clockwise";
    EXPECT_GT(room.Area, 0);
}

void ExpectNumbers(const Mesh& mesh) {
    for (const auto* vectors : {&mesh.Vertices(), &mesh.Normals()}) {
        for (const Vector3 vector : *vectors) ASSERT_TRUE(std::isfinite(vector.x + vector.y + vector.z));
    }
}

bool Coincide(const WallEntity& one, const WallEntity& other) {
    const auto isEnd = [&](const VertexEntity& corner) {
        return Utils::IsSameVertexPosition(corner, *other.m_startVertex) ||
               Utils::IsSameVertexPosition(corner, *other.m_endVertex);
    };
    return isEnd(*one.m_startVertex) && isEnd(*one.m_endVertex);
}

void ExpectPeers(const std::vector<WallEntity*>& walls) {
    for (const WallEntity* wall : walls) {
        std::vector<Ref<WallEntity>> coincident;
        for (WallEntity* other : walls) {
            if (other != wall && Coincide(*wall, *other)) coincident.push_back(*other);
        }
        EXPECT_THAT(PeersOf(*wall), UnorderedElementsAreArray(coincident)) << wall->Owner().name;
        // Someone who stands there sees exactly one face on either side.
        int fronts = wall->m_frontFace->IsActive();
        for (const auto& peer : coincident) fronts += peer->m_frontFace->IsActive();
        EXPECT_GE(fronts, 1) << wall->Owner().name;
    }
}

void ExpectPeers(const std::vector<VertexEntity*>& corners) {
    for (const VertexEntity* corner : corners) {
        std::vector<const Entity*> coincident, peers;
        for (const VertexEntity* other : corners) {
            if (other != corner && Utils::IsSameVertexPosition(*corner, *other)) coincident.push_back(other);
        }
        for (const auto& peer : corner->GetEntityComponent<MergedEntityComponent>()->GetEntities()) {
            if (peer) peers.push_back(peer->GetEntityAttached().Get());
        }
        EXPECT_THAT(peers, UnorderedElementsAreArray(coincident)) << corner->Owner().name;
    }
}

// Each side of a triangle belongs to another one, too, unless it lies on the border of floor or hole.
void ExpectNoCracks(const Location& room) {
    const Mesh& floor = *room.GetFloor().Get<engine::MeshRenderer>()->GetMesh();
    ExpectNumbers(floor);
    auto borders = room.GetFloorHoles();
    borders.push_back(room.GetLocationGraph().GetVerticesPositionInSequence());
    const auto isOnBorder = [&](Vector3 point) {
        for (const auto& border : borders) {
            for (size_t i = 0; i < border.size(); ++i) {
                Vector3 a = border[i], b = border[(i + 1) % border.size()];
                a.y = b.y = 0;
                if (Vector3::Distance(a, point) + Vector3::Distance(point, b) <
                    Vector3::Distance(a, b) + 1e-3f)
                    return true;
            }
        }
        return false;
    };
    std::map<std::pair<uint32_t, uint32_t>, int> sides;
    const auto& triangles = floor.Triangles();
    for (size_t i = 0; i < triangles.size(); ++i) {
        const uint32_t from = triangles[i], to = triangles[i % 3 == 2 ? i - 2 : i + 1];
        ++sides[{from, to}];
    }
    for (const auto& [side, count] : sides) {
        EXPECT_EQ(count, 1) << "triangles overlap";
        if (sides.count({side.second, side.first})) continue;
        const Vector3 middle = (floor.Vertices()[side.first] + floor.Vertices()[side.second]) / 2;
        EXPECT_TRUE(isOnBorder(middle)) << room.Owner().name << " at " << middle.x << ", " << middle.z;
    }
}

// A room has floor wherever no room inside it has.
void ExpectFloorOrHole(const Location& room, Vector3 point) {
    const auto isWithin = [&](const Location& one) {
        return Utils::InsidePolygon(one.GetLocationGraph().GetVerticesPositionInSequence(), point);
    };
    bool isFloor = isWithin(room);
    for (const Location& nested : room._sceneLocationNode->NestedLocationsOnlySons())
        isFloor &= !isWithin(nested);

    std::array<engine::Hit, 30> hits;
    bool isHit = false;
    for (const auto& hit : engine::Physics::RaycastAll({point + Vector3::Up(), Vector3::Down()}, hits, 5,
                                                       engine::Layers::Mask({"Floor"}))) {
        isHit |= hit.object == &room.GetFloor().Owner();
    }
    EXPECT_EQ(isHit, isFloor) << room.Owner().name << " at " << point.x << ", " << point.z;
}

TEST_P(RandomHome, KeepsTheRulesOfRooms) {
    SCOPED_TRACE("seed " + std::to_string(GetParam()));
    for (int i = 0; i < 7 && !HasFailure(); ++i) {
        SCOPED_TRACE("room " + std::to_string(i));
        BuildRoom();
        ExpectPeers(Entities(home.Scene().GetWalls()));
        ExpectPeers(Entities(home.Scene().GetVertices()));
        for (const auto& room : Rooms()) {
            ExpectClosedOutline(*room);
            ExpectNoCracks(*room);
            for (const auto& wall : room->GetLocationBehaviour()->GetWallList()) {
                for (const auto* face : wall->GetRenderers()) ExpectNumbers(*face->GetMesh());
            }
            // Between the lines of the grid.
            for (float x = 0.25f; x < 12; x += 1) {
                for (float z = 0.25f; z < 12; z += 1) ExpectFloorOrHole(*room, {x, 0, z});
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomHome, testing::Range(1u, 41u));

}  // namespace
}  // namespace app::test
