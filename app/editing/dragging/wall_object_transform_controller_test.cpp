#include "app/editing/dragging/wall_object_transform_controller.h"

#include "app/home/scene_events.h"
#include "app/placement/test_wall_objects.h"

namespace app::test {
namespace {

using engine::Vector2;
using engine::Vector3;

class WallObjectDragTest : public WallObjectsTest {
protected:
    WallObject3dEntity& HangSelected(const char* kind, Vector3 size, WallEntity& wall, float along,
                                     float height) {
        auto& object = Hang(kind, size, wall, along, height);
        WallObjectTransformController::Instance()->SetSelectedObject(object);
        return object;
    }
    // Takes hold of a point of the home and lets go over another one.
    void Drag(Vector3 from, Vector3 to) { user.Drag(OnScreen(from), OnScreen(to)); }
};

TEST_F(WallObjectDragTest, SlidesAlongWallsAndOntoOthersInThePlan) {
    struct Case {
        const char *what, *kind;
        Vector3 from, to, expected;
        WallEntity* wall;
        Vector3 looks;  // into the wall
    };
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
        {"a picture as far as the wall itself",
         "cuadros",
         {2, 0, 3.9f},
         {3, 0, 4.08f},
         {3, 0, 3.9f},
         &far,
         {0, 0, 1}},
        {"a lamp out of the home", "cuadros", {2, 0, 3.9f}, {3, 0, 4.3f}, {3, 0, 4.1f}, &far, {0, 0, -1}},
        {"a picture to another wall", "cuadros", {2, 0, 3.9f}, {0.2f, 0, 2}, {0.1f, 0, 2}, &left, {-1, 0, 0}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        const bool isPicture = !IsOpening(one.kind);
        auto& object = HangSelected(one.kind, {1, 1, 0.1f}, far, 2, isPicture ? 1.2f : 0.0f);
        const WallPlace before = WallPlace::Of(object);
        const size_t steps = Steps();
        Drag(one.from, one.to);
        Vector3 expected = one.expected;
        if (isPicture) expected.y = 1.2f;
        EXPECT_LT(Vector3::Distance(object.Pose().Position(), expected), 0.02f) << object.Pose().Position().x;
        EXPECT_EQ(object.m_attachedWall, one.wall);
        EXPECT_EQ(object.Pose().Forward(), one.looks);
        EXPECT_EQ(Steps(), steps + 1);
        EXPECT_EQ(Openings(*one.wall), isPicture ? 0u : 1u);
        if (one.wall != &far) EXPECT_EQ(Openings(far), 0u);

        const WallPlace after = WallPlace::Of(object);
        Undo();
        EXPECT_EQ(WallPlace::Of(object), before);
        EXPECT_EQ(Openings(far), isPicture ? 0u : 1u);
        Redo();
        EXPECT_EQ(WallPlace::Of(object), after);
        object.DestroyMe();
        EXPECT_EQ(Openings(*one.wall), 0u);
    }
}

TEST_F(WallObjectDragTest, AFingerNeedNotHitItExactly) {
    home.application.device.isHandheld = true;
    const auto& door = HangSelected("puerta", {1, 2, 0.1f}, far, 2, 0);
    for (const auto& [beside, goal] : {std::pair{3.8f, 3.5f}, {4.2f, 2.0f}}) {
        Drag({door.Pose().Position().x, 0, beside}, {goal, 0, beside});
        EXPECT_NEAR(door.Pose().Position().x, goal, 0.02f) << beside;
    }
}

TEST_F(WallObjectDragTest, AShelfTakesAlongWhatStandsOnIt) {
    auto& shelf = HangSelected("estanterias", {1, 1, 0.1f}, far, 2, 1.2f);
    auto& vase = Place(AddProduct("vase", {"decoracion"}), {2.2f, 2.2f, 3.9f});
    home.application.Until([&] { return IsShown(vase); });
    const auto at = [&] { return vase.Pose().Position(); };
    Drag({2, 0, 3.9f}, {0.2f, 0, 2});
    EXPECT_EQ(shelf.m_attachedWall, &left);
    EXPECT_LT(Vector3::Distance(at(), {0.1f, 2.2f, 2.2f}), 0.02f) << at().x << " " << at().z;
    Undo();
    EXPECT_EQ(at(), (Vector3{2.2f, 2.2f, 3.9f}));

    user.Hold(OnScreen({2, 0, 3.9f}), 0.1);
    user.MoveTo(OnScreen({0.2f, 0, 2}));
    EXPECT_LT(at().x, 1);
    user.PressKey("Escape");
    user.Release();
    EXPECT_EQ(at(), (Vector3{2.2f, 2.2f, 3.9f})) << "broken off";
}

TEST_F(WallObjectDragTest, GoesBackFromWhereItCantStand) {
    Hang("ventana", {1, 1, 0.1f}, far, 4, 1);
    auto& neighbours = HangSelected("puerta", {1, 2, 0.1f}, WallOf(neighbour, 0), 2, 0);
    EXPECT_EQ(Openings(shared), 1u);
    auto& door = HangSelected("puerta", {1, 2, 0.1f}, far, 2, 0);
    const WallPlace before = WallPlace::Of(door);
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
    Drag({2, 0, 4}, {2.9f, 0, 4});
    EXPECT_NEAR(door.Pose().Position().x, 2.9f, 0.02f);
}

TEST_F(WallObjectDragTest, PicturesAlsoChangeTheirHeightInTheViewAround) {
    LookAtFarWall();
    auto& picture = HangSelected("cuadros", {1, 1, 0.1f}, far, 3, 1.2f);
    struct Case {
        Vector3 moved, expected;
    };
    for (const Case& one : std::vector<Case>{
             {{0.5f, 0.32f, 0}, {3.5f, 1.5f, 3.9f}},
             {{0.5f, 0.02f, 0}, {3.5f, 1.2f, 3.9f}},
             {{0, -1.4f, 0}, {3, 0.05f, 3.9f}},
             {{0, 5, 0}, {3, 3.2f - 1.05f, 3.9f}},
         }) {
        const Vector3 held{3.1f, 1.4f, 3.85f};
        Drag(held, held + one.moved);
        EXPECT_LT(Vector3::Distance(picture.Pose().Position(), one.expected), 0.02f)
            << one.moved.x << " " << one.moved.y << ": " << picture.Pose().Position().y;
        Undo();
    }
    auto& door = HangSelected("puerta", {1, 2, 0.1f}, far, 1.5f, 0);
    Drag({1.6f, 0.9f, 3.95f}, {1.9f, 1.9f, 3.95f});
    EXPECT_LT(Vector3::Distance(door.Pose().Position(), {1.8f, 0, 4}), 0.02f) << "doors stay on the floor";
}

TEST_F(WallObjectDragTest, TurnsDoorsToTheirOtherSideAndBack) {
    auto& door = HangSelected("puerta", {1, 2, 0.1f}, far, 2, 0);
    SceneEvents::Trigger_RotateWallAsset();
    EXPECT_EQ(door.Pose().Forward(), Vector3::Back());
    EXPECT_FALSE(door.isInFrontFaceOfWall);
    EXPECT_EQ(Openings(far), 1u);
    Undo();
    EXPECT_EQ(door.Pose().Forward(), Vector3::Forward());
    EXPECT_TRUE(door.isInFrontFaceOfWall);
}

TEST_F(WallObjectDragTest, LeavesNoStepWhenNothingHasChanged) {
    auto& door = HangSelected("puerta", {1, 2, 0.1f}, far, 2, 0);
    const Vector2 at = OnScreen(door.Pose().Position());
    user.TapAt(at);
    user.Hold(at, 0.1);
    user.MoveTo(at + Vector2{80, 0});
    EXPECT_GT(door.Pose().Position().x, 2.1f);
    user.MoveTo(at);
    user.Release();
    EXPECT_EQ(Steps(), 0u);
}

}  // namespace
}  // namespace app::test
