/*
 * Fixes the order in which the engine handles input, answers, physics, hooks, routines and
 * destruction. A component and several callbacks write into a shared diary. Everything is prepared
 * before a single frame runs, and the diary is then compared with the expected list, so an entry
 * that moves, is missing or comes twice fails the test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"
#include "engine/time/event.h"
#include "engine/ui/build.h"
#include "headless/robot.h"

namespace headless {
namespace {

using namespace engine;

std::vector<std::string> diary;
Event<> frameBegan;

class Witness : public Component {
public:
    void OnStart() override { diary.push_back("start"); }
    void OnTriggerEnter(Collider&) override { diary.push_back("trigger"); }
    void OnFrame() override {
        diary.push_back("frame");
        frameBegan.Raise();
    }
    void OnAfterFrame() override { diary.push_back("after"); }
    void OnDestroyed() override { diary.push_back("destroyed"); }
};

// Everything that can happen, in one frame.
TEST(FrameTest, HasOneOrder) {
    Application application;
    SceneObject& canvas = Canvas::Make("Canvas");
    engine::build::Piece button = engine::build::EmptyButton(canvas, {}).Size(1440, 900);
    application.Frames(2);  // a step of physics is due in the next
    diary.clear();

    Witness& witness = Scene::Make<Witness>();
    witness.Owner().Add<BoxCollider>().SetTrigger(true);
    // Neither box is moved, so the two overlap where they were created and the trigger fires.
    Scene::Create("Other").Add<BoxCollider>();
    button.Get<Button>().onClick.Add(&witness, [] { diary.push_back("click"); });
    application.device.PickFiles("", engine::PickCount::One, [](const auto&) { diary.push_back("answer"); });
    // Raised from OnFrame, so it comes right after "frame". The destruction asked for here waits
    // until the end: the routine, OnAfterFrame and the end of the frame still have their turn.
    frameBegan.Add(&witness, [&witness] {
        diary.push_back("event");
        Scene::Destroy(&witness.Owner());
    });
    witness.StartRoutine([]() -> Routine {
        diary.push_back("first pass");
        co_await NextFrame();
        diary.push_back("routine");
        co_await EndOfFrame();
        diary.push_back("end of frame");
    });

    application.engine.Receive(ElementEvent{ElementEvent::Kind::Press, button.Rect().Number(), {}, 0});
    application.Frames();
    EXPECT_THAT(diary, testing::ElementsAre("first pass", "click", "answer", "trigger", "start", "frame",
                                            "event", "routine", "after", "end of frame", "destroyed"));
}

}  // namespace
}  // namespace headless
