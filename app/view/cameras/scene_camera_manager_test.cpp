/*
 * Drives the scene's camera through frames of a test application and checks changes of mode,
 * suspension, zoom limits and what fingers, mouse and wheel do to the plan and to the view around
 * the home. Input goes in as pointer and wheel events or as calls of the manager, and results are
 * read from the camera's pose, its lens and points projected through it. Events sent by hand need
 * a frame before the camera is looked at.
 */
#include <gtest/gtest.h>

#include "app/home/render_nodes/render_view.h"
#include "app/home/rooms/test_rooms.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/free_view.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/test_view.h"
#include "engine/graphics/camera.h"
#include "engine/ui/build.h"

namespace app {

class CameraManager : public testing::Test, public TestView {
protected:
    CameraBaseState* const plan = manager.panController.get();
    CameraBaseState* const orbit = manager.orbitController.get();

    using Kind = engine::PointerEvent::Kind;
    // Sends one touch with button 0 and runs no frame, so that several fingers can go down or move
    // within the same frame; the caller runs Frames() before it reads the camera.
    void Touch(Kind kind, int finger, engine::Vector2 position) {
        application.engine.Receive(
            engine::PointerEvent{kind, engine::PointerEvent::Tool::Touch, finger, 0, position});
    }
};

// The flight takes between 0.7 and 0.8 seconds: it is still going on at the first check and over
// at the second. The mode asked for in between is dropped, not queued, so orbit's pose and lens
// are in place at the end.
TEST_F(CameraManager, FliesIntoAModeAndTakesNoOtherMeanwhile) {
    manager.SetMode(orbit, false, true);
    application.Seconds(0.7);
    EXPECT_TRUE(manager.cameraInTransition);
    manager.SetMode(plan, false, true);
    EXPECT_EQ(manager.currentMode, orbit);
    // The refused call still leaves its mark: the mode noted here is orbit, which was current when
    // the call came.
    EXPECT_EQ(manager.previousModeOpened, orbit);

    application.Seconds(0.1);
    EXPECT_FALSE(manager.cameraInTransition);
    EXPECT_EQ(manager.Pose().Position(), (engine::Vector3{-6, 10, -6}));
    EXPECT_FALSE(camera.IsOrthographic());
}

TEST_F(CameraManager, ArrivesAlsoWhenSomethingIsPressedOnTheWay) {
    std::vector<bool> canSwitch;
    UIEvents::OnEnableDisableCameraToggleInTransition.Add(
        &manager, std::function([&](bool isInteractable) { canSwitch.push_back(isInteractable); }));
    manager.SetMode(orbit, false, false);
    manager.SetIdleState();
    application.Seconds(0.2);
    // Comes 0.2 seconds into the flight back to the plan. The flight must still run to its end, so
    // that switching is allowed again and the resumed plan has its own lens.
    manager.SetNullState();
    application.Seconds(1);
    EXPECT_TRUE(canSwitch.back());
    EXPECT_EQ(manager.currentMode, nullptr);
    manager.SetPreviousMode();
    EXPECT_EQ(manager.currentMode, plan);
    EXPECT_TRUE(camera.IsOrthographic());
}

TEST_F(CameraManager, StandsStillWhileSuspended) {
    manager.SetNullState();
    // A second suspension must not replace the remembered mode with the empty current one, or
    // SetPreviousMode() would have nothing to restore.
    manager.SetNullState();
    const engine::Vector3 before = manager.Pose().Position();
    user.Drag({700, 400}, {500, 300});
    EXPECT_EQ(manager.Pose().Position(), before);
    manager.SetPreviousMode();
    user.Drag({700, 400}, {500, 300});
    EXPECT_NE(manager.Pose().Position(), before);
}

// Another finger, or the keyboard, presses the camera bar meanwhile.
TEST_F(CameraManager, LeavesAViewInWhichSomethingIsBeingDragged) {
    struct Hand : PointerUser {
        bool TakesPress() override { return true; }
        void CancelDrag() override { isBack = true; }
        bool isBack = false;
    } hand;
    user.Hold({700, 400}, 0.1);
    user.MoveTo({800, 400});
    ASSERT_EQ(manager.currentMode, nullptr);
    // No mode is current now, yet the change has to go through and call off the hand's drag. The
    // suspended plan still counts as the mode opened before, so SetPreviousModeOpened() returns to
    // it below.
    manager.SetMode(orbit, false, true);
    application.Seconds(1);
    EXPECT_TRUE(hand.isBack);
    EXPECT_FALSE(camera.IsOrthographic());
    user.Release();
    manager.SetPreviousModeOpened(false, true);
    application.Seconds(1);
    EXPECT_EQ(manager.currentMode, plan);
}

TEST_F(CameraManager, ShowsThePlanFromStraightAboveWhateverPoseItIsGiven) {
    manager.SetMode(orbit, false, false);
    manager.SetMode(plan, true, true);
    EXPECT_EQ(manager.Pose().Forward(), engine::Vector3::Down());
}

TEST_F(CameraManager, TellsRendersItsLens) {
    manager.SetNullState();
    manager.SetFocalLength(22);
    const auto node = manager.GetRenderCameraData();
    EXPECT_EQ(node->name, "VexaCamera");
    EXPECT_FLOAT_EQ(node->focalLength, 0.022f);
}

TEST_F(CameraManager, JumpsIntoAModeWithoutDistortingThePicture) {
    manager.SetMode(orbit, false, false);
    const auto seen = camera.Projection();
    application.Frames();
    EXPECT_EQ(camera.Projection(), seen);
    manager.SetMode(plan, false, false);
    EXPECT_TRUE(camera.IsOrthographic());
}

TEST_F(CameraManager, ZoomsInSmallerStepsByMouse) {
    for (const auto& [isHandheld, step] : {std::pair{false, 0.1f}, {true, 0.3f}}) {
        application.device.isHandheld = isHandheld;
        camera.SetOrthographicSize(5);
        manager.OnZoomInButtonClick();
        EXPECT_FLOAT_EQ(camera.OrthographicSize(), 5 - step);
    }
}

// --- From above ---

TEST_F(CameraManager, ZoomsThePlanWithinLimits) {
    struct Step {
        float size, zoom, expected;
    };
    // SetZoom() takes its value off the size: 1.05 - 0.1 would be 0.95 and is held at 1.0001,
    // 10.45 + 0.1 would be 10.55 and is held at 10.5, while 5 - 0.3 lies within the limits.
    for (const auto& [size, zoom, expected] :
         {Step{1.05f, 0.1f, 1.0001f}, {10.45f, -0.1f, 10.5f}, {5, 0.3f, 4.7f}}) {
        camera.SetOrthographicSize(size);
        manager.SetZoom(zoom);
        EXPECT_FLOAT_EQ(camera.OrthographicSize(), expected);
    }
}

TEST_F(CameraManager, LetsThePlanFollowTheFingerUpToItsEdge) {
    camera.SetOrthographicSize(4.5f);  // 100 pixels a metre
    // The finger goes 200 pixels left and 100 up, so the camera goes 2 m right and 1 m back, and
    // the plan stays under the finger.
    user.Drag({700, 400}, {500, 500});
    EXPECT_EQ(manager.Pose().Position(), (engine::Vector3{2, 12.5f, -1}));
    // Twenty drags of 12 m would add up to 240 m, but the camera stops at 22.5.
    for (int i = 0; i < 20; ++i) user.Drag({1300, 400}, {100, 400});
    EXPECT_FLOAT_EQ(manager.Pose().Position().x, 22.5f);
}

TEST_F(CameraManager, LetsThePlanFollowTheMiddleButtonOfAMouse) {
    camera.SetOrthographicSize(4.5f);
    const auto mouse = [this](Kind kind, engine::Vector2 position) {
        application.engine.Receive(
            engine::PointerEvent{kind, engine::PointerEvent::Tool::Mouse, 0, 1, position});
        application.Frames();
    };
    mouse(Kind::Move, {700, 400});
    mouse(Kind::Down, {700, 400});
    mouse(Kind::Move, {500, 500});
    mouse(Kind::Up, {500, 500});
    mouse(Kind::Move, {900, 900});
    EXPECT_EQ(manager.Pose().Position(), (engine::Vector3{2, 12.5f, -1}));
}

TEST_F(CameraManager, PutsTheHomeIntoTheMiddleOfWhatNoBarCovers) {
    auto& canvas = engine::Canvas::Make("Bars");
    engine::build::Piece panel = engine::build::Element(canvas, "Panel").Dock(engine::Align::Left, 400);
    panel.Add<CoversView>().from = ScreenEdge::Left;
    engine::build::Element(canvas, "Bar").Dock(engine::Align::Bottom, 60, 20).Add<CoversView>();
    EXPECT_EQ(FreeView::OnScreen(), (engine::Rect{400, 80, 1040, 820}));
    for (CameraBaseState* mode : {plan, orbit}) {
        manager.SetMode(mode, false, false);
        manager.ResetCamera();
        application.Frames(3);
        // The world's origin has to appear in the middle of the free part, at 400 + 1040 / 2 = 920
        // and 80 + 820 / 2 = 490, not in the middle of the screen.
        const engine::Vector3 middle = camera.WorldToScreen({});
        EXPECT_NEAR(middle.x, 920, 1);
        EXPECT_NEAR(middle.y, 490, 1);
    }
    panel.Hidden();
    EXPECT_EQ(FreeView::OnScreen(), (engine::Rect{0, 80, 1440, 820}));
}

TEST_F(CameraManager, ShowsThePlanAsItWasAtFirst) {
    for (const float before : {1.5f, 5.5f, 10.0f}) {
        camera.SetOrthographicSize(before);
        manager.ResetCamera();
        EXPECT_FLOAT_EQ(camera.OrthographicSize(), 5.5f);
    }
}

TEST_F(CameraManager, PinchesThePlanWithinLimits) {
    struct Pinch {
        float size, spread, expected;  // the fingers begin 100 apart
    };
    // Spreading the fingers from 100 to 150 pixels takes the size from 6 to 3. Spreading them to
    // 200 runs into the near limit, 1.0001; closing them to 50 stops at 10, a little short of the
    // 10.5 that zoom steps reach.
    for (const auto& [size, spread, expected] : {Pinch{6, 200, 1.0001f}, {8, 50, 10}, {6, 150, 3}}) {
        camera.SetOrthographicSize(size);
        Touch(Kind::Down, 1, {600, 400});
        Touch(Kind::Down, 2, {700, 400});
        application.Frames();
        Touch(Kind::Move, 2, {600 + spread, 400});
        application.Frames();
        EXPECT_FLOAT_EQ(camera.OrthographicSize(), expected);
        for (const int finger : {1, 2}) Touch(Kind::Up, finger, {600, 400});
        application.Frames();
    }
}

TEST_F(CameraManager, PinchesNoFartherWhereFramesAreSlow) {
    // Spreads or closes the fingers by the same factor in each frame: for 2.3 in two frames they
    // are about 152 pixels apart, then 230. The clock is moved on by 0.3 seconds in total, however
    // many frames share it.
    const auto pinch = [&](int frames, float apart) {  // in a third of a second
        camera.SetOrthographicSize(6);
        Touch(Kind::Down, 1, {600, 400});
        Touch(Kind::Down, 2, {700, 400});
        application.Frames();
        for (int i = 1; i <= frames; ++i) {
            Touch(Kind::Move, 2, {600 + 100 * std::pow(apart, static_cast<float>(i) / frames), 400});
            application.device.now += 0.3 / frames;
            application.Frames();
        }
        for (const int finger : {1, 2}) Touch(Kind::Up, finger, {700, 400});
        application.Frames(2);
        return camera.OrthographicSize();
    };
    for (const float apart : {0.6f, 2.3f}) {
        const float usual = pinch(20, apart);
        for (const int frames : {1, 2, 5}) EXPECT_NEAR(pinch(frames, apart), usual, usual / 10) << apart;

        // A page may also hear of it between two frames that follow each other at once.
        camera.SetOrthographicSize(6);
        // Here the move and both releases arrive together, stamped 0.3 seconds after the start.
        // The pinch must still count in full, although the fingers are gone by the next frame.
        const double start = application.device.now;
        const auto touch = [&](Kind kind, int finger, float x, double seconds) {
            application.engine.Receive(engine::PointerEvent{
                kind, engine::PointerEvent::Tool::Touch, finger, 0, {x, 400}, start + seconds});
        };
        touch(Kind::Down, 1, 600, 0);
        touch(Kind::Down, 2, 700, 0);
        application.Frames();
        application.device.now += 0.3;
        application.Frames();
        touch(Kind::Move, 2, 600 + 100 * apart, 0.3);
        touch(Kind::Up, 2, 600 + 100 * apart, 0.3);
        touch(Kind::Up, 1, 600, 0.3);
        application.Frames(3);
        EXPECT_NEAR(camera.OrthographicSize(), usual, usual / 10) << apart;
    }
}

TEST_F(CameraManager, PinchesToAndFroInSpaceWithinLimits) {
    manager.SetMode(orbit, false, false);
    application.Frames();
    const engine::Vector3 pivot = manager.orbitController->Pivot();
    // The camera is put distance metres back along its view and aside metres to its right. The
    // sideways part does not change the depth that is measured below.
    struct Pinch {
        float distance, aside;
        int turns;  // of the wheel
        float nearest, farthest;
    };
    // A hundred turns from 3 m stop about 1 m before the pivot, or run on to its depth where the
    // view passes 4 m beside it. From 60 m the wheel may bring the camera nearer but takes it no
    // farther.
    for (const auto& [distance, aside, turns, nearest, farthest] : {Pinch{10, 0, 1, 8, 9.9f},
                                                                    {10, 0, -1, 10.1f, 12},
                                                                    {3, 0, 100, 0.9f, 1.1f},
                                                                    {3, 4, 100, -0.1f, 0.1f},  // to the floor
                                                                    {60, 0, 1, 50, 59},
                                                                    {60, 0, -1, 60, 60}}) {
        manager.Pose().SetPosition(pivot - manager.Pose().Forward() * distance +
                                   manager.Pose().Right() * aside);
        user.MoveTo({900, 700});
        application.engine.Receive(engine::WheelEvent{{900, 700}, static_cast<float>(turns), false});
        application.Frames();
        const engine::Vector3 way = pivot - manager.Pose().Position();
        const float left = engine::Vector3::Dot(way, manager.Pose().Forward());
        EXPECT_GE(left, nearest - 1e-3f) << distance << " m away, " << turns << " turns";
        EXPECT_LE(left, farthest + 1e-3f) << distance << " m away, " << turns << " turns";
    }
}

TEST_F(CameraManager, KeepsWhatLiesBetweenTheFingersOrBelowTheMouse) {
    const auto below = [&](engine::Vector2 place) { return camera.ScreenToWorld(place, 1); };
    Touch(Kind::Down, 1, {200, 300});
    Touch(Kind::Down, 2, {400, 300});
    application.Frames();
    const engine::Vector3 held = below({300, 300});
    // The middle of the fingers goes from (300, 300) to (330, 400) while their distance grows from
    // 200 to 260 pixels, so the plan is moved and zoomed at once.
    Touch(Kind::Move, 1, {200, 400});
    Touch(Kind::Move, 2, {460, 400});
    application.Frames();
    EXPECT_LT(engine::Vector3::Distance(below({330, 400}), held), 1e-3f) << "they carry the plan along";
    for (const int finger : {1, 2}) Touch(Kind::Up, finger, {200, 400});
    application.Frames(2);

    user.MoveTo({900, 700});
    const engine::Vector3 pointedAt = below({900, 700});
    const float size = camera.OrthographicSize();
    application.engine.Receive(engine::WheelEvent{{900, 700}, -2, false});
    application.Frames();
    EXPECT_GT(camera.OrthographicSize(), size);
    EXPECT_LT(engine::Vector3::Distance(below({900, 700}), pointedAt), 1e-3f);
}

TEST_F(CameraManager, ShowsAsMuchFromSideToSideOnAPhone) {
    for (CameraBaseState* mode : {plan, orbit, plan}) {
        manager.SetMode(mode, false, false);
        application.display.shape.size = {900, 900};
        application.Frames();
        const float depth = (manager.Pose().Position() - manager.orbitController->Pivot()).Length();
        const engine::Vector3 edge = camera.ScreenToWorld({0, 450}, depth);
        // With half the width at the same height, the camera must show twice as much from top to
        // bottom to keep the old left edge at x = 0.
        application.display.shape.size = {450, 900};
        application.Frames();
        EXPECT_NEAR(camera.WorldToScreen(edge).x, 0, 0.1f);
    }
    camera.SetOrthographicSize(20.9f);
    // The far limit has doubled with the narrow screen, from 10.5 to 21; 20.9 + 0.3 would be 21.2.
    manager.SetZoom(-0.3f);
    EXPECT_FLOAT_EQ(camera.OrthographicSize(), 21);
}

TEST_F(CameraManager, TellsHowNearThePlanIs) {
    struct Listener : engine::Object {
        std::vector<float> heard;
        void Hear(float value) { heard.push_back(value); }
    } first, second;
    camera.SetOrthographicSize(10.5f);
    manager.panController->SubscribeZoomValueChange(&first, &Listener::Hear);
    manager.panController->SubscribeZoomValueChange(&second, &Listener::Hear);
    // Subscribing reports the present value at once, and to earlier listeners as well, so the
    // first hears it twice. At the far limit of 10.5 the value is 1.
    EXPECT_EQ(first.heard, std::vector({1.0f, 1.0f}));
    EXPECT_EQ(second.heard, std::vector({1.0f}));
}

// --- Around ---

class OrbitCamera : public CameraManager {
protected:
    OrbitCamera() { manager.SetMode(orbit, false, false); }
    float Pitch() const { return manager.Pose().EulerAngles().x; }
};

TEST_F(OrbitCamera, TurnsAboutThePivot) {
    const engine::Vector3 before = manager.Pose().Position();
    user.Drag({700, 400}, {800, 400});
    // From x and z of -6 the camera faces the middle at 45 degrees, so 100 pixels to the right
    // turn it by another 15.
    EXPECT_NEAR(manager.Pose().EulerAngles().y, 60, 0.01f);
    EXPECT_NEAR(manager.Pose().Position().y, before.y, 1e-4f);
    EXPECT_NEAR(manager.Pose().Position().Length(), before.Length(), 1e-3f);
    // Both long drags run into the limits of the pitch, 1.5 degrees near the horizon and 85 near
    // straight down.
    user.Drag({700, 100}, {700, 800});
    EXPECT_NEAR(Pitch(), 1.5f, 0.01f);
    user.Drag({700, 800}, {700, 100});
    EXPECT_NEAR(Pitch(), 85, 0.01f);
}

TEST_F(OrbitCamera, ZoomsBetweenPivotAndHorizon) {
    const engine::Vector3 pivot = manager.orbitController->Pivot();
    const auto placeAt = [&](float distance) {
        manager.Pose().SetPosition(pivot - manager.Pose().Forward() * distance);
    };
    const auto distance = [&] { return engine::Vector3::Distance(manager.Pose().Position(), pivot); };
    placeAt(2);
    // A zoom of 0.1 is worth 0.5 m. A step that would leave the range is dropped altogether, not
    // shortened: 2 m does not become 1.5, nor 24.5 m become 26, while steps back into the range
    // are taken.
    manager.SetZoom(0.1f);
    EXPECT_NEAR(distance(), 2, 1e-4f);
    manager.SetZoom(-0.1f);
    EXPECT_NEAR(distance(), 2.5f, 1e-4f);
    placeAt(24.5f);
    manager.SetZoom(-0.3f);
    EXPECT_NEAR(distance(), 24.5f, 1e-4f);
    manager.SetZoom(0.3f);
    EXPECT_NEAR(distance(), 23, 1e-4f);
}

TEST_F(OrbitCamera, EndsASlideWhenEitherFingerLeaves) {
    Touch(Kind::Down, 1, {600, 400});
    Touch(Kind::Down, 2, {700, 400});
    application.Frames();
    const engine::Vector3 before = manager.Pose().Position();
    Touch(Kind::Move, 1, {620, 400});
    Touch(Kind::Move, 2, {720, 400});
    application.Frames();
    const engine::Vector3 slid = manager.Pose().Position();
    EXPECT_NE(slid, before);
    EXPECT_FLOAT_EQ(slid.y, before.y);
    Touch(Kind::Up, 1, {620, 400});
    application.Frames();
    // The finger that stays must neither go on sliding the home nor begin to turn the camera as a
    // single finger would.
    Touch(Kind::Move, 2, {900, 300});
    application.Frames();
    EXPECT_EQ(manager.Pose().Position(), slid);
}

// Two fingers pull the home along.
TEST(LargeHome, CanBeSlidFromCornerToCorner) {
    test::Home home;
    SceneCameraManager& manager = MakeScenery();
    home.Rectangle(-40, -35, 80, 70);
    manager.SetMode(manager.orbitController.get(), false, false);
    home.application.Frames(2);
    manager.orbitController->ShowWholeHome();
    const float height = manager.Pose().Position().y;
    // Pulls twenty times with two fingers that stay 100 pixels apart, so that nothing is zoomed,
    // and lifts them after each pull to begin at the same place again.
    const auto pull = [&](engine::Vector2 way) {
        using Kind = engine::PointerEvent::Kind;
        const auto touch = [&](Kind kind, engine::Vector2 moved) {
            for (const int finger : {0, 1}) {
                const engine::Vector2 place{600.0f + 100 * static_cast<float>(finger), 450};
                home.application.engine.Receive(engine::PointerEvent{kind, engine::PointerEvent::Tool::Touch,
                                                                     finger + 1, 0, place + moved});
            }
            home.application.Frames();
        };
        for (int i = 0; i < 20; ++i) {
            touch(Kind::Down, {});
            touch(Kind::Move, way);
            touch(Kind::Up, way);
        }
    };
    struct Pull {
        engine::Vector2 way;
        float x, z;  // of the corner that comes into the middle
    };
    // Seen from its near left corner.
    for (const auto& [way, x, z] :
         {Pull{{0, 300}, -40, -35}, {{0, -300}, 40, 35}, {{300, 300}, -40, 35}, {{-300, 300}, -40, -35}}) {
        // Each pull goes on from where the last one ended, so the order of the rows matters. The
        // view looks along x and z alike, so pulling right and up moves the pivot along x alone,
        // from (40, 35) to (-40, 35).
        pull(way);
        const engine::Vector3 pivot = manager.orbitController->Pivot();
        EXPECT_NEAR(pivot.x, x, 3) << way.x << " " << way.y;
        EXPECT_NEAR(pivot.z, z, 3) << way.x << " " << way.y;
        EXPECT_FLOAT_EQ(manager.Pose().Position().y, height) << "nobody has zoomed";
    }
    manager.SetMode(manager.panController.get(), false, false);
    pull({300, 0});
    EXPECT_NEAR(manager.Pose().Position().x, -40, 0.1f) << "the plan, too";
}

}  // namespace app
