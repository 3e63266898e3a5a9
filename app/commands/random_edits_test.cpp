// Many edits of every kind, taken back and done again in between: each state of the home comes back as it
// was, and none has anything wrong with it.
#include <random>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/commands/location_installation_job_command.h"
#include "app/commands/location_removal_job_command.h"
#include "app/commands/material_wall_location_job_command.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/commands/objects/object_3d_vexa_installation_job_command.h"
#include "app/commands/objects/wall_object_3d_installation_job_command.h"
#include "app/commands/objects/wall_object_3d_transformation_job_command.h"
#include "app/commands/objects/wall_object_3d_vexa_installation_job_command.h"
#include "app/commands/test_edits.h"
#include "app/commands/test_shown_home.h"
#include "app/commands/test_sound_home.h"
#include "app/commands/wall_molding_job_commands.h"
#include "app/commands/walls/vertex_removal_action.h"
#include "app/commands/walls/vertex_removal_job_command.h"
#include "app/commands/walls/wall_divide_job_command.h"
#include "app/commands/walls/wall_hide_job_command.h"
#include "app/commands/walls/wall_type_change_job_command.h"
#include "app/editing/dragging/movable_entity_component.h"
#include "app/home/objects/mounting_height.h"
#include "app/home/objects/object_place_holder_controller.h"
#include "app/home/records/scene_entity_data.h"
#include "app/placement/home_plan.h"
#include "app/placement/movement_validation.h"
#include "app/projects/project_file.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"

namespace app::test {
namespace {

using engine::Ref;
using engine::Vector3;

// Longer runs choose their own: FROM=100 TO=900 STEPS=80 app_commands_test --gtest_filter=*RandomEdits*
uint32_t Chosen(const char* name, uint32_t usual) {
    // An unset variable gives the usual number, so without STEPS a run has 30 steps. Text that
    // doesn't begin with a number makes std::stoul throw.
    const char* chosen = std::getenv(name);
    return chosen ? static_cast<uint32_t>(std::stoul(chosen)) : usual;
}

// Fixture with a furnished home and a generator seeded by the test's parameter. AnyEdit draws a
// method that answers a command, or null when the edit isn't allowed; DoAnything hands it to the
// history or goes back and forth in it. The tests then compare what Record answers and expect no
// text from SoundHome::Faults.
class RandomEdits : public EditsTest, public testing::WithParamInterface<uint32_t> {
protected:
    // The members at the end of the class are initialized before this body runs, so furniture
    // already exists when it is placed here.
    RandomEdits() {
        MakeScenery();
        StopMetrics();
        Hang(AddProduct("curtain", {"cortinas"}), WallOf(room, 4), {3, 0, 0.3f});
        home.Rectangle(0, -4, 5, 4);
        home.Rectangle(5, -3, 3, 3);
        Location& left = home.Rectangle(-6, 2, 6, 4);
        Hang(AddProduct("wardrobe", {"armario empotrado"}), WallOf(left, 1), {-3, 0, 5.7f});
        home.Rectangle(-6, 2, 2, 2);
        for (const Vector3 place :
             {Vector3{3, 0, 3}, {13, 0, 2}, {11, 0, 2}, {2, 0, -2}, {-2, 0, 3}, {3, 0, 9}})
            Place(furniture, place);
        home.application.Frames(20);
    }
    // From the catalogue, so that a stored home finds it again.
    WallMoldings::Material MaterialOf(const std::string& id) {
        // The material is added to the test server only once. The callback below writes to a local
        // by reference, so it has to run before the method returns.
        if (!server.materials.count(id)) AddMaterial(id);
        WallMoldings::Material material;
        AssetResourceHandler::GetMaterialById(id, [&](const auto& made) { material = made; });
        return material;
    }

    static const SceneHierarchyIterator& Scene() { return Home::Scene(); }
    float Between(float least, float most) {
        return std::uniform_real_distribution<float>(least, most)(random);
    }
    // Rounds to steps of a half, which makes it likely that new rooms line up with each other: 3.3
    // is doubled to 6.6, rounded to 7 and halved to 3.5.
    float Half(float least, float most) { return std::round(2 * Between(least, most)) / 2; }
    template <class T>
    Ref<T> Any(const EntityWalk<T>& walk) {
        // An empty walk gives null and draws no random number. Callers that may meet one, such as
        // those for furniture, have to test the answer.
        const auto all = walk.ToList();
        return all.empty() ? nullptr : all[random() % all.size()];
    }

    static std::shared_ptr<ObjectVexa> MakeBox(const char* type) {
        auto made = std::make_shared<ObjectVexa>();
        made->type = type;
        made->info.dimensions = {1, 0.8f, 0.4f};
        return made;
    }

    // --- Each answers the edit, or none where it isn't allowed ---

    JobCommand Drag(Entity& entity, Vector3 from) {
        auto& movable = *entity.GetEntityComponent<MovableEntityComponent>();
        // Drawn once for the whole drag, so some drags are fine and others coarse: a reach of 0.2
        // keeps the three steps together within 0.6 on each axis, one of 2 within 6.
        const float reach = Between(0.2f, 2);
        movable.Movement2DStart(from);
        for (int step = 0; step < 3; ++step) {
            from += Vector3{Between(-reach, reach), 0, Between(-reach, reach)};
            movable.Movement2DUpdate(from);
        }
        // No feedback means that the place reached by the last step is allowed; those on the way
        // there aren't looked at. Otherwise the entity goes back first, as a refused edit must
        // leave the home as it was.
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
        // A wall is taken by its middle: with corners at (0, 0, 0) and (4, 0, 0) the drag starts
        // from (2, 0, 0).
        return Drag(*wall, (wall->m_startVertex->GetPosition() + wall->m_endVertex->GetPosition()) / 2);
    }
    JobCommand DragRoom() {
        const auto room = Any(Scene().GetLocations());
        return Drag(*room, room->GetLocationBehaviour()->GetLocationCenter());
    }
    JobCommand AddRoom() {
        // The corners follow from these four: x 1, z 2, width 3 and depth 2 give (1, 2), (1, 4),
        // (4, 4) and (4, 2) on the ground.
        const float x = Half(-10, 16), z = Half(-8, 10), width = Half(1.5f, 5), depth = Half(1.5f, 5);
        const std::vector<Vector3> corners{
            {x, 0, z}, {x, 0, z + depth}, {x + width, 0, z + depth}, {x + width, 0, z}};
        // The room is tried as an outline in a plan made from the scene, and a command is built
        // only when the validation has nothing to say against it.
        HomePlan plan(Scene());
        const int number = plan.outlines.Add(RoomOutline(corners));
        if (!MovementValidation::NewRoom(plan.outlines, number).empty()) return nullptr;
        return std::make_shared<LocationInstallationJobCommand>(
            LocationDataBuilder::CreateLocationData(corners));
    }
    JobCommand RemoveRoom() {
        // Only a home with six rooms or more loses one. DragRoom, PlaceLamp and Paint use a random
        // room without testing for null, so some must remain.
        if (Scene().GetLocationCount() < 6) return nullptr;
        return std::make_shared<LocationRemovalJobCommand>(*Any(Scene().GetLocations()));
    }
    template <class Command, class... Args>
    JobCommand ChangeWall(bool (*isAllowed)(WallEntity&), Args... args) {
        // Draws a single wall and tries no other when that one isn't allowed, so ShowWall is
        // refused whenever chance picks a wall that is shown. Further arguments go to the command
        // after the wall.
        const auto wall = Any(Scene().GetWalls());
        return isAllowed(*wall) ? std::make_shared<Command>(*wall, args...) : nullptr;
    }
    static bool IsShown(WallEntity& wall) { return !wall.GetWallVisibility().GetIsHideWall(); }
    static bool IsHidden(WallEntity& wall) { return !IsShown(wall); }
    static bool IsLongAndEmpty(WallEntity& wall) {
        // WhyNot answers a reason, and an empty one means that the wall can be divided. It is
        // asked last, only for walls that are shown and carry nothing.
        return IsShown(wall) && wall.GetWallAssets().GetAllAttachedWallObjects().empty() &&
               WallDivideJobCommand::WhyNot(wall).empty();
    }
    static bool IsBetweenRooms(WallEntity& wall) {
        // Both faces need a room, so a wall with a room on one side only isn't hidden.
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
        // Made only for its two checks; the command gets the corner itself.
        const VertexRemovalAction removal(*corner);
        if (!removal.CheckVisibility() || !removal.KeepsRoomsSound()) return nullptr;
        return std::make_shared<VertexRemovalJobCommand>(*corner);
    }
    JobCommand PlaceFurniture() {
        // The spot isn't tested, so a table may also land in a wall, in another table or outside
        // the rooms. The home has to cope with each of these.
        return std::make_shared<Object3dInstallationJobCommand>(Vector3{Between(-6, 14), 0, Between(-4, 8)},
                                                                furniture);
    }
    JobCommand MoveFurniture() {
        const auto object = Any(Scene().GetAllFloorAssets());
        if (!object) return nullptr;
        const auto pose = ObjectPose::Of(*object);
        // Standing on the left of the product below, the turn is applied after the object's own
        // rotation and about the world's upright axis, so the object keeps its tilt.
        const auto turn = engine::Quaternion::AngleAxis(Between(0, 360), Vector3::Up());
        return std::make_shared<Object3dTransformationJobCommand>(
            *object, pose,
            ObjectPose{pose.position + Vector3{Between(-3, 3), 0, Between(-3, 3)}, turn * pose.rotation});
    }
    JobCommand SlideOnWall() {
        const auto object = Any(Scene().GetWallObject3dAssets());
        if (!object || !object->IsActive()) return nullptr;
        const WallPlace place = WallPlace::Of(*object);
        WallPlace moved = place;
        // Slides by at most half a unit either way along the wall; height and rotation stay the
        // same.
        moved.position += place.wall->GetWallDirection() * Between(-0.5f, 0.5f);
        const WallObjectShape shape(*object);
        const float half = shape.size.x / 2;
        // Tests a point beside the moved middle. Both ends of the object must pass: one that is 1
        // wide is tested at -0.5 and 0.5.
        const auto isOnWall = [&](float aside) {
            return WallMergedEntityComponent::IsWithinLength(
                *place.wall, moved.position + place.wall->GetWallDirection() * aside);
        };
        // The object itself is passed along, as it already hangs in the scene; AnyPlaceOnWalls has
        // none to pass for a new one.
        if (!isOnWall(-half) || !isOnWall(half) ||
            shape.RunsIntoOthers(*place.wall, moved.position, moved.rotation, object.Get()))
            return nullptr;
        return std::make_shared<WallObject3dTransformationJobCommand>(*object, place, moved);
    }
    JobCommand RemoveFurniture() {
        const auto object = Any(Scene().GetAllFloorAssets());
        return object ? std::make_shared<EntityRemovalJobCommand>(*object) : nullptr;
    }
    JobCommand RemoveFromWall() {
        const auto object = Any(Scene().GetAllWallAssets());
        return object && object->IsActive() ? std::make_shared<EntityRemovalJobCommand>(*object) : nullptr;
    }

    JobCommand PlaceLamp() {
        const auto room = Any(Scene().GetLocations());
        const Vector3 place = room->GetLocationBehaviour()->GetLocationCenter();
        return std::make_shared<Object3dInstallationJobCommand>(Vector3{place.x, 3.1f, place.z}, lamp);
    }
    JobCommand PlaceBox() {
        return std::make_shared<Object3dVexaInstallationJobCommand>(
            Vector3{Between(-6, 14), 0, Between(-4, 8)}, box);
    }
    // Where the user could hang it, if that is possible on the wall that chance has chosen.
    template <class Thing>
    std::optional<WallPlace> AnyPlaceOnWalls(const Thing& thing) {
        const auto wall = Any(Scene().GetWalls());
        const WallObjectShape shape(thing);
        const MountingHeight height = MountingHeight::Of(thing, wall->height);
        const Vector3 start = wall->m_startVertex->GetPosition(), way = wall->GetWallDirection();
        const float length = Vector3::Distance(start, wall->m_endVertex->GetPosition());
        // What must stay free between the thing's middle and each end of the wall. A width of 1
        // and a corner radius of 0.1 give 0.61, so a wall shorter than 1.22 is refused.
        const float end = shape.size.x / 2 + BuildMeasures::GetCornerRadius() + 0.01f;
        // The front face is taken whenever it is active, the back one only in its stead; a wall
        // with neither gives no place.
        const bool isFront = wall->m_frontFace->IsActive(), hasFace = isFront || wall->m_backFace->IsActive();
        // Has to come before Between is called below, as the distribution needs a least value that
        // isn't above the most: a length of 1 with an end of 0.61 would ask for 0.61 to 0.39.
        if (IsHidden(*wall) || !hasFace || length < 2 * end || !height.fits) return {};
        const Vector3 normal = wall->GetWallNormal(isFront);
        Vector3 position = start + way * Between(end, length - end) + normal * shape.originBeforeWall;
        position.y = height.bottom;
        // Looks against the normal and so into the wall, which is how a WallPlace tells the face.
        const WallPlace place{wall, position, engine::Quaternion::LookRotation(-normal)};
        if (shape.RunsIntoOthers(*wall, place.position, place.rotation)) return {};
        return place;
    }
    JobCommand HangProduct() {
        const auto& product = forWalls[random() % forWalls.size()];
        auto place = AnyPlaceOnWalls(*product);
        if (!place) return nullptr;
        const WallObjectShape shape(*product);
        // Forward points into the wall, so what doesn't open the wall is moved that way by half
        // its depth: 0.2 for a depth of 0.4. Doors and windows keep the place they were given.
        if (!OpensWall(shape.type))
            place->position += place->rotation * Vector3::Forward() * (shape.size.z / 2);
        return std::make_shared<WallObject3dInstallationJobCommand>(*place, product);
    }
    JobCommand HangBox() {
        const auto place = AnyPlaceOnWalls(*wallBox);
        return place ? std::make_shared<WallObject3dVexaInstallationJobCommand>(*place, wallBox) : nullptr;
    }
    WallMoldings::Material AnyMaterial() {
        return MaterialOf(std::array{"oak", "tile", "brick"}[random() % 3]);
    }
    JobCommand Paint() {
        const auto material = AnyMaterial();
        const auto wall = Any(Scene().GetWalls());
        // A floor in half of the cases, otherwise a face of the wall, with true passed three times
        // out of four. The wall is drawn either way.
        const PaintedSurface surface = random() % 2 ? PaintedSurface::FloorOf(*Any(Scene().GetLocations()))
                                                    : PaintedSurface::FaceOf(*wall, random() % 4 > 0);
        // A surface that answers no material can't be painted, and the edit counts as refused.
        return surface.GetMaterial() ? std::make_shared<MaterialWallLocationJobCommand>(surface, material)
                                     : nullptr;
    }
    JobCommand ChangeMolding() {
        const auto wall = Any(Scene().GetWalls());
        // Draws among the first four entries, so ALL must have at least that many.
        const WallMoldings::Place place = WallMoldings::ALL[random() % 4];
        // Needed for the last case, where the model has to suit the place: a baseboard gets a
        // baseboard's, any other place a cornice.
        const bool isBaseboard = place.kind == MoldingKind::Baseboard;
        switch (random() % 4) {
            case 0:
                return std::make_shared<WallMoldingRemoveJobCommand>(*wall, place);
            case 1:
                return std::make_shared<WallMoldingAutomaticMaterialJobCommand>(*wall, place);
            case 2:
                return std::make_shared<WallMoldingMaterialJobCommand>(*wall, place, AnyMaterial());
            default:
                return std::make_shared<WallMoldingMoldingIdJobCommand>(
                    *wall, place,
                    isBaseboard ? MoldingsId::baseboardClassic : MoldingsId::ceilingCorniceClassic);
        }
    }

    std::pair<const char*, JobCommand> AnyEdit() {
        // The names go into the story that a failure shows. The drags have to stay first, because
        // DRAGS counts from the start of the table.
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
            {"place a lamp", &RandomEdits::PlaceLamp},
            {"place a box", &RandomEdits::PlaceBox},
            {"hang something on a wall", &RandomEdits::HangProduct},
            {"hang a box on a wall", &RandomEdits::HangBox},
            {"paint", &RandomEdits::Paint},
            {"change a moulding", &RandomEdits::ChangeMolding},
        };
        constexpr size_t DRAGS = 3;  // which find the most
        // Half of the draws are among the three drags alone, the others among all 22 edits. Each
        // drag thus has a chance of 1/6 + 1/44, about 19%, and each other edit 1/44, about 2%.
        const auto& [name, edit] = EDITS[random() % (random() % 2 ? DRAGS : std::size(EDITS))];
        return {name, (this->*edit)()};
    }

    // Undo is refused while edits that can't be redone any more are forgotten, one a frame.
    void Settle() { home.application.Frames(JobManager::MAX_JOBS + 2); }

    // Adds what it does to the story. Answers how far the history has gone on: an edit, back or not at all.
    int DoAnything() {
        JobManager& history = *JobManager::Instance();
        // Of ten numbers, 0 to 2 undo, 3 and 4 redo, and the rest make a new edit. When there is
        // nothing to undo, 0 to 2 fall through to redo, and when that is empty too, to a new edit.
        const auto choice = random() % 10;
        if (choice < 3 && !history.GetUndoActions().empty()) {
            story += "undo; ";
            history.UndoJob();
            return -1;
        }
        if (choice < 5 && !history.GetRedoActions().empty()) {
            story += "redo; ";
            history.RedoJob();
            return 1;
        }
        const auto& [name, command] = AnyEdit();
        // Refused edits are told as well, since trying them has already touched the home, as a
        // drag does before it is put back.
        story += std::string(command ? "" : "refused to ") + name + "; ";
        if (!command) return 0;
        // Tells the test that keeps a list of states to drop those that could still have been
        // redone; a plain redo also answers 1 but must keep them.
        isNew = true;
        history.AddJob(command);
        return 1;
    }

    void UndoAndRedoAll() {
        Settle();
        std::vector<std::string> states;
        while (!JobManager::Instance()->GetUndoActions().empty()) {
            // Recorded before each undo, so the newest state comes first. After three edits the
            // list holds the states after the third, the second and the first.
            states.push_back(Record());
            Undo();
            EXPECT_EQ(SoundHome::Faults(), "") << "undone " << states.size();
        }
        // Goes through the list from its end, which is the order of redoing: the first redo must
        // give the state after the first edit. The size in the message tells how many are still to
        // come.
        for (; !states.empty(); states.pop_back()) {
            Redo();
            EXPECT_EQ(Record(), states.back()) << "redone up to " << states.size();
        }
    }
    void Reopen() {
        // All that is to be stored must be gathered before the scene is cleared below. Floor
        // objects without a room are handed over apart from the rooms.
        const auto project = SceneEntityData::Make();
        project->SetLocationData(Scene().GetLocations().ToList());
        project->SetObject3dDataDetached(Scene().GetAllFloorAssetsWithoutLocation().ToList());
        project->directionalLightData = Scenery::Instance().m_dirLightController->GetData();
        // Commands hold references to entities of the scene, so the history is emptied before
        // these go, and Settle gives it the frames to forget them.
        JobManager::Instance()->ResetStacks();
        Settle();
        WorldManager::Instance()->hierarchyIterator->CleanSceneHierarchy();
        home.application.Frames(2);
        bool stands = false;
        SceneEntityDataBuilder builder;
        builder.BuildSceneEntity(*ReadProjectFile(WriteProjectFile(project))).Then([&] { stands = true; });
        // The building may take several frames. The builder and the flag are locals that it still
        // uses, so the method waits here until the home stands.
        EXPECT_TRUE(home.application.Until([&] { return stands; }));
    }
    void WaitForModels() {
        home.application.Frames(30);  // ten are begun in each
        // The models count as loaded once the scene has no placeholder left.
        EXPECT_TRUE(
            home.application.Until([] { return !engine::Scene::Find<ObjectPlaceHolderController>(); }));
    }

    static inline const uint32_t STEPS = Chosen("STEPS", 30);
    std::mt19937 random{GetParam()};
    std::shared_ptr<ObjectJson> furniture = AddProduct("table", {"objeto"}),
                                lamp = AddProduct("lamp", {"techo", "iluminacion"});
    const std::vector<std::shared_ptr<ObjectJson>> forWalls{
        AddProduct("new door", {"puerta"}), AddProduct("new window", {"ventana"}),
        AddProduct("shelf", {"pared", "estanterias de pared"})};
    std::shared_ptr<ObjectVexa> box = MakeBox("cubo suelo"), wallBox = MakeBox("cubo pared");
    std::string story;
    bool isNew = false;
};

TEST_P(RandomEdits, AreTakenBackAndDoneAgain) {
    std::vector<std::string> states{Record()};  // after each edit that can still be undone or redone
    size_t now = 0;
    for (uint32_t i = 0; i < STEPS && !HasFailure(); ++i) {
        // Index of the present state. For an undo, -1 becomes the largest size_t and the sum wraps
        // round, so 3 goes to 2; a refused edit adds 0 and must therefore show the same state as
        // before.
        now += static_cast<size_t>(DoAnything());
        Settle();
        SCOPED_TRACE(story);
        EXPECT_EQ(SoundHome::Faults(), "");
        // A new edit ends what could be redone. With states 0 to 3 and now at 1, the edit makes
        // now 2, the list is cut to states 0 and 1, and the new record is added below as state 2.
        if (std::exchange(isNew, false)) states.resize(now);
        const std::string state = Record();
        if (now == states.size()) states.push_back(state);
        // Right after a new edit this compares the state with itself; it tells something after an
        // undo, a redo or a refusal.
        EXPECT_EQ(state, states[now]);
    }
}

// Whoever taps beside the home makes one wall again of those in line, which isn't an edit: all others stay
// what they were.
TEST_P(RandomEdits, LeaveTheHomeSoundWhenWallsAreStraightened) {
    // Counts from 1 so that the whole history is gone through after every tenth step: after 10, 20
    // and 30 in a usual run.
    for (uint32_t i = 1; i <= STEPS && !HasFailure(); ++i) {
        DoAnything();
        Settle();
        // In about one step of three. It goes into the story but not into the history, so no list
        // of states is kept along the way here.
        if (random() % 3 == 0) {
            story += "straighten; ";
            Straighten();
        }
        SCOPED_TRACE(story);
        EXPECT_EQ(SoundHome::Faults(), "");
        if (i % 10 == 0) UndoAndRedoAll();
    }
}

// What edits have changed looks as it does when it is built from the start.
TEST_P(RandomEdits, LookTheSameWhenTheHomeIsOpenedAgain) {
    // Nothing is checked in between; only the home that results from all steps is compared.
    for (uint32_t i = 0; i < STEPS; ++i) {
        DoAnything();
        Settle();
    }
    SCOPED_TRACE(story);
    // Both pictures of the home must be taken with all models in place, or a placeholder in one of
    // them would count as a difference.
    WaitForModels();
    const std::string record = Record();
    const ShownHome before;
    Reopen();
    WaitForModels();
    const ShownHome after;
    // Compared both ways: the first finds what was lost by reopening, the second what has been
    // added.
    EXPECT_EQ(before.Without(after), "");
    EXPECT_EQ(after.Without(before), "");
    EXPECT_EQ(Record(), record);
}

// The end isn't part of the range, so the usual seeds are 1, 2 and 3, and FROM=100 TO=900 runs 100
// to 899. Each seed runs all three tests.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomEdits, testing::Range(Chosen("FROM", 1), Chosen("TO", 4)));

}  // namespace
}  // namespace app::test
