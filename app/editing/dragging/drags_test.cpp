// Walls, corners and rooms, dragged in the plan.
#include <random>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/commands/walls/wall_divide_job_command.h"
#include "app/commands/walls/wall_hide_job_command.h"
#include "app/editing/dragging/test_drags.h"
#include "app/editing/picking/high_light_controller.h"
#include "app/home/current_project.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/shell/wall_visibility.h"
#include "app/projects/save_and_load_manager.h"
#include "engine/graphics/line_renderer.h"

namespace app::test {
namespace {

using engine::Vector3;
using testing::ElementsAreArray;

enum class Part { Wall, Corner, Room };

struct Case {
    const char* name;
    std::vector<std::vector<Vector3>> rooms;
    Part part;
    int number;  // of the wall or corner of the first room
    Vector3 from, to;
    std::vector<std::string> plan;
    std::string hint;
};

std::vector<Vector3> Rectangle(float x, float z, float width, float depth) {
    return {{x, 0, z}, {x, 0, z + depth}, {x + width, 0, z + depth}, {x + width, 0, z}};
}

Entity& Find(Location& room, Part part, int number) {
    if (part == Part::Room) return room;
    if (part == Part::Wall) return WallOf(room, number);
    return *room.GetLocationGraph().GetVertexInSequence().at(static_cast<size_t>(number));
}

// Whether each wall's line is blue, and its length.
std::vector<std::string> MarksOfWalls() {
    std::vector<std::string> marks;
    for (const WallEntity& wall : Home::Scene().GetWalls()) {
        const engine::Color color = wall.m_lineRenderer->GetColor();
        marks.push_back((color.b > 2 * color.r ? "blue " : "") + wall.m_wallLenght->Text());
    }
    return marks;
}

class Drags : public DragsTest {};

TEST_F(Drags, LeaveThePlanAsItShouldBe) {
    const std::vector<Vector3> step{{0, 0, 0}, {0, 0, 3}, {2, 0, 3}, {2, 0, 2}, {4, 0, 2}, {4, 0, 0}};
    const Case cases[] = {
        {"a wall, along which nothing moves",
         {Rectangle(0, 0, 4, 3)},
         Part::Wall,
         2,
         {4, 0, 1},
         {5.5f, 0, 2},
         {"0,0 0,3 5.5,3 5.5,0"},
         ""},
        {"a wall of two rooms",
         {Rectangle(0, 0, 4, 3), Rectangle(4, 0, 3, 3)},
         Part::Wall,
         2,
         {4, 0, 1},
         {5.5f, 0, 1},
         {"0,0 0,3 5.5,3 5.5,0", "5.5,0 5.5,3 7,3 7,0"},
         ""},
        {"a corner of two rooms",
         {Rectangle(0, 0, 4, 3), Rectangle(4, 0, 3, 3)},
         Part::Corner,
         2,
         {4, 0, 3},
         {4.5f, 0, 3.5f},
         {"0,0 0,3 4.5,3.5 4,0", "4,0 4.5,3.5 7,3 7,0"},
         ""},
        {"a corner beside a room whose wall is divided",
         {Rectangle(0, 0, 4, 3), {{4, 0, 0}, {4, 0, 3}, {5.5f, 0, 3}, {7, 0, 3}, {7, 0, 0}}},
         Part::Corner,
         1,
         {0, 0, 3},
         {-0.5f, 0, 3.5f},
         {"0,0 -0.5,3.5 4,3 4,0", "4,0 4,3 5.5,3 7,3 7,0"},
         ""},
        {"a room away from its neighbour",
         {Rectangle(0, 0, 4, 3), Rectangle(4, 0, 3, 4)},
         Part::Room,
         0,
         {2, 0, 1},
         {0.5f, 0, -0.7f},
         {"-1.5,-1.7 -1.5,1.3 2.5,1.3 2.5,-1.7", "4,0 4,4 7,4 7,0"},
         ""},
        {"a room with the one inside it",
         {Rectangle(0, 0, 4, 4), Rectangle(1, 1, 2, 2)},
         Part::Room,
         0,
         {0.5f, 0, 0.5f},
         {-1, 0, -1},
         {"-1.5,-1.5 -1.5,2.5 2.5,2.5 2.5,-1.5", "-0.5,-0.5 -0.5,1.5 1.5,1.5 1.5,-0.5"},
         ""},
        {"a room to the wall of another",
         {Rectangle(-5, 0, 4, 3), Rectangle(0, -1, 3, 5)},
         Part::Room,
         0,
         {-3, 0, 1},
         {-2.05f, 0, 1},
         {"-4,0 -4,3 0,3 0,0", "0,-1 0,0 0,3 0,4 3,4 3,-1"},
         ""},
        {"a step until it is gone",
         {step},
         Part::Wall,
         3,
         {3, 0, 2},
         {3, 0, 2.97f},
         {"0,0 0,3 2,3 4,3 4,0"},
         ""},
        {"a wall across its room",
         {Rectangle(0, 0, 4, 3)},
         Part::Wall,
         2,
         {4, 0, 1},
         {-1, 0, 1},
         {"0,0 0,3 4,3 4,0"},
         "HINT_16"},
        {"a room onto another",
         {Rectangle(0, 0, 4, 3), Rectangle(4, 0, 3, 3)},
         Part::Room,
         0,
         {2, 0, 1},
         {4, 0, 2},
         {"0,0 0,3 4,3 4,0", "4,0 4,3 7,3 7,0"},
         "HINT_18"},
        {"a room with one inside it, which would lie on another",
         {Rectangle(0, 0, 6, 6), Rectangle(1, 1, 2, 2), Rectangle(9, 2, 2, 2)},
         Part::Room,
         0,
         {0.5f, 0, 0.5f},
         {7.5f, 0, 0.5f},
         {"0,0 0,6 6,6 6,0", "1,1 1,3 3,3 3,1", "9,2 9,4 11,4 11,2"},
         "HINT_18"},
        {"a corner onto the next one",
         {Rectangle(0, 0, 4, 3)},
         Part::Corner,
         2,
         {4, 0, 3},
         {0, 0, 3},
         {"0,0 0,3 4,3 4,0"},
         "HINT_19"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        user.isPageSlow = !user.isPageSlow;  // which changes nothing
        for (const auto& corners : one.rooms) home.Build(corners);
        home.application.Frames(2);
        const std::string before = Record();
        Entity& entity = Find(*Home::Scene().GetLocations().begin(), one.part, one.number);
        HightLightController::Instance()->ActiveHightLight((*Home::Scene().GetWalls().begin()).Owner());
        for (Location& room : Home::Scene().GetLocations()) room.GetLocationBehaviour()->RecalculateWallUI();
        const auto marks = MarksOfWalls();
        Drag(entity, one.from, one.to);
        EXPECT_THAT(Plan(), ElementsAreArray(one.plan));
        EXPECT_EQ(HintOf(entity), one.hint);
        const std::string after = Record();
        if (one.hint.empty()) {
            EXPECT_TRUE(after != before);
            for (int round = 0; round < 2; ++round) {
                Undo();
                EXPECT_EQ(Record(), before);
                Redo();
                EXPECT_EQ(Record(), after);
            }
        } else {
            EXPECT_EQ(after, before);
            EXPECT_EQ(MarksOfWalls(), marks);
            EXPECT_TRUE(JobManager::Instance()->GetUndoActions().empty());
        }
        EntityTransformController::Instance()->ClearEntitiesSelected();
        HightLightController::Instance()->ResetAllAssetsHightlight();
        WorldManager::Instance()->CleanInventory();
        JobManager::Instance()->ResetStacks();
        home.application.Frames(2);
    }
}

// Ten centimetres, or eight pixels for whoever has zoomed in.
TEST_F(Drags, NothingMovesBeforeTheHandMeansItAndThenItStaysAsSeen) {
    // Nothing is in line with anything.
    const std::vector<Vector3> corners{{0, 0, 0}, {0.4f, 0, 2.6f}, {3.6f, 0, 2.9f}, {4.1f, 0, 0.3f}};
    home.Build(corners);
    Location& room = *Home::Scene().GetLocations().begin();
    const std::tuple<Part, Vector3> parts[] = {
        {Part::Wall, (corners[2] + corners[3]) / 2}, {Part::Corner, corners[2]}, {Part::Room, {2, 0, 1}}};
    struct Step {
        float size, way;  // of the plan that is seen, and of the hand, in metres
        bool isMeant;
    };
    for (const auto& [size, way, isMeant] :
         {Step{8, 0.095f, false}, {8, 0.11f, true}, {1.5f, 0.02f, false}, {1.5f, 0.03f, true}}) {
        for (const auto& [part, press] : parts) {
            SCOPED_TRACE(fmt::format("{} m at {}, {}", way, size, static_cast<int>(part)));
            camera.SetOrthographicSize(size);
            manager.Pose().SetPosition({press.x, 10, press.z});
            const std::string before = Record();
            Select(Find(room, part, 2));
            user.Hold(OnScreen(press), 0.05);
            user.MoveTo(OnScreen(press + Vector3::Right() * way));
            const auto seen = Plan();
            user.Release();
            home.application.Frames(2);
            EXPECT_EQ(Plan(), seen);
            EXPECT_EQ(Record() != before, isMeant);
            if (isMeant) Undo();
        }
    }
}

// A room with a door and a picture, a chair, and a sofa that the catalogue lacks; a cabinet of the user's own
// size and a window that it lacks, too, hang on the wall that is about to follow.
class FurnishedDrags : public DragsTest {
protected:
    FurnishedDrags() {
        AddProduct("puerta", {"puerta"});
        AddProduct("cuadros", {"cuadros"});
        AddProduct("chair", {"objeto"});
        auto record = LocationDataBuilder::CreateLocationData(Rectangle(0, 0, 4, 3));
        record->WallData[1]->inWallObjects = {OnWall("puerta", {3, 0, 3}), OnWall("gone", {1, 1, 3})};
        record->WallData[2]->inWallObjects = {OnWall("cuadros", {3.95f, 1, 1.5f}, 90)};
        for (const char* id : {"chair", "gone"}) {
            auto object = std::make_shared<Object3dData>();
            object->assetId = id;
            object->position = {2, 0, 1};
            record->Object3dData.push_back(object);
        }
        room = LocationDataBuilder::BuildLocation(*record);
        home.application.Frames(3);
    }
    static std::shared_ptr<wallDataObject> OnWall(const char* id, Vector3 position, float turn = 0) {
        auto object = std::make_shared<LightWallObject3dData>();
        object->objectId = id;
        object->position = position;
        object->rotation = engine::Quaternion::Euler(0, turn, 0);
        return object;
    }
    // Where the record has things.
    std::map<std::string, Vector3> Places() const {
        std::map<std::string, Vector3> places;
        const auto record = std::static_pointer_cast<LocationData>(room->GetData(true));
        for (const auto& object : record->Object3dData)
            places[std::string(object->assetId)] = object->position;
        for (const auto& wall : record->WallData) {
            for (const auto& object : wall->inWallObjects)
                places["wall " + std::string(object->objectId)] = object->position;
            for (const auto& object : wall->inWallLightObjects)
                places["wall " + std::string(object->objectId)] = object->position;
        }
        return places;
    }

    engine::Ref<Location> room;
};

TEST_F(FurnishedDrags, TakeAlongWhatBelongsToTheRoom) {
    const auto before = Places();
    ASSERT_EQ(before.size(), 5u);
    Drag(*room, {1, 0, 1}, {-2, 0, -1});
    for (const auto& [name, place] : Places())
        EXPECT_EQ(place, (before.at(name) + Vector3{-3, 0, -2})) << name;
    const std::string moved = Record();
    Undo();
    EXPECT_EQ(Places(), before);
    Redo();
    EXPECT_EQ(Record(), moved);
}

TEST_F(FurnishedDrags, KeepThingsOnTheirWalls) {
    const auto before = Places();
    Drag(WallOf(*room, 1), {2, 0, 3}, {2, 0, 4.5f});
    for (const auto& [name, place] : Places()) {
        const bool follows = name == "wall puerta" || name == "wall gone";
        EXPECT_EQ(place, (before.at(name) + Vector3{0, 0, follows ? 1.5f : 0})) << name;
    }
    Undo();
    EXPECT_EQ(Places(), before);

    // The door keeps its distance to the corner that stays, and turns with its wall.
    const std::string record = Record();
    Drag(*WallOf(*room, 1).m_startVertex, {0, 0, 3}, {0, 0, 6});
    const auto& door = *WallOf(*room, 1).GetWallAssets().m_InWallObjectsAttached.at(0);
    EXPECT_EQ(door.Pose().Position(), (Vector3{3.2f, 0, 3.6f}));
    EXPECT_NEAR(std::fabs(Vector3::Dot(door.Pose().Right(), WallOf(*room, 1).GetWallDirection())), 1, 1e-4f);
    Undo();
    EXPECT_EQ(Record(), record);
}

TEST_F(FurnishedDrags, TakeAlongWhatStandsOnAShelf) {
    auto& shelf = Hang(AddProduct("shelf", {"pared", "estanterias"}), WallOf(*room, 2), {3.7f, 0.5f, 1.5f});
    auto& vase = Place(AddProduct("vase", {"decoracion"}), {3.7f, 2.5f, 1.7f});
    home.application.Until([&] { return IsShown(shelf) && IsShown(vase); });
    Drag(WallOf(*room, 2), {4, 0, 1}, {5.5f, 0, 1});
    EXPECT_EQ(vase.Pose().Position(), (Vector3{5.2f, 2.5f, 1.7f}));
    Undo();
    EXPECT_EQ(vase.Pose().Position(), (Vector3{3.7f, 2.5f, 1.7f}));
}

TEST_F(FurnishedDrags, StopWhenSomethingComesBetween) {
    Drag(*room, {1, 0, 1}, {0, 0, 1});
    Drag(*room, {0, 0, 1}, {1, 0, 1});
    const std::string before = Record();
    const auto beginDrag = [&] {
        Select(*room);
        user.Hold(OnScreen({1, 0, 1}), 0.05);
        user.MoveTo(OnScreen({2, 0, 1}));
        user.MoveTo(OnScreen({3, 0, 2}));
        EXPECT_EQ(Plan().front(), "2,1 2,4 6,4 6,1");
    };
    beginDrag();
    EntityTransformController::Instance()->ClearEntitySelected(*room);
    EXPECT_EQ(Record(), before) << "it is deselected";
    user.Release();

    beginDrag();
    home.application.engine.Receive(engine::PointerEvent{
        engine::PointerEvent::Kind::Cancel, engine::PointerEvent::Tool::Touch, 1, 0, {}});
    home.application.Frames();
    EXPECT_EQ(Record(), before) << "the finger has left the window";

    beginDrag();
    CurrentProject::Instance().projectHasChanges = true;  // otherwise there is nothing to copy
    SaveAndLoadManager::Instance().AutoSaveScene();
    EXPECT_EQ(Record(), before) << "the project is saved";
    user.Release();

    beginDrag();
    const auto second = [&](engine::PointerEvent::Kind kind) {
        home.application.engine.Receive(
            engine::PointerEvent{kind, engine::PointerEvent::Tool::Touch, 2, 0, {10, 10}});
        home.application.Frames();
    };
    home.application.Seconds(0.5);  // sooner, both would pinch
    second(engine::PointerEvent::Kind::Down);
    second(engine::PointerEvent::Kind::Up);
    Undo();
    EXPECT_EQ(Plan().front(), "2,1 2,4 6,4 6,1") << "a second finger changes nothing, nor does undo";

    WorldManager::Instance()->CleanInventory();  // the project is closed
    user.MoveTo(OnScreen({0, 0, 0}));
    user.Release();
    EXPECT_EQ(JobManager::Instance()->GetUndoActions().size(), 2u);
    EXPECT_NE(manager.currentMode, nullptr) << "the camera is back";
}

TEST_F(Drags, AHiddenWallIsSeenAgainWhereARoomHasLeftIt) {
    Location& room = home.Rectangle(0, 0, 4, 3);
    home.Rectangle(4, 0, 3, 3);
    JobManager::Instance()->AddJob(std::make_shared<WallHideJobCommand>(WallOf(room, 2)));
    home.application.Frames(3);
    EXPECT_TRUE(WallOf(room, 2).GetWallVisibility().GetIsHideWall());
    Drag(room, {2, 0, 1}, {0.5f, 0, 1});
    for (const WallEntity& wall : Home::Scene().GetWalls())
        EXPECT_FALSE(wall.GetWallVisibility().GetIsHideWall()) << wall.Owner().name;
}

TEST_F(Drags, ARefusedOneLeavesEarlierEditsInTheHistory) {
    Location& room = home.Rectangle(0, 0, 4, 3);
    Location& neighbour = home.Rectangle(4, 0, 3, 3);
    JobManager::Instance()->AddJob(std::make_shared<WallDivideJobCommand>(WallOf(neighbour, 1)));
    home.application.Frames(3);
    const std::string before = Record();
    Drag(WallOf(room, 2), {4, 0, 1.5f}, {-1, 0, 1.5f});
    EXPECT_NE(HintOf(WallOf(room, 2)), "");
    EXPECT_EQ(Record(), before);
    EXPECT_EQ(JobManager::Instance()->GetUndoActions().size(), 1u);
}

// Rooms beside, around and inside one another, with doors between them.
class RandomDrags : public FurnishedDrags {
protected:
    RandomDrags() {
        home.Rectangle(4, 0, 3, 4);
        home.Rectangle(0, 3, 4, 3);
        home.Rectangle(1, 4, 1, 1);
        home.Rectangle(-5, -4, 3, 3);
        Hang(AssetResourceHandler::GetObjectJson("puerta"), WallOf(*Rooms()[1], 0), {4, 0, 2});
        home.application.Frames(3);
    }
    static std::vector<engine::Ref<Location>> Rooms() { return Home::Scene().GetLocations().ToList(); }
    float Between(float least, float most) { return std::uniform_real_distribution(least, most)(random); }
    template <class T>
    T& AnyOf(const std::vector<engine::Ref<T>>& list) {
        return *list[random() % list.size()];
    }
    void DragSomething() {
        Location& one = AnyOf(Rooms());
        const Vector3 way{Between(-2, 2), 0, Between(-2, 2)};
        const auto drag = [&](Entity& entity, Vector3 from) { Drag(entity, from, from + way); };
        switch (random() % 3) {
            case 0: {
                WallEntity& wall = AnyOf(one.GetLocationGraph().WallList);
                return drag(wall, (wall.m_startVertex->GetPosition() + wall.m_endVertex->GetPosition()) / 2);
            }
            case 1: {
                VertexEntity& corner = AnyOf(one.GetLocationGraph().RoomVertexList);
                return drag(corner, corner.GetPosition());
            }
            default:
                return drag(one, one.GetLocationBehaviour()->GetLocationCenter());
        }
    }

    std::mt19937 random;
};

TEST_F(RandomDrags, AreTakenBackAndDoneAgainExactly) {
    for (const uint32_t seed : {4u}) {
        SCOPED_TRACE(seed);
        random.seed(seed);
        std::vector<std::string> records{Record()};
        while (records.size() <= JobManager::MAX_JOBS) {
            const size_t edits = JobManager::Instance()->GetUndoActions().size();
            DragSomething();
            if (JobManager::Instance()->GetUndoActions().size() == edits) {
                ASSERT_EQ(Record(), records.back()) << "refused after " << edits;
            } else {
                records.push_back(Record());
            }
        }
        for (size_t i = records.size() - 1; i-- > 0;) {
            Undo();
            ASSERT_EQ(Record(), records[i]) << i;
        }
        for (size_t i = 1; i < records.size(); ++i) {
            Redo();
            ASSERT_EQ(Record(), records[i]) << i;
        }
        JobManager::Instance()->ResetStacks();
        home.application.Frames(12);
    }
}

}  // namespace
}  // namespace app::test
