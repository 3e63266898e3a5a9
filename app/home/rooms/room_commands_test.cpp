// Rooms that come and go as edits, with everything in them and next to their neighbours.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/commands/location_installation_job_command.h"
#include "app/commands/location_removal_job_command.h"
#include "app/commands/wall_transformation_initialiser.h"
#include "app/commands/walls/vertex_removal_job_command.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/painted_surface.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/test_products.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/time/log.h"

namespace app::test {
namespace {

using engine::Ref;
using engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

class RoomCommandsTest : public ProductsTest {
protected:
    // What one can see of the home, and how it hangs together.
    static std::vector<std::string> Describe() {
        // One line for each entity, so that two states of the home can be compared as plain text
        // and a failure shows which entity differs.
        std::vector<std::string> lines;
        const auto add = [&](const Entity& entity, const auto&... values) {
            std::ostringstream line;
            line << entity.Owner().name;
            ((line << ' ' << values), ...);
            lines.push_back(line.str());
        };
        const auto size = [](const auto& renderer) { return renderer->GetMesh()->Triangles().size(); };
        for (Location& room : Home::Scene().GetLocations()) {
            const Location* container = room.GetContainer();
            // The triangle count of the floor gives away a hole that was left behind or not cut,
            // even where area and container are right.
            add(room, room.Area, container ? container->Owner().name : "",
                static_cast<int>(room.GetLocationType()),
                size(room.GetFloor().template Get<engine::MeshRenderer>()));
        }
        for (const WallEntity& wall : Home::Scene().GetWalls()) {
            std::string peers;
            // Peers are written in the order of the list, so a changed order counts as a
            // difference, too.
            for (const auto& peer : WallMergedEntityComponent::GetMergedWalls(wall))
                peers += peer->Owner().name + " ";
            add(wall, peers, wall.GetWallVisibility().GetIsHideWall(), wall.height,
                wall.m_frontFace->IsActive(), wall.m_backFace->IsActive(), size(wall.m_frontRenderer),
                size(wall.m_backRenderer));
        }
        // Three lists, because objects that stand in no room would be missing from the first two.
        // One that loses its room in an undo still shows up here.
        for (const auto& objects : {Home::Scene().GetAllFloorAssets(), Home::Scene().GetAllWallAssets(),
                                    Home::Scene().GetAllFloorAssetsWithoutLocation()}) {
            for (const ObjectEntity& object : objects) {
                const Vector3 place = object.Pose().Position();
                add(object, place.x, place.y, place.z, object.Owner().IsActive());
            }
        }
        // Rooms and walls that come back may be listed at another place than before. Sorting keeps
        // that from counting as a difference.
        std::sort(lines.begin(), lines.end());
        return lines;
    }

    // With a door to the neighbour at its left, a window, a picture and a chair.
    std::shared_ptr<LocationData> FurnishedRoom() {
        // Registers the product under its kind, which serves as its category as well, and places
        // the object in coordinates of the home, not of the wall.
        const auto onWall = [&](const char* kind, Vector3 position, float turn) {
            AddProduct(kind, {kind});
            auto object = std::make_shared<LightWallObject3dData>();
            object->objectId = kind;
            object->position = position;
            object->rotation = engine::Quaternion::Euler(0, turn, 0);
            return object;
        };
        // The walls follow the corners: number 0 runs along x = 4, where the neighbour ends,
        // number 1 along z = 3 and number 2 along x = 8.
        auto record = LocationDataBuilder::CreateLocationData({{4, 0, 0}, {4, 0, 3}, {8, 0, 3}, {8, 0, 0}});
        record->WallData[0]->inWallObjects = {onWall("puerta", {4, 0, 1.5f}, -90)};
        record->WallData[1]->inWallObjects = {onWall("ventana", {6, 0.9f, 3}, 0)};
        // The picture hangs at 7.95, not at 8, as the inner face of the wall is 5 cm from its
        // middle line.
        record->WallData[2]->inWallObjects = {onWall("cuadros", {7.95f, 1, 1.5f}, 90)};
        auto chair = std::make_shared<Object3dData>();
        chair->assetId = AddProduct("chair", {"objeto"})->_id;
        chair->position = {6, 0, 1};
        record->Object3dData = {chair};
        return record;
    }
};

TEST_F(RoomCommandsTest, ANewRoomGoesAndComesBackWithEverything) {
    home.Rectangle(0, 0, 4, 3);
    const auto alone = Describe();
    LocationInstallationJobCommand command(FurnishedRoom());
    command.Execute();
    home.application.Frames(3);
    const auto together = Describe();
    // One room, four walls and four objects: door, window, picture and chair. The neighbour has 5
    // lines alone, so there are 14 together. Its own lines may change, but not their number.
    ASSERT_EQ(together.size(), alone.size() + 1 + 4 + 4);
    // The second round catches whatever the first undo or redo left behind.
    for (int i = 0; i < 2; ++i) {
        command.Undo();
        EXPECT_EQ(Describe(), alone) << "the neighbour's wall is closed again";
        command.Redo();
        EXPECT_EQ(Describe(), together);
    }
}

TEST_F(RoomCommandsTest, ARemovedRoomTakesThoseInsideItAlong) {
    home.Rectangle(0, 0, 4, 3);
    const auto alone = Describe();
    Location& room = LocationDataBuilder::BuildLocation(*FurnishedRoom());
    // Covers x from 5 to 6 and z from 1 to 2, well within the furnished room. The command below is
    // given only the outer room, so this one has to be found through the nesting.
    home.Rectangle(5, 1, 1, 1);
    home.application.Frames(3);
    const auto together = Describe();
    LocationRemovalJobCommand command(room);
    command.Execute();
    EXPECT_EQ(Describe(), alone);
    command.Undo();
    EXPECT_EQ(Describe(), together);
    command.Redo();
    EXPECT_EQ(Describe(), alone);
}

TEST_F(RoomCommandsTest, BaseboardsLookLikeTheFloorThatIsBeforeThemOnceARoomHasGone) {
    Location& room = home.Rectangle(0, 0, 8, 6);
    // Shares the line x = 0 with the large room from z = 3 to 5, so the removal has to give back a
    // stretch of that room's wall.
    Location& alcove = home.Rectangle(0, 3, 2, 2);
    // The two floors get different names, so a baseboard that kept the alcove's material is told
    // from one that follows the room.
    for (const auto& [one, name] : {std::pair{&alcove, "tiles"}, {&room, "oak"}}) {
        const auto material = engine::Shared<engine::Material>::Make();
        material->name = name;
        PaintedSurface::FloorOf(*one).SetMaterial(material);
    }
    LocationRemovalJobCommand(alcove).Execute();
    for (const auto& wall : room.GetLocationGraph().GetWallsInSequence()) {
        const auto* baseboard = wall->GetWallMoldings()->GetMolding({MoldingKind::Baseboard, true});
        EXPECT_EQ(baseboard->GetMaterial()->name, "oak");
    }
}

TEST_F(RoomCommandsTest, ARoomOfTheSameSizeComesBackAroundTheOneInsideIt) {
    Location& outer = home.Rectangle(0, 0, 4, 3);
    // Both areas are 12 square metres. The check for holding a room allows 0.01 less than the area
    // inside, so 12 > 11.99 lets the first room hold the second.
    Location& inner = home.Rectangle(0, 0, 4, 3);
    ASSERT_EQ(inner.GetContainer(), &outer);
    LocationRemovalJobCommand command(outer);
    command.Execute();
    // The inner room goes along, though only the outer one was named.
    EXPECT_EQ(home.Scene().GetLocationCount(), 0);
    command.Undo();
    EXPECT_EQ(home.Scene().GetLocationCount(), 2);
    // By size alone either could hold the other, so both directions are checked: the nesting must
    // not come back reversed or as a circle.
    EXPECT_EQ(inner.GetContainer(), &outer);
    EXPECT_EQ(outer.GetContainer(), nullptr);
}

// A bathroom in the new room lies on the wall between the two, which it divides on both sides.
TEST_F(RoomCommandsTest, ANeighbourKeepsItsDoorWhateverComesAndGoesBesideIt) {
    // The right side is fixed at x = 4, the line of the furnished room's wall with the door. Only
    // the left side and the depth vary.
    const auto rectangle = [](float left, float near, float far) {
        return LocationDataBuilder::CreateLocationData(
            {{left, 0, near}, {left, 0, far}, {4, 0, far}, {4, 0, near}});
    };
    // That wall runs from z = 0 to 3. The first bathroom ends short of both its corners, the
    // second shares the near one and the third the far one. The door at z = 1.5 is beside the
    // bathroom in all three.
    for (const auto& [near, far] : {std::pair{0.5f, 2.5f}, {0, 2.5f}, {0.5f, 3}}) {
        const Location& neighbour = LocationDataBuilder::BuildLocation(*FurnishedRoom());
        // The door itself is kept, not its wall: dividing may move it to another wall, so the
        // checks below ask the door where it hangs.
        const Ref door = WallOf(neighbour, 0).GetWallAssets().m_InWallObjectsAttached.at(0);
        const auto expectDoor = [&] {
            EXPECT_EQ(&door->m_attachedWall->GetLocationBehaviour()->GetLocation(), &neighbour);
            EXPECT_GT(door->m_attachedWall->m_frontRenderer->GetMesh()->Triangles().size(), 6u) << "open";
            // Summed over all walls, as a divided wall may have its records spread over several.
            // The furnished room was given three objects on walls, but the picture isn't counted
            // among these.
            size_t stored = 0;
            for (const auto& record : neighbour.GetLocationBehaviour()->GetWallData())
                stored += record->inWallObjects.size();
            EXPECT_EQ(stored, 2u) << "with the window";
        };
        LocationInstallationJobCommand room(rectangle(0, 0, 3)), bathroom(rectangle(2, near, far));
        room.Execute();
        bathroom.Execute();
        expectDoor();
        // Undone in reverse order and redone in the original one, because the bathroom divides
        // walls that the room brings.
        bathroom.Undo();
        room.Undo();
        expectDoor();
        room.Redo();
        bathroom.Redo();
        expectDoor();
        // The next round builds the same furnished room at the same place, so this one has to be
        // gone.
        WorldManager::Instance()->CleanInventory();
    }
}

TEST_F(RoomCommandsTest, ARoomComesBackWithItsCornersAfterAnOldEditWasForgotten) {
    // The second corner lies on the straight line from z = 0 to 3. Taking it away leaves four
    // corners and the same shape.
    Location& room = home.Build({{0, 0, 0}, {0, 0, 1}, {0, 0, 3}, {4, 0, 3}, {4, 0, 0}});
    const auto corners = room.GetLocationGraph().GetVertexInSequence();
    VertexRemovalJobCommand straightening(*corners[1]);
    straightening.Execute();
    LocationRemovalJobCommand removal(room);
    removal.Execute();
    // The list was taken before the first edit, so this covers the corner that was straightened
    // away as well as the four that remained.
    for (const auto& corner : corners) EXPECT_THAT(corner->GetAttachedWalls(), IsEmpty());
    // Forgets the first edit while the room is still removed. The undo that follows has to manage
    // with what the removal itself kept.
    straightening.Destroy();
    removal.Undo();
    EXPECT_EQ(room.GetLocationGraph().GetVertexInSequence().size(), 4u);
    // Walls take 5 cm from each side: 4 - 0.1 by 3 - 0.1.
    EXPECT_FLOAT_EQ(room.Area, 3.9f * 2.9f);
}

// --- Opening a project ---

TEST_F(RoomCommandsTest, AProjectsRoomsComeOneInAFrame) {
    std::vector<std::string> diary;
    // Each entry carries the number of rooms at that moment, so the order of events and the
    // building of rooms are checked together.
    const auto note = [&](const std::string& what) {
        diary.push_back(what + " " + std::to_string(home.Scene().GetLocationCount()));
    };
    // An unexpected value writes a question mark, which then fails the comparison of the diary.
    NetworkEvents::OnLoadProgress.Add(this, [&](float progress) { note(progress == 9 ? "progress" : "?"); });
    UIEvents::OnHideLoading.Add(this, [&] { note("uncover"); });
    UIEvents::OnAnimClosePanel.Add(
        this, [&](PanelContainer panel) { note(panel == PanelContainer::SIDE ? "close" : "?"); });
    NetworkEvents::OnLoadComplete.Add(this, [&] { note("complete"); });

    const auto square = [](float x) {
        return LocationDataBuilder::CreateLocationData({{x, 0, 0}, {x, 0, 3}, {x + 3, 0, 3}, {x + 3, 0, 0}});
    };
    auto broken = square(5);
    // Two walls of four don't close an outline, so this room can't be built.
    broken->WallData.resize(2);
    const std::vector rooms{square(0), broken, square(10)};
    const auto scene = SceneHierarchyBuilder::Instance().GetHierarchy().LocationsRootNode;
    scene->AddUnbuilt(rooms);
    // Messages are swallowed while the broken room is tried, and the former sink is put back once
    // the frames have run.
    const auto sink = std::exchange(engine::Log::sink, [](engine::LogLevel, std::string_view) {});
    engine::Routines::Start(LocationInstallationJobCommand::Execute(rooms));
    // The routine runs up to its first pause at once: progress is told before any room exists and
    // before a frame has passed.
    EXPECT_THAT(diary, ElementsAre("progress 0"));
    home.application.Frames(5);
    engine::Log::sink = sink;
    // Progress is told before each room. The second entry with 1 belongs to the third room, since
    // the broken one before it added nothing.
    EXPECT_THAT(diary,
                ElementsAre("progress 0", "progress 1", "progress 1", "uncover 2", "close 2", "complete 2"));
    EXPECT_THAT(scene->GetUnbuilt(), ElementsAre(broken)) << "the others are still worth having";

    diary.clear();
    // A project without rooms tells no progress but must still end the loading. The 2 are the
    // rooms from before.
    engine::Routines::Start(LocationInstallationJobCommand::Execute({}));
    EXPECT_THAT(diary, ElementsAre("uncover 2", "close 2", "complete 2"));

    // The handlers refer to local variables of this test, so they have to be gone before it
    // returns.
    NetworkEvents::OnLoadProgress.RemoveAll(this);
    UIEvents::OnHideLoading.RemoveAll(this);
    UIEvents::OnAnimClosePanel.RemoveAll(this);
    NetworkEvents::OnLoadComplete.RemoveAll(this);
}

TEST_F(RoomCommandsTest, ALampInARoomInsideAnotherStaysWithItsRoomWhenAProjectIsOpened) {
    const auto outer = LocationDataBuilder::CreateLocationData({{0, 0, 0}, {0, 0, 6}, {8, 0, 6}, {8, 0, 0}});
    const auto inner = LocationDataBuilder::CreateLocationData({{2, 0, 2}, {2, 0, 4}, {5, 0, 4}, {5, 0, 2}});
    auto lamp = std::make_shared<LightObject3dData>();
    lamp->assetId = AddProduct("lamp", {"techo", "iluminacion"})->_id;
    // Lies within the inner room, which covers x from 2 to 5 and z from 2 to 4, but over the outer
    // room's area, too. Either could claim it by position.
    lamp->position = {3, 3.1f, 3};
    inner->LightObjectData = {lamp};
    engine::Routines::Start(LocationInstallationJobCommand::Execute({outer, inner}));
    home.application.Frames(5);
    std::vector<size_t> lamps;
    for (const Location& room : Home::Scene().GetLocations())
        lamps.push_back(room.GetLocationBehaviour()->GetAllFloorObjects().size());
    // In the order in which the rooms were given: none for the outer one, the lamp for the inner
    // one.
    EXPECT_THAT(lamps, ElementsAre(0, 1));
}

// --- Whom an edit touches ---

TEST_F(RoomCommandsTest, AnEditTouchesTheNeighbours) {
    Location& room = home.Rectangle(0, 0, 4, 3);
    Location& besideIt = home.Rectangle(4, 0, 4, 3);
    // Touches the first room only at the corner (4, 3), with no wall in common, and still counts
    // as a neighbour.
    Location& atItsCorner = home.Rectangle(4, 3, 2, 2);
    Location& farAway = home.Rectangle(20, 0, 2, 2);
    WallTransformationInitialiser touched;
    const auto rooms = [&](const Entity& entity) {
        // The same object is asked twice. The second answer must hold the lonely room alone, so
        // nothing may remain from the first.
        touched.GetAllAdjacentLocationsOf(entity);
        std::vector<const Location*> list;
        for (const auto& behaviour : touched.AttachedLocations) list.push_back(&behaviour->GetLocation());
        return list;
    };
    EXPECT_THAT(rooms(WallOf(room, 0)), ElementsAre(&room, &besideIt, &atItsCorner));
    EXPECT_THAT(rooms(farAway), ElementsAre(&farAway));
}

}  // namespace
}  // namespace app::test
