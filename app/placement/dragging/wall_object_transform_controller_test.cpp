/*
 * Drags doors, windows and pictures with a simulated pointer and checks where they come to rest,
 * which wall holds them, how many openings that wall has and what the undo history keeps. The
 * fixture lays out two rooms and serves one box as the model. Hang puts a product on a wall and
 * selects it, and Drag turns two points of the home into a press and a release on the screen. The
 * tests cover sliding, refused places, heights, turning round and a drag that ends where it began.
 */
#include "app/placement/dragging/wall_object_transform_controller.h"

#include "app/commands/job_manager.h"
#include "app/core/texts/location_controller.h"
#include "app/editing/edition_manager.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/rooms/joining/wall_merged_entity_component.h"
#include "app/scene/scene_events.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/test_products.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "headless/robot.h"

namespace app::test {
namespace {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

// Two rooms side by side, six metres long and four deep, seen from above.
class WallObjectDragTest : public ProductsTest {
protected:
    WallObjectDragTest() {
        // A metre wide and high, and a tenth of that deep.
        const std::string box =
            "v -.5 0 -.05\nv .5 0 -.05\nv .5 0 .05\nv -.5 0 .05\nv -.5 1 -.05\nv .5 1 -.05\nv .5 1 .05\n"
            "v -.5 1 .05\nf 1 2 3 4\nf 1 5 6 2\nf 2 6 7 3\nf 3 7 8 4\nf 4 8 5 1\nf 8 7 6 5\n";
        server.files["model"] = {box.begin(), box.end()};
        MakeScenery();
        EditionManager::Instance();
        home.application.Frames(2);
    }

    // A running number keeps the ids apart. Kinds other than doors and windows are filed under
    // "pared", and metres become millimetres: 0.1 is stored as 100.
    std::shared_ptr<ObjectJson> Product(const char* kind, Vector3 size) {
        const auto product = AddProduct(std::to_string(++products), {OpensKind(kind) ? kind : "pared", kind});
        product->info.dimensions = product->info.newDimensions = {
            .height = size.y * 1000, .length = size.x * 1000, .width = size.z * 1000};
        return product;
    }
    static bool OpensKind(std::string_view kind) { return kind == "puerta" || kind == "ventana"; }

    // On the front of the wall, so far from its start.
    WallObject3dEntity& Hang(const char* kind, Vector3 size, WallEntity& wall, float along, float height) {
        const Vector3 normal = wall.GetWallNormal(true);
        Vector3 place = wall.m_startVertex->GetPosition() + wall.GetWallDirection() * along;
        // Doors and windows sit in the middle of the wall, anything else on its face, half a
        // thickness further out.
        if (!OpensKind(kind)) place += normal * wall.halfWidth;
        place.y = height;
        auto& object = WallObject3dEntityBuilder().InstantiateAsset3dEntity(
            Product(kind, size), place, Quaternion::LookRotation(-normal), wall);
        wall.GetWallAssets().AddObjectToWall(object);
        // The model has to be on show before a pointer can take hold of it.
        home.application.Until([&] { return IsShown(object); });
        WallObjectTransformController::Instance()->SetSelectedObject(object);
        return object;
    }

    // Takes hold of a point of the home and lets go over another one.
    void Drag(Vector3 from, Vector3 to) {
        // Uses the camera of the moment, so a test that wants another view must set it before
        // dragging.
        const auto& camera = *engine::Camera::Main();
        const Vector3 start = camera.WorldToScreen(from), end = camera.WorldToScreen(to);
        user.Drag({start.x, start.y}, {end.x, end.y});
    }
    // From the middle of the near wall, at eye level.
    void LookAtFarWall() {
        auto& cameras = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
        cameras.SetMode(cameras.orbitController.get(), false, false);
        home.application.Frames(2);
        cameras.PlaceCamera({{3, 1.6f, 0.2f}, {}});
    }
    void Undo() {
        home.application.Frames(2);
        JobManager::Instance()->UndoJob();
        home.application.Frames(2);
    }
    static size_t Openings(const WallEntity& wall) { return wall.GetWallAssets().GetOpenings().size(); }
    static size_t Steps() { return JobManager::Instance()->GetUndoActions().size(); }

    headless::Robot user{home.application};
    Location& room = home.Rectangle(0, 0, 6, 4);
    Location& neighbour = home.Rectangle(6, 0, 6, 4);
    // Wall 0 lies at x = 0, wall 1 at z = 4 and wall 2 at x = 6, where wall 0 of the neighbour
    // lies too.
    WallEntity &left = WallOf(room, 0), &far = WallOf(room, 1), &shared = WallOf(room, 2);
    int products = 0;
};

TEST_F(WallObjectDragTest, SlidesAlongWallsAndOntoOthersInThePlan) {
    struct Case {
        const char *what, *kind;
        Vector3 from, to, expected;
        WallEntity* wall;
        Vector3 looks;  // into the wall
    };
    // Each object starts 2 m along the far wall. Held at its edge, the door is gripped 0.4 left of
    // its middle, so letting go at 3.1 puts the middle at 3.5. At the end of the wall it stops at
    // 5.44, its own edge 0.06 short of the corner. Let go at z = 4.3, beyond the wall, it turns to
    // look the other way. The picture rests 0.1 in front of a wall's middle line.
    const std::vector<Case> cases{
        {"a door along its wall", "puerta", {2, 0, 4}, {3.5f, 0, 3.9f}, {3.5f, 0, 4}, &far, {0, 0, 1}},
        {"held at its edge", "puerta", {1.6f, 0, 4}, {3.1f, 0, 4}, {3.5f, 0, 4}, &far, {0, 0, 1}},
        {"to the end of its wall", "puerta", {2, 0, 4}, {5.9f, 0, 4}, {5.44f, 0, 4}, &far, {0, 0, 1}},
        {"to its other side", "puerta", {2, 0, 4}, {2.5f, 0, 4.3f}, {2.5f, 0, 4}, &far, {0, 0, -1}},
        {"to another wall", "puerta", {2, 0, 4}, {0.1f, 0, 2}, {0, 0, 2}, &left, {-1, 0, 0}},
        {"into the next room",
         "ventana",
         {2, 0, 4},
         {6.2f, 0, 2},
         {6, 0, 2},
         &WallOf(neighbour, 0),
         {-1, 0, 0}},
        {"a picture to another wall", "cuadros", {2, 0, 3.9f}, {0.2f, 0, 2}, {0.1f, 0, 2}, &left, {-1, 0, 0}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        const bool isPicture = !OpensKind(one.kind);
        auto& object = Hang(one.kind, {1, 1, 0.1f}, far, 2, isPicture ? 1.2f : 0.0f);
        const WallPlace before = WallPlace::Of(object);
        // Counted afresh for each case, because the history goes on growing through the loop.
        const size_t steps = Steps();
        Drag(one.from, one.to);
        Vector3 expected = one.expected;
        // Seen from above, a drag tells nothing about height, so the picture keeps the one it was
        // hung at.
        if (isPicture) expected.y = 1.2f;
        EXPECT_LT(Vector3::Distance(object.Pose().Position(), expected), 0.02f) << object.Pose().Position().x;
        EXPECT_EQ(object.m_attachedWall, one.wall);
        EXPECT_EQ(object.Pose().Forward(), one.looks);
        // A whole drag makes one step, however many moves it took.
        EXPECT_EQ(Steps(), steps + 1);
        // Pictures cut no opening; that of a door or window goes with it to the new wall.
        EXPECT_EQ(Openings(*one.wall), isPicture ? 0u : 1u);
        if (one.wall != &far) EXPECT_EQ(Openings(far), 0u);

        const WallPlace after = WallPlace::Of(object);
        Undo();
        EXPECT_EQ(WallPlace::Of(object), before);
        EXPECT_EQ(Openings(far), isPicture ? 0u : 1u);
        JobManager::Instance()->RedoJob();
        home.application.Frames();
        EXPECT_EQ(WallPlace::Of(object), after);
        // Clears the wall for the next case, and shows that the opening goes with its object.
        object.DestroyMe();
        EXPECT_EQ(Openings(*one.wall), 0u);
    }
}

TEST_F(WallObjectDragTest, GoesBackFromWhereItCantStand) {
    Hang("ventana", {1, 1, 0.1f}, far, 4, 1);
    LocationController texts([](auto) {});
    texts.ProcessCurrentLocations("id,english\nHINT_24,It runs into another one\n");
    auto& neighbours = Hang("puerta", {1, 2, 0.1f}, WallOf(neighbour, 0), 2, 0);
    // Hung from the neighbour's side, the door opens this room's wall in the same place as well.
    EXPECT_EQ(Openings(shared), 1u);
    auto& door = Hang("puerta", {1, 2, 0.1f}, far, 2, 0);
    const WallPlace before = WallPlace::Of(door);
    // The window covers 3.5 to 4.5 of the far wall, and a door let go at 3.6 would take 3.1 to
    // 4.1. The second place is on the shared wall, where the neighbour's door covers 1.5 to 2.5
    // and this one would reach from 1.7 to 2.7.
    for (const Vector3 over : {Vector3{3.6f, 0, 4}, Vector3{5.8f, 0, 2.2f}}) {
        Drag({2, 0, 4}, over);
        EXPECT_EQ(WallPlace::Of(door), before);
        EXPECT_TRUE(user.Sees("It runs into another one"));
        home.application.Seconds(4);
    }
    EXPECT_EQ(Steps(), 0u);
    EXPECT_EQ(Openings(far), 2u);
    EXPECT_EQ(Openings(shared), 1u);
    // Where it just fits.
    neighbours.DestroyMe();
    // The door then covers 2.4 to 3.4, a tenth of a metre short of the window.
    Drag({2, 0, 4}, {2.9f, 0, 4});
    EXPECT_NEAR(door.Pose().Position().x, 2.9f, 0.02f);
}

TEST_F(WallObjectDragTest, PicturesAlsoChangeTheirHeightInTheViewAround) {
    LookAtFarWall();
    auto& picture = Hang("cuadros", {1, 1, 0.1f}, far, 3, 1.2f);
    struct Case {
        Vector3 moved, expected;
    };
    // Heights settle on nearby values: 1.2 + 0.32 comes to rest at 1.5, and 1.2 + 0.02 falls back
    // to 1.2. Pulled too far down, the picture stops at 0.05; pulled too far up, its top edge
    // stops 0.05 below 3.2.
    for (const Case& one : std::vector<Case>{
             {{0.5f, 0.32f, 0}, {3.5f, 1.5f, 3.9f}},
             {{0.5f, 0.02f, 0}, {3.5f, 1.2f, 3.9f}},
             {{0, -1.4f, 0}, {3, 0.05f, 3.9f}},
             {{0, 5, 0}, {3, 3.2f - 1.05f, 3.9f}},
         }) {
        // On the front of the picture: it hangs at z = 3.9 and is 0.1 deep, so its face is at
        // 3.85.
        const Vector3 held{3.1f, 1.4f, 3.85f};
        Drag(held, held + one.moved);
        EXPECT_LT(Vector3::Distance(picture.Pose().Position(), one.expected), 0.02f)
            << one.moved.x << " " << one.moved.y << ": " << picture.Pose().Position().y;
        // Puts the picture back to x = 3 and height 1.2, from which the next case is reckoned.
        Undo();
    }
    auto& door = Hang("puerta", {1, 2, 0.1f}, far, 1.5f, 0);
    // The pointer goes 0.3 along and 1 m up; the door follows the first alone, from 1.5 to 1.8.
    Drag({1.6f, 0.9f, 3.95f}, {1.9f, 1.9f, 3.95f});
    EXPECT_LT(Vector3::Distance(door.Pose().Position(), {1.8f, 0, 4}), 0.02f) << "doors stay on the floor";
}

TEST_F(WallObjectDragTest, TurnsDoorsToTheirOtherSideAndBack) {
    auto& door = Hang("puerta", {1, 2, 0.1f}, far, 2, 0);
    // Names no object: it acts on the door that Hang has selected.
    SceneEvents::Trigger_RotateWallAsset();
    EXPECT_EQ(door.Pose().Forward(), Vector3::Back());
    EXPECT_FALSE(door.isInFrontFaceOfWall);
    EXPECT_EQ(Openings(far), 1u);
    Undo();
    EXPECT_EQ(door.Pose().Forward(), Vector3::Forward());
    EXPECT_TRUE(door.isInFrontFaceOfWall);
}

TEST_F(WallObjectDragTest, LeavesNoStepWhenNothingHasChanged) {
    auto& door = Hang("puerta", {1, 2, 0.1f}, far, 2, 0);
    const Vector3 place = engine::Camera::Main()->WorldToScreen(door.Pose().Position());
    const Vector2 at{place.x, place.y};
    user.TapAt(at);
    user.Hold(at, 0.1);
    user.MoveTo(at + Vector2{80, 0});
    // Shows that the door really moved in between; without this, a door that never followed the
    // pointer would pass the test as well.
    EXPECT_GT(door.Pose().Position().x, 2.1f);
    user.MoveTo(at);
    user.Release();
    EXPECT_EQ(Steps(), 0u);
}

}  // namespace
}  // namespace app::test
