// Many edits of every kind in the demo home, taken back and done again in between: each state of the
// home comes back as it was.
#include <random>

#include "app/commands/job_manager.h"
#include "app/commands/location_installation_job_command.h"
#include "app/commands/location_removal_job_command.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/commands/objects/wall_object_3d_transformation_job_command.h"
#include "app/commands/walls/vertex_removal_action.h"
#include "app/commands/walls/vertex_removal_job_command.h"
#include "app/commands/walls/wall_divide_job_command.h"
#include "app/commands/walls/wall_hide_job_command.h"
#include "app/commands/walls/wall_type_change_job_command.h"
#include "app/placement/dragging/movable_entity_component.h"
#include "app/projects/test_demo_home.h"
#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/location_data_builder.h"
#include "app/rooms/wall_assets.h"
#include "app/scene/objects/object_3d_entity.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/shell/wall_faces.h"
#include "app/scene/shell/wall_visibility.h"

namespace app {
namespace {

using engine::Ref;
using engine::Vector3;

class RandomEdits : public DemoHomeTest, public testing::WithParamInterface<uint32_t> {
protected:
    float Between(float least, float most) {
        return std::uniform_real_distribution<float>(least, most)(random);
    }
    template <class T>
    Ref<T> Any(const EntityWalk<T>& walk) {
        const auto all = walk.ToList();
        return all.empty() ? nullptr : all[random() % all.size()];
    }

    // --- Each answers the edit, or none where it isn't allowed ---

    JobCommand Drag(Entity& entity, Vector3 from) {
        auto& movable = *entity.GetEntityComponent<MovableEntityComponent>();
        movable.Movement2DStart(from);
        for (int step = 0; step < 3; ++step) {
            from += Vector3{Between(-0.5f, 0.5f), 0, Between(-0.5f, 0.5f)};
            movable.Movement2DUpdate(from);
        }
        if (movable.GetValidationFeedBack().empty()) return movable.GetEndMovementCommand();
        movable.ReturnToOriginalPosition();
        return nullptr;
    }
    JobCommand DragCorner() {
        const auto corner = Any(Scene().GetVertices());
        return Drag(*corner, corner->GetPosition());
    }
    JobCommand DragWall() {
        const auto wall = Any(Scene().GetWalls());
        return Drag(*wall, (wall->m_startVertex->GetPosition() + wall->m_endVertex->GetPosition()) / 2);
    }
    JobCommand DragRoom() {
        const auto room = Any(Scene().GetLocations());
        return Drag(*room, room->GetLocationBehaviour()->GetLocationCenter());
    }
    JobCommand AddRoom() {
        const float x = Between(-12, 12), z = Between(8, 12);
        return std::make_shared<LocationInstallationJobCommand>(LocationDataBuilder::CreateLocationData(
            {{x, 0, z}, {x, 0, z + 3}, {x + 4, 0, z + 3}, {x + 4, 0, z}}));
    }
    JobCommand RemoveRoom() {
        if (Scene().GetLocationCount() < 5) return nullptr;
        return std::make_shared<LocationRemovalJobCommand>(*Any(Scene().GetLocations()));
    }
    template <class Command, class... Args>
    JobCommand ChangeWall(bool (*isAllowed)(WallEntity&), Args... args) {
        const auto wall = Any(Scene().GetWalls());
        return isAllowed(*wall) ? std::make_shared<Command>(*wall, args...) : nullptr;
    }
    static bool IsShown(WallEntity& wall) { return !wall.GetWallVisibility().GetIsHideWall(); }
    static bool IsHidden(WallEntity& wall) { return !IsShown(wall); }
    static bool IsLongAndEmpty(WallEntity& wall) {
        return IsShown(wall) && wall.GetWallAssets().GetAllAttachedWallObjects().empty() &&
               Vector3::Distance(wall.m_startVertex->GetPosition(), wall.m_endVertex->GetPosition()) > 0.3f;
    }
    static bool IsBetweenRooms(WallEntity& wall) {
        return IsShown(wall) && wall.GetWallFaces().GetFrontFaceRoom() &&
               wall.GetWallFaces().GetBackFaceRoom();
    }
    JobCommand DivideWall() { return ChangeWall<WallDivideJobCommand>(IsLongAndEmpty); }
    JobCommand HideWall() { return ChangeWall<WallHideJobCommand>(IsBetweenRooms); }
    JobCommand ShowWall() { return ChangeWall<ShowHideWallJobCommand>(IsHidden); }
    JobCommand LowerWall() { return ChangeWall<WallTypeChangeJobCommand>(IsShown, WallType::Exterior); }
    JobCommand RaiseWall() { return ChangeWall<WallTypeChangeJobCommand>(IsShown, WallType::Default); }
    JobCommand RemoveCorner() {
        const auto corner = Any(Scene().GetVertices());
        if (!VertexRemovalAction(*corner).CheckVisibility()) return nullptr;
        return std::make_shared<VertexRemovalJobCommand>(*corner);
    }
    JobCommand PlaceFurniture() {
        return std::make_shared<Object3dInstallationJobCommand>(Vector3{Between(-6, 6), 0, Between(-5, 5)},
                                                                Any(Scene().GetAssets())->m_objectJson);
    }
    JobCommand MoveFurniture() {
        const auto object = Any(Scene().GetAllFloorAssets());
        const auto pose = ObjectPose::Of(*object);
        const auto turn = engine::Quaternion::AngleAxis(Between(0, 360), Vector3::Up());
        return std::make_shared<Object3dTransformationJobCommand>(
            *object, pose,
            ObjectPose{pose.position + Vector3{Between(-3, 3), 0, Between(-3, 3)}, turn * pose.rotation});
    }
    JobCommand SlideOnWall() {
        const auto object = Any(Scene().GetWallObject3dAssets());
        const WallPlace place = WallPlace::Of(*object);
        WallPlace moved = place;
        moved.position += place.wall->GetWallDirection() * Between(-0.2f, 0.2f);
        return std::make_shared<WallObject3dTransformationJobCommand>(*object, place, moved);
    }
    JobCommand RemoveFurniture() {
        return std::make_shared<EntityRemovalJobCommand>(*Any(Scene().GetAllFloorAssets()));
    }
    JobCommand RemoveFromWall() {
        return std::make_shared<EntityRemovalJobCommand>(*Any(Scene().GetAllWallAssets()));
    }

    std::pair<const char*, JobCommand> AnyEdit() {
        static constexpr std::pair<const char*, JobCommand (RandomEdits::*)()> EDITS[] = {
            {"drag a corner", &RandomEdits::DragCorner},
            {"drag a wall", &RandomEdits::DragWall},
            {"drag a room", &RandomEdits::DragRoom},
            {"add a room", &RandomEdits::AddRoom},
            {"remove a room", &RandomEdits::RemoveRoom},
            {"divide a wall", &RandomEdits::DivideWall},
            {"hide a wall", &RandomEdits::HideWall},
            {"show a wall", &RandomEdits::ShowWall},
            {"lower a wall", &RandomEdits::LowerWall},
            {"raise a wall", &RandomEdits::RaiseWall},
            {"remove a corner", &RandomEdits::RemoveCorner},
            {"place furniture", &RandomEdits::PlaceFurniture},
            {"move furniture", &RandomEdits::MoveFurniture},
            {"slide on a wall", &RandomEdits::SlideOnWall},
            {"remove furniture", &RandomEdits::RemoveFurniture},
            {"remove from a wall", &RandomEdits::RemoveFromWall},
        };
        const auto& [name, edit] = EDITS[random() % std::size(EDITS)];
        return {name, (this->*edit)()};
    }

    template <class T>
    static void Sort(std::vector<T>& things, Vector3 (*placeOf)(const T&)) {
        const auto key = [&](const T& thing) {
            const Vector3 at = placeOf(thing);
            return std::tuple(std::round(at.x * 100), std::round(at.z * 100), std::round(at.y * 100));
        };
        std::sort(things.begin(), things.end(),
                  [&](const T& one, const T& other) { return key(one) < key(other); });
    }
    template <class T>
    static void SortObjects(std::vector<std::shared_ptr<T>>& objects) {
        Sort<std::shared_ptr<T>>(objects, [](const std::shared_ptr<T>& one) { return one->position; });
    }
    static Vector3 SumOfCorners(const std::shared_ptr<LocationData>& room) {
        Vector3 sum;
        for (const auto& wall : room->WallData) sum += wall->verticesData->initialVertex->position;
        return sum;
    }
    // The order of rooms and of objects means nothing.
    static Values State() {
        const auto home = Collect();
        SortObjects(home->object3dDataDetached);
        Sort<std::shared_ptr<LocationData>>(home->locationData, SumOfCorners);
        for (const auto& room : home->locationData) {
            SortObjects(room->Object3dData);
            SortObjects(room->LightObjectData);
            SortObjects(room->VexaObject3dData);
            for (const auto& wall : room->WallData) {
                SortObjects(wall->inWallObjects);
                SortObjects(wall->inWallLightObjects);
            }
        }
        return Describe(*home);
    }

    // Undo is refused while edits that can't be redone any more are forgotten, one a frame.
    void Settle() { application.Frames(JobManager::MAX_JOBS + 2); }

    // --- What always holds ---

    static void ExpectSoundHome() {
        for (Location& room : Scene().GetLocations()) {
            const auto walls = room.GetLocationGraph().GetWallsInSequence();
            ASSERT_GE(walls.size(), 3u);
            for (size_t i = 0; i < walls.size(); ++i)
                EXPECT_EQ(walls[i]->m_endVertex, walls[(i + 1) % walls.size()]->m_startVertex);
        }
        for (ObjectEntity& object : Scene().GetAllWallAssets()) {
            const auto& onWall = dynamic_cast<WallObjectEntity&>(object);
            ASSERT_TRUE(onWall.m_attachedWall && onWall.m_attachedWall->Owner().IsActive())
                << object.Owner().name;
            const auto hanging = onWall.m_attachedWall->GetWallAssets().GetAllAttachedWallObjects();
            EXPECT_NE(std::find(hanging.begin(), hanging.end(), &onWall), hanging.end())
                << object.Owner().name;
        }
    }

    static constexpr int STEPS = 25;
    std::mt19937 random{GetParam()};
};

TEST_P(RandomEdits, AreTakenBackAndDoneAgain) {
    JobManager& history = *JobManager::Instance();
    std::vector<Values> states{State()};  // after each edit that can still be undone or redone
    size_t now = 0;
    std::string story;
    for (int i = 0; i < STEPS && !HasFailure(); ++i) {
        const auto choice = random() % 10;
        if (choice < 3 && !history.GetUndoActions().empty()) {
            story += "undo; ";
            history.UndoJob();
            --now;
        } else if (choice < 5 && !history.GetRedoActions().empty()) {
            story += "redo; ";
            history.RedoJob();
            ++now;
        } else if (const auto& [name, command] = AnyEdit(); command) {
            story += std::string(name) + "; ";
            history.AddJob(command);
            states.resize(++now);
        } else {
            story += std::string("refused to ") + name + "; ";
        }
        Settle();
        SCOPED_TRACE(story);
        ExpectSoundHome();
        const Values state = State();
        now < states.size() ? ExpectSame(state, states[now]) : states.push_back(state);
    }
}

// Opening the home takes a while: try more seeds by hand when edits have changed.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomEdits, testing::Values(3u));

}  // namespace
}  // namespace app
