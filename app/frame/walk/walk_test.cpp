// Walking through the home, from the button on the camera bar to the way back.
#include "app/core/broker_event_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/frame/bars/camera_bar.h"
#include "app/frame/walk/virtual_joystick.h"
#include "app/frame/walk/walk_mode_ui.h"
#include "app/home/test_products.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "headless/robot.h"

namespace app::test {
namespace {

using engine::Vector2;
using engine::Vector3;

// Two rooms side by side, each six metres long and four deep; the wall between them is at x = 6.
class WalkTest : public ProductsTest {
protected:
    WalkTest() {
        PopupManager::isAnyPopupOpened = false;  // by an application before this one
        CameraBarComponent::Make(engine::Canvas::Make("Bars"));
        engine::Canvas::Make("Walk").Add<WalkModeUI>();
        home.application.Frames(2);
    }

    void Press(const char* key, double seconds) {
        home.application.engine.Receive(engine::KeyEvent{key, true, false});
        home.application.Seconds(seconds);
        home.application.engine.Receive(engine::KeyEvent{key, false, false});
        home.application.Frames();
    }
    // Stands there, looking along x.
    void StandAt(float x, float z) {
        camera.fpsController->StartWalk({{x, 1.7f, z}, engine::Quaternion::Euler(0, 90, 0)});
        home.application.Seconds(1);
    }
    void DropFigureAt(Vector3 floor) {
        const Vector3 place = engine::Camera::Main()->WorldToScreen(floor);
        user.tool = engine::PointerEvent::Tool::Mouse;
        user.Drag(user.PlaceOf("Paseo"), {place.x, place.y});
        home.application.Seconds(1);
    }
    bool IsWalking() const { return camera.currentMode == camera.fpsController.get(); }
    Vector3 Eye() const { return camera.Pose().Position(); }

    SceneCameraManager& camera = MakeScenery();
    Location& left = Home::Rectangle(0, 0, 6, 4);
    Location& right = Home::Rectangle(6, 0, 6, 4);
    headless::Robot user{home.application};
};

MATCHER_P(IsNear, place, "") {
    return Vector3::Distance(arg, place) < 0.05f;
}

TEST_F(WalkTest, BeginsWhereTheFigureIsDroppedAndLeadsBack) {
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(camera.panController.get()),
                                  static_cast<CameraBaseState*>(camera.orbitController.get())}) {
        camera.SetMode(view, false, false);
        camera.ResetCamera();
        home.application.Seconds(1);
        const Vector3 before = Eye();
        const engine::Matrix4 seen = engine::Camera::Main()->Projection();
        DropFigureAt({2, 0, 1});
        ASSERT_TRUE(IsWalking());
        EXPECT_THAT(Eye(), IsNear(Vector3{2, 1.7f, 1}));
        EXPECT_FALSE(user.Sees("3D"));
        user.Tap("Salir del paseo");
        home.application.Seconds(1);
        EXPECT_EQ(camera.currentMode, view);
        EXPECT_THAT(Eye(), IsNear(before));
        EXPECT_EQ(engine::Camera::Main()->Projection(), seen);
        EXPECT_TRUE(user.Sees("3D"));
    }
}

TEST_F(WalkTest, EscapeLeavesOneThingAtATime) {
    StandAt(3, 2);
    int closed = 0;
    UIEvents::Trigger_PanelShown(PanelContainer::SIDE, PanelType::ENVIRONMENT);
    UIEvents::OnAnimClosePanel.Add(&left, [&](PanelContainer container) {
        if (container == PanelContainer::SIDE) ++closed;
        UIEvents::Trigger_PanelShown(container, PanelType::NONE);
    });
    user.PressKey("Escape");
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(IsWalking());
    user.PressKey("Escape");
    home.application.Seconds(1);
    EXPECT_FALSE(IsWalking());

    const auto isUsed = [&] {
        home.application.engine.Receive(engine::KeyEvent{"Escape", true, false});
        home.application.Frames();
        const bool isLeft = engine::Input::WasPressed("Escape");
        home.application.engine.Receive(engine::KeyEvent{"Escape", false, false});
        return !isLeft;
    };
    EXPECT_FALSE(isUsed()) << "there is nothing to leave";
    user.Tap("Paseo");
    EXPECT_TRUE(isUsed()) << "the view is on its way";
}

TEST_F(WalkTest, LeavesOpenOnlyThePanelsThatItOffers) {
    const auto opened = [&](PanelContainer container, PanelType type) {
        bool isOpen = true;
        UIEvents::OnAnimClosePanel.Add(&left, [&](PanelContainer closed) { isOpen &= closed != container; });
        camera.fpsController->StartWalk({{3, 1.7f, 2}, {}});
        UIEvents::Trigger_PanelShown(container, type);  // on the way there
        home.application.Seconds(1);
        UIEvents::OnAnimClosePanel.RemoveAll(&left);
        user.Tap("Salir del paseo");
        home.application.Seconds(1);
        return isOpen;
    };
    EXPECT_FALSE(opened(PanelContainer::SIDE, PanelType::ASSETS));
    EXPECT_TRUE(opened(PanelContainer::SIDE, PanelType::ENVIRONMENT));
    EXPECT_FALSE(opened(PanelContainer::TOP, PanelType::BUY_CART));
}

TEST_F(WalkTest, HasRoomForItsButtonsBesideAPanelOnATablet) {
    home.application.display.shape = {{820, 1180}, {0, 0, 820, 1180}, 1};
    StandAt(3, 2);
    for (const PanelType shown : {PanelType::NONE, PanelType::ENVIRONMENT}) {
        UIEvents::Trigger_PanelShown(PanelContainer::SIDE, shown);
        home.application.Frames(2);
        for (const char* name : {"Ambiente", "Altura", "0,5x"}) EXPECT_TRUE(user.CanUse(name)) << name;
    }
}

TEST_F(WalkTest, BeginsOnlyWhereSomebodyCanStand) {
    for (const auto& [x, canStand] : {std::pair{-1.0f, false}, {0.1f, false}, {0.25f, true}}) {
        DropFigureAt({x, 0, 2});
        EXPECT_EQ(IsWalking(), canStand) << x;
    }
}

TEST_F(WalkTest, BeginsWithALookAcrossTheFurnishedRoom) {
    const Vector3 table{8, 0, 1}, shelf{11.5f, 0, 2};
    for (const Vector3 place : {table, shelf}) Place(AddProduct("table", {"objeto"}), place);
    home.application.Frames(5);
    user.Tap("Paseo");
    home.application.Seconds(1);
    EXPECT_TRUE(IsWalking());
    EXPECT_GT(Eye().x, 6) << "not in the empty room";
    for (const Vector3 place : {table, shelf}) {
        const Vector3 way = Vector3{place.x, 1, place.z} - Eye();
        EXPECT_LT(Vector3::Angle(camera.Pose().Forward(), way), 35) << place.x;
        EXPECT_GT(Vector3::Distance(Eye(), {place.x, Eye().y, place.z}), 1) << "nobody stands on a table";
    }
}

TEST_F(WalkTest, BeginsAnewInAnotherHome) {
    const auto walk = [&] {
        user.Tap("Paseo");
        home.application.Seconds(1);
        const Vector3 eye = Eye();
        user.Tap("Salir del paseo");
        home.application.Seconds(1);
        return eye;
    };
    const Vector3 first = walk();
    StandAt(9, 1);
    user.Tap("Salir del paseo");
    home.application.Seconds(1);
    EXPECT_THAT(walk(), IsNear(Vector3{9, 1.7f, 1}));
    BrokerEventManager::editorModeOnEvent.Raise();
    EXPECT_THAT(walk(), IsNear(first));
}

TEST_F(WalkTest, LetsGoOfWhatIsSelectedWhenAPanelOpens) {
    Object3dEntity& table = Place(AddProduct("table", {"objeto"}), {4, 0, 1});
    StandAt(2, 2);
    const PickerMode& picker = *EditionManager::Instance()->m_pickerMode;
    EditionManager::Instance()->m_pickerMode->Pick(table.Owner());
    EXPECT_TRUE(picker.GetSelectedEntity());
    user.Tap("Ambiente");
    EXPECT_FALSE(picker.GetSelectedEntity());
}

TEST_F(WalkTest, LooksAroundByDragging) {
    StandAt(3, 2);
    user.Drag({700, 400}, {800, 400});
    EXPECT_NEAR(camera.Pose().EulerAngles().y, 80, 0.1f) << "a touched picture follows the finger";
    for (const auto& [to, pitch] : {std::pair{850.0f, 89.0f}, {50.0f, 300.0f}}) {
        for (int i = 0; i < 3; ++i) user.Drag({400, 900 - to}, {400, to});
        EXPECT_NEAR(camera.Pose().EulerAngles().x, pitch, 0.1f);
    }
    EXPECT_THAT(Eye(), IsNear(Vector3{3, 1.7f, 2}));
}

TEST_F(WalkTest, WalksUntilAWallIsInTheWay) {
    StandAt(3, 2);
    Press("KeyW", 0.5);
    EXPECT_NEAR(Eye().x, 4.5f, 0.1f);
    Press("ArrowUp", 3);
    EXPECT_NEAR(Eye().x, 5.45f, 0.06f);
    Press("ArrowLeft", 3);
    EXPECT_NEAR(Eye().z, 3.45f, 0.06f);
    Press("KeyS", 0.5);
    EXPECT_NEAR(Eye().x, 3.95f, 0.1f);
}

TEST_F(WalkTest, GoesThroughDoorsIntoOtherRoomsOnly) {
    const auto door = AddProduct("door", {"Puertas de paso"});
    const auto window = AddProduct("window", {"ventana"});
    auto& inner = Hang(door, WallOf(left, 2), {5.95f, 0, 1});
    auto& outer = Hang(door, WallOf(right, 2), {11.95f, 0, 1});
    auto& pane = Hang(window, WallOf(left, 2), {5.95f, 0.3f, 3});
    ASSERT_TRUE(home.application.Until([&] { return IsShown(inner) && IsShown(outer) && IsShown(pane); }));
    StandAt(3, 3);
    Press("KeyW", 2);
    EXPECT_LT(Eye().x, 5.6f) << "a window";
    user.Tap("Salir del paseo");
    home.application.Seconds(1);
    StandAt(3, 1);
    Press("KeyW", 2);
    EXPECT_NEAR(Eye().x, 9, 0.2f) << "the door between the rooms";
    Press("KeyW", 2);
    EXPECT_LT(Eye().x, 11.6f) << "the door to the street";
}

TEST_F(WalkTest, PassesFurnitureThatStandsFree) {
    const auto shelf = AddProduct("shelf", {"Estanterías"});
    auto& free = Place(shelf, {3, 0, 1});
    auto& against = Place(shelf, {5.6f, 0, 1});
    ASSERT_TRUE(home.application.Until([&] { return IsShown(free) && IsShown(against); }));
    StandAt(1, 1);
    Press("KeyW", 3);
    EXPECT_NEAR(Eye().x, 4.6f, 0.06f);
}

TEST_F(WalkTest, KeepsTheHeightOfTheEyes) {
    StandAt(3, 2);
    EXPECT_TRUE(user.Sees("1,70 m"));
    engine::Slider& slider = *engine::Scene::Find<WalkModeUI>()->Owner().GetBelow<engine::Slider>();
    slider.SetValue(2.354f);
    EXPECT_FLOAT_EQ(Eye().y, 2.35f);
    EXPECT_TRUE(user.Sees("2,35 m"));
    user.Tap("Salir del paseo");
    home.application.Seconds(1);
    user.Tap("Paseo");
    home.application.Seconds(1);
    EXPECT_THAT(Eye(), IsNear(Vector3{3, 2.35f, 2}));
}

TEST_F(WalkTest, FollowsTheJoystick) {
    StandAt(3, 2);
    const Vector2 middle{84, 84};
    user.Hold(middle + Vector2{0, 30}, 0.5);
    EXPECT_NEAR(Eye().x, 4.5f, 0.1f);
    user.Release();
    const Vector3 released = Eye();
    home.application.Seconds(0.5);
    EXPECT_EQ(Eye(), released);

    user.Hold(middle + Vector2{0, -30}, 0.2);
    engine::Scene::Find<VirtualJoystick>()->Owner().SetActive(false);
    home.application.Frames(2);
    const Vector3 hidden = Eye();
    home.application.Seconds(0.5);
    EXPECT_EQ(Eye(), hidden) << "it has gone from under the finger";
}

}  // namespace
}  // namespace app::test
