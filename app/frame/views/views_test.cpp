// The ways to look at a home that put their own controls in place of the bars.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/frame/bars/camera_bar.h"
#include "app/frame/views/camera_shutter_effect.h"
#include "app/frame/views/show_360_mode_ui.h"
#include "app/frame/walk/walk_mode_ui.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/static_resources.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/free_view.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/image_360_viewer_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/show_360_camera_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/mesh_renderer.h"
#include "headless/robot.h"

namespace app::test {
namespace {

using engine::Vector3;

// Puts the bars, walk, presentation and shutter on canvases of their own around a real camera,
// then gives them two frames before a test begins.
class ViewsTest : public testing::Test {
protected:
    ViewsTest() {
        PopupManager::isAnyPopupOpened = false;  // by an application before this one
        CameraBarComponent::Make(engine::Canvas::Make("Bars"));
        engine::Canvas::Make("Walk").Add<WalkModeUI>();
        engine::Canvas::Make("Presentation").Add<Show360ModeUI>();
        engine::Canvas::Make("Shutter").Add<CameraShutterEffect>();
        home.application.Frames(2);
    }

    float Direction() const { return camera.Pose().EulerAngles().y; }
    // How far the view turns in a second.
    float Turning() {
        const float before = Direction();
        home.application.Seconds(1);
        // Adding 360 before the remainder handles the step past north: from 350 to 10 degrees
        // gives 20, not -340. A turn backwards by 5 would show as 355.
        return std::fmod(Direction() - before + 360, 360);
    }
    // Counts the cameras found in the scene, which tells whether the two eyes exist beside the
    // main one.
    static size_t Shown() {
        const auto cameras = engine::Scene::FindAll<engine::Camera>();
        return cameras.size();
    }

    Home home;
    SceneCameraManager& camera = MakeScenery();
    engine::Camera& lens = *camera.Get<engine::Camera>();
    headless::Robot user{home.application};
};

// --- All around ---

TEST_F(ViewsTest, GoesRoundTheHomeByItselfUntilPeopleLookOnFromThere) {
    Home::Rectangle(0, 0, 6, 4);
    user.Tap("360°");
    EXPECT_FALSE(user.Sees("2D"));
    // Lets the camera arrive first, so that its approach isn't measured as turning.
    home.application.Seconds(1);
    // The slider starts at 0.4 between 3 and 50 degrees a second: 3 + 0.4 * 47 = 21.8. Changing
    // speedStartValue or either end changes this number.
    EXPECT_NEAR(Turning(), 21.8f, 0.1f);
    user.Tap("Pausa");
    EXPECT_EQ(Turning(), 0);
    user.Tap("Continuar");
    engine::Slider& speed = *engine::Scene::Find<Show360ModeUI>()->Owner().GetBelow<engine::Slider>();
    for (const auto& [share, degrees] : {std::pair{0.0f, 3.0f}, {1.0f, 50.0f}}) {
        speed.SetValue(share);
        EXPECT_NEAR(Turning(), degrees, 0.1f);
    }
    const Vector3 reached = camera.Pose().Position();
    user.Tap("Salir");
    home.application.Seconds(1);
    EXPECT_EQ(camera.currentMode, camera.orbitController.get());
    // The 3D view has to go on from about where the presentation stood, not from where it was
    // entered.
    EXPECT_LT(Vector3::Distance(camera.Pose().Position(), reached), 1);
    EXPECT_TRUE(user.Sees("2D"));
}

TEST_F(ViewsTest, ShowsTheHomeAboveTheControlsAlsoInALowWindow) {
    // A window 390 high leaves little room above the controls, which makes it the hard case for
    // framing the home.
    home.application.display.shape = {{844, 390}, {0, 0, 844, 390}, 1};
    Home::Rectangle(0, 0, 6, 4);
    user.Tap("360°");
    home.application.Seconds(1.5);
    // Screen heights grow upwards here, so a floor corner above the free area's bottom edge isn't
    // hidden behind the controls.
    for (const Vector3 corner : {Vector3{0, 0, 0}, {6, 0, 0}, {0, 0, 4}, {6, 0, 4}})
        EXPECT_GT(lens.WorldToScreen(corner).y, FreeView::OnScreen().Bottom());
}

TEST_F(ViewsTest, StaysPausedWhenThatIsPressedOnTheWay) {
    Home::Rectangle(0, 0, 6, 4);
    user.Tap("360°");
    // Pressed right after the start, while the camera is still moving there. Arriving must not set
    // the turning going again.
    user.Tap("Pausa");
    home.application.Seconds(1);
    EXPECT_EQ(Turning(), 0);
}

TEST_F(ViewsTest, SeesTheWholeHomeFromAllSidesWhereverItStandsAndTheCameraWas) {
    for (const float x : {-10.0f, -1.0f, 5.0f}) {  // the middle is at -7, 2 and 8
        Location& room = Home::Rectangle(x, 0, 6, 4);
        // One start is straight above the middle of the room, the other outside it and to one
        // side, so the result can't depend on a convenient starting direction.
        for (const Vector3 before : {Vector3{x + 3, 12.5f, 2}, {x - 6, 10, -6}}) {
            camera.Pose().SetPosition(before);
            camera.SetMode(camera.show360Controller.get(), false, false);
            // Read without running a frame in between, so the mode must place the camera at once
            // when it is set this way.
            const Vector3 toMiddle = Vector3{x + 3, 1, 2} - camera.Pose().Position();
            // The middle is taken at height 1, so this asks for a camera higher than 3.
            EXPECT_LT(toMiddle.y, -2) << "from above";
            EXPECT_LT(Vector3::Angle(toMiddle, camera.Pose().Forward()), 10);
            // Six turns of 60 degrees make a full round about the middle of the room.
            for (int turn = 0; turn < 6; ++turn) {
                camera.Pose().RotateAround({x + 3, 1, 2}, Vector3::Up(), 60);
                for (const Vector3 corner :
                     {Vector3{x, 0, 0}, {x + 6, 0, 0}, {x, 0, 4}, {x + 6, 2.5f, 4}, {x, 2.5f, 0}})
                    EXPECT_TRUE(lens.Sees({corner, corner}));
            }
            // Leaves the presentation, so that the next pass enters it afresh from its own
            // starting place.
            camera.SetMode(camera.panController.get(), false, false);
        }
        // Without this the earlier rooms would stay, and the home would have a different middle
        // and size in the next pass.
        engine::Scene::DestroyNow(&room.Owner());
    }
}

// --- Pictures ---

TEST_F(ViewsTest, ShowsNothingButThePictureOfAllDirections) {
    Home::Rectangle(0, 0, 6, 4);
    const engine::SceneObject& sphere = StaticResources::Instance()->sphere360ImageViewer->Owner();
    // The casts give both entries one type, which the braced list needs.
    for (CameraBaseState* before : {static_cast<CameraBaseState*>(camera.panController.get()),
                                    static_cast<CameraBaseState*>(camera.orbitController.get())}) {
        camera.SetMode(before, false, false);
        home.application.Frames(2);
        // Noted before the picture opens, to check at the end that closing it brings back exactly
        // these layers.
        const uint32_t layers = lens.Layers();
        camera.SetMode(camera.image360ViewerCameraController.get(), false, false);
        home.application.Frames();
        // Apart from the UI, the lens may draw the sphere's layer and nothing else, so that the
        // home can't show through the picture.
        EXPECT_EQ(lens.Layers() & ~engine::Layers::Mask({"UI"}), 1u << sphere.Layer());
        EXPECT_TRUE(sphere.IsActive());
        EXPECT_EQ(lens.FocalLength(), 14);
        EXPECT_EQ(camera.Pose().Forward(), Vector3::Forward());

        user.Drag({700, 400}, {800, 500});
        EXPECT_NE(camera.Pose().Forward(), Vector3::Forward());
        // Dragging looks around from the sphere's centre; moving off it would distort the picture.
        EXPECT_EQ(camera.Pose().Position(), sphere.pose.Position());

        camera.SetPreviousModeOpened(false, false);
        home.application.Frames();
        EXPECT_EQ(camera.currentMode, before);
        EXPECT_EQ(lens.Layers(), layers);
        EXPECT_FALSE(sphere.IsActive());
    }
}

TEST_F(ViewsTest, ReturnsFromAPictureToTheWalkAndFromThereToTheViewBeforeIt) {
    Home::Rectangle(0, 0, 6, 4);
    user.Tap("Paseo");
    home.application.Seconds(1);
    const Vector3 place = camera.Pose().Position();
    camera.SetMode(camera.image360ViewerCameraController.get(), false, false);
    home.application.Frames();
    camera.SetPreviousModeOpened(false, false);
    home.application.Frames();
    // Compared exactly: the walk must resume at the very spot, not at a new starting point.
    EXPECT_EQ(camera.Pose().Position(), place);
    user.Tap("Salir del paseo");
    home.application.Seconds(1);
    // The picture was opened from the walk, yet must not replace the plan view as the one to which
    // the walk returns.
    EXPECT_EQ(camera.currentMode, camera.panController.get());
}

TEST_F(ViewsTest, FlashesWhenAPictureIsTaken) {
    // The flash is inactive until a picture is taken, so the search has to include inactive
    // objects.
    const auto& flash = *engine::Scene::Find<CameraShutterEffect>()->Owner().GetBelow<engine::Image>(
        engine::Inactive::Include);
    UIEvents::Trigger_CameraShutter();
    // Fading in takes 0.1 seconds, so the flash is near its brightest now. The further 0.15
    // seconds cover the 0.1 of fading out with some to spare.
    home.application.Seconds(0.1);
    EXPECT_GT(flash.Opacity(), 0.8f);
    EXPECT_TRUE(user.CanUse("2D")) << "it is in nobody's way";
    home.application.Seconds(0.15);
    EXPECT_FALSE(flash.IsActive());
}

TEST_F(ViewsTest, ShowsTheWalkToTwoEyes) {
    Home::Rectangle(0, 0, 6, 4);
    user.PressKey("Digit2");
    EXPECT_EQ(Shown(), 1u) << "nobody walks";
    user.Tap("Paseo");
    home.application.Seconds(1);
    user.PressKey("Digit2");
    home.application.Frames();
    // The main camera and one for each eye.
    EXPECT_EQ(Shown(), 3u);
    const auto eyes = engine::Scene::FindAll<engine::Camera>();
    // At a distance of 100 the gap between the eyes hardly shifts the point, so both see it in the
    // middle of their half.
    const Vector3 ahead = camera.Pose().Position() + camera.Pose().Forward() * 100;
    // The same thing far ahead lies in the middle of either half.
    EXPECT_NEAR(eyes[1]->WorldToScreen(ahead).x, 360, 1);
    // The halves of a screen 1440 wide have their middles at 360 and 1080.
    EXPECT_NEAR(eyes[2]->WorldToScreen(ahead).x, 1080, 1);
    EXPECT_EQ(engine::Camera::Main(), &lens) << "the others are only for the eyes";
    user.PressKey("Digit1");
    EXPECT_EQ(Shown(), 1u);
    // The walk is left with both eyes still on, which has to remove their cameras as well.
    user.PressKey("Digit2");
    user.Tap("Salir del paseo");
    home.application.Seconds(1);
    EXPECT_EQ(Shown(), 1u);
}

// --- From one to the next ---

TEST_F(ViewsTest, ArrivesWhereItWasSentHoweverOftenPeoplePress) {
    Home::Rectangle(0, 0, 6, 4);
    const std::map<CameraButtonAction, CameraBaseState*> views{
        {CameraButtonAction::TwoDimensions, camera.panController.get()},
        {CameraButtonAction::ThreeDimensions, camera.orbitController.get()},
        {CameraButtonAction::WalkMode, camera.fpsController.get()},
        {CameraButtonAction::show360, camera.show360Controller.get()}};
    for (const auto& [from, fromMode] : views) {
        // Includes going from a view to itself, where the repeated presses must not leave it.
        for (const auto& [to, toMode] : views) {
            // Cuts the first change short at its start, on the way, late, and after a whole
            // second, at 60 frames a second.
            for (const int frames : {1, 10, 44, 60}) {
                UIEvents::Trigger_OnCameraPanelButtonClick(from);
                home.application.Frames(frames);
                UIEvents::Trigger_OnCameraPanelButtonClick(to);
                // The second press arrives during the change that the first one began, and the
                // third, below, once the view has settled. None may toggle back or go elsewhere.
                UIEvents::Trigger_OnCameraPanelButtonClick(to);
                home.application.Seconds(2);
                UIEvents::Trigger_OnCameraPanelButtonClick(to);
                home.application.Seconds(2);
                ASSERT_EQ(camera.currentMode, toMode) << int(from) << " " << int(to) << " " << frames;
                EXPECT_EQ(lens.IsOrthographic(), toMode == camera.panController.get());
                // Each view must also leave the lens and the ground as it needs them, whatever the
                // interrupted one had set: the walk has the nearer clipping plane and no ground.
                EXPECT_EQ(lens.Near(), toMode == camera.fpsController.get() ? 0.01f : 0.3f);
                EXPECT_EQ(StaticResources::Instance()->m_ground->IsEnabled(),
                          toMode != camera.fpsController.get());
                // The presentation and the walk show their own controls in place of the camera
                // bar, so its "2D" button must be gone there.
                const bool hasBar =
                    toMode == camera.panController.get() || toMode == camera.orbitController.get();
                EXPECT_EQ(user.Sees("2D"), hasBar);
            }
        }
    }
}

}  // namespace
}  // namespace app::test
