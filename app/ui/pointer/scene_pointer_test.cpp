// Who gets a press in the scene, and how drags end.
#include "app/ui/pointer/scene_pointer.h"

#include <gtest/gtest.h>

#include "app/editing/edition_manager.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/test_view.h"

namespace app {
namespace {

using Kind = engine::PointerEvent::Kind;
using engine::Vector2;

// Takes what begins in the left half of the screen.
class Box : public PointerUser {
public:
    // Writes into the string of the test, so the entries outlive the box.
    explicit Box(std::string& diary) : diary(diary) {}
    // A press at 300 is taken, one at 900 is left to the camera.
    bool TakesPress() override { return InputUtils::position().x < 700; }
    void StartDrag() override { diary += "start "; }
    // A run of calls makes one entry, because their number depends on the frames that pass.
    void Drag() override { diary += diary.ends_with("drag ") ? "" : "drag "; }
    void EndDrag() override { diary += "end "; }
    void CancelDrag() override { diary += "cancel "; }

private:
    std::string& diary;
};

class ScenePointerTest : public testing::Test, public TestView {
protected:
    ScenePointerTest() { EditionManager::Instance(); }

    void Touch(Kind kind, int finger, Vector2 position) {
        application.engine.Receive(
            engine::PointerEvent{kind, engine::PointerEvent::Tool::Touch, finger, 0, position});
        application.Frames();
    }
    // Goes 100 units, far beyond the 5 that make a drag, and leaves the finger down for the test
    // to go on with.
    void StartDrag() {
        diary.clear();
        Touch(Kind::Down, 1, {300, 300});
        Touch(Kind::Move, 1, {400, 300});
    }
    Vector2 CameraPlace() const { return {manager.Pose().Position().x, manager.Pose().Position().z}; }

    // Must stand before the box, which gets a reference to it and is destroyed first.
    std::string diary;
    std::unique_ptr<Box> box = std::make_unique<Box>(diary);
};

TEST_F(ScenePointerTest, WhatSomebodyTakesMovesTheCameraNoMore) {
    for (const bool isPageSlow : {false, true}) {
        user.isPageSlow = isPageSlow;
        diary.clear();
        const Vector2 before = CameraPlace();
        user.Drag({300, 300}, {500, 400});
        EXPECT_EQ(diary, "start drag end ");
        EXPECT_EQ(CameraPlace(), before);
        // Begins right of 700, so the box refuses it: the camera moves and the diary stays as it
        // was.
        user.Drag({900, 300}, {1000, 400});
        EXPECT_NE(CameraPlace(), before);
        EXPECT_EQ(diary, "start drag end ");
    }
}

TEST_F(ScenePointerTest, ATremblingFingerDragsNothing) {
    // The limit itself is still a tap, which leaves no entry at all; just beyond it the whole drag
    // is written down.
    for (const auto& [way, expected] : {std::pair{5.0f, ""}, {5.1f, "start drag end "}}) {
        diary.clear();
        Touch(Kind::Down, 1, {300, 300});
        Touch(Kind::Move, 1, {300 + way, 300});
        Touch(Kind::Up, 1, {300 + way, 300});
        EXPECT_EQ(diary, expected) << way;
    }
}

// Every reason comes in the middle of a drag, with the finger still down. The box must hear of
// exactly one cancel, and the rest of the finger's way must reach neither it nor the camera.
TEST_F(ScenePointerTest, ADragThatCannotGoOnIsTakenBack) {
    const std::pair<const char*, std::function<void()>> reasons[] = {
        {"the system takes the finger away",
         [&] {
             Touch(Kind::Cancel, 1, {400, 300});
         }},
        {"Escape", [&] { user.PressKey("Escape"); }},
        {"a popup opens", [] { UIEvents::Trigger_PopupOpen(PopupType::ALERT, "", "", {}); }},
        {"another mode begins", [] { EditionManager::Instance()->SetNullState(); }},
        {"the home is closed", [] { WorldManager::Instance()->CleanInventory(); }},
        {"the device is turned",
         [&] {
             // ScenePointer compares the width with the one at the press. Nothing turns the screen
             // back, so a reason added below would begin with a width of 900.
             application.display.shape.size = {900, 1440};
             application.Frames();
         }},
    };
    for (const auto& [reason, happen] : reasons) {
        // A reason before may have ended the mode, so each round sets it anew.
        EditionManager::Instance()->SetIdleState();
        const Vector2 before = CameraPlace();
        StartDrag();
        happen();
        EXPECT_EQ(diary, "start drag cancel ") << reason;
        // This press is no longer in its first frame, so it isn't offered to the box a second
        // time.
        Touch(Kind::Move, 1, {600, 300});
        Touch(Kind::Up, 1, {600, 300});
        EXPECT_EQ(diary, "start drag cancel ") << reason;
        EXPECT_EQ(CameraPlace(), before) << "nor does the rest of the way move the camera: " << reason;
        EXPECT_NE(manager.currentMode, nullptr) << reason;
    }
}

TEST_F(ScenePointerTest, ASecondFingerZoomsUnlessADragIsUnderWay) {
    struct Case {
        const char* what;
        float slip;      // of the first finger
        double seconds;  // from the first to the second
        const char* diary;
        bool zooms;
    };
    // The drag has 0.4 seconds behind it when the second finger lands, more than the moment of
    // 0.3, and goes on. Without a slip no drag has started, so any second finger makes a pinch. A
    // slip of 6 has started one, but after 0.1 seconds it is taken back.
    for (const Case& one : {Case{"a drag", 100, 0.4, "start drag end ", false},
                            {"a pinch", 0, 0.1, "", true},
                            {"a pinch whose first finger has slipped", 6, 0.1, "start drag cancel ", true}}) {
        for (const double frame : {0.02, 0.25, 0.6}) {
            const float before = camera.OrthographicSize();
            const double start = application.device.now;
            // One after the other, so that slow frames hear of all but the first one late.
            const auto touch = [&](Kind kind, int finger, float x, double seconds) {
                // With frames of 0.6 the second finger is heard of 1.8 seconds after the start or
                // later, though its event says 0.1. Only the time in the event can tell a pinch
                // from a drag then.
                application.device.now = std::max(application.device.now + frame, start + seconds);
                application.engine.Receive(engine::PointerEvent{
                    kind, engine::PointerEvent::Tool::Touch, finger, 0, {x, 300}, start + seconds});
                application.Frames();
            };
            diary.clear();
            touch(Kind::Down, 1, 300, 0);
            touch(Kind::Move, 1, 300 + one.slip, 0.05);
            touch(Kind::Down, 2, 800, one.seconds);
            // In the plain pinch the fingers part from 500 to 600 units, which must make the
            // orthographic size smaller.
            touch(Kind::Move, 2, 900, one.seconds + 0.1);
            // The second finger goes first; a drag ends only with the finger that began it.
            touch(Kind::Up, 2, 900, one.seconds + 0.2);
            touch(Kind::Up, 1, 300 + one.slip, one.seconds + 0.2);
            EXPECT_EQ(diary, one.diary) << one.what << ", frames of " << frame;
            EXPECT_EQ(camera.OrthographicSize() < before, one.zooms) << one.what << ", frames of " << frame;
        }
    }
}

TEST_F(ScenePointerTest, WhoeverDragsMayGo) {
    StartDrag();
    // Destroys the owner in mid-drag. The frames after it would call Drag() on it if its
    // destructor hadn't given the pointer back.
    box.reset();
    application.Frames(2);
    EXPECT_NE(manager.currentMode, nullptr);
    EXPECT_FALSE(ScenePointer::Instance()->IsTaken());
}

}  // namespace
}  // namespace app
