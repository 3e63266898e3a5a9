/*
 * Puts colliders near a sensor, a trigger box at the origin, and checks which enter, stay and
 * leave notices a listener on the sensor's object hears. A test builds its objects through the
 * fixture, advances physics by one step at a time and compares the recorded lines with the exact
 * expected ones. Physics and the scene are state shared by the whole process, so the fixture
 * resets the one before each test and ends the other after it. The last test counts steps instead
 * of notices.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/sphere_collider.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Listener : public Component {
public:
    std::vector<std::string> heard;
    // Called after the notice has been recorded, so the line is kept even when the handler
    // destroys the other collider or the listener's own object.
    std::function<void(Collider&)> onEnter = [](Collider&) {};
    void OnTriggerEnter(Collider& other) override {
        heard.push_back("enter " + other.Owner().name);
        onEnter(other);
    }
    void OnTriggerStay(Collider& other) override { heard.push_back("stay " + other.Owner().name); }
    void OnTriggerLeave(Collider& other) override { heard.push_back("leave " + other.Owner().name); }
};

class TriggerTest : public testing::Test {
protected:
    TriggerTest() { Physics::Reset(); }
    ~TriggerTest() override { Scene::End(); }

    static SceneObject& Thing(std::string name, float x) {
        SceneObject& object = Scene::Create(std::move(name));
        object.pose.SetPosition({x, 0, 0});
        return object;
    }
    // A cube of one metre around the origin, and who listens to it.
    static Listener& Sensor() {
        SceneObject& object = Thing("sensor", 0);
        object.Add<BoxCollider>(Vector3{}, Vector3::One()).SetTrigger(true);
        return object.Add<Listener>();
    }
    // Returns what this one step caused: older lines are cleared first. Steps last 0.02 s, so each
    // call is meant to run exactly one.
    static std::vector<std::string> Step(Listener& listener) {
        listener.heard.clear();
        Physics::Advance(0.02f);
        return listener.heard;
    }
};

TEST_F(TriggerTest, EveryWayToLeaveIsHeard) {
    // Each of these seven ways is tried with each of the four shapes below, 28 runs in all, and
    // each must give exactly one leave.
    const struct {
        const char* name;
        std::function<void(Collider&)> leave;
    } ways[] = {
        {"moved",
         [](Collider& one) {
             one.Pose().SetPosition({5, 0, 0});
         }},
        {"disabled", [](Collider& one) { one.SetEnabled(false); }},
        {"inactive", [](Collider& one) { one.Owner().SetActive(false); }},
        {"on another layer", [](Collider& one) { one.Owner().SetLayer(9); }},
        {"disabled, then destroyed",
         [](Collider& one) {
             // No step runs between the two, so the contact is still recorded when the collider
             // goes. The leave must come from the destruction, and the next step must not repeat
             // it.
             one.SetEnabled(false);
             Scene::Destroy(&one.Owner());
             Scene::RunDestruction();
         }},
        {"destroyed",
         [](Collider& one) {
             Scene::Destroy(&one.Owner());
             Scene::RunDestruction();
         }},
        {"component destroyed", [](Collider& one) { Scene::DestroyNow(&one); }},
    };
    const std::function<Collider&(SceneObject&)> shapes[] = {
        [](SceneObject& object) -> Collider& { return object.Add<BoxCollider>(Vector3{}, Vector3::One()); },
        [](SceneObject& object) -> Collider& { return object.Add<SphereCollider>(); },
        [](SceneObject& object) -> Collider& { return object.Add<MeshCollider>(Mesh::Quad()); },
        [](SceneObject& object) -> Collider& { return object.Add<MeshCollider>(Mesh::Box(), true); },
    };
    for (const auto& way : ways) {
        for (const auto& shape : shapes) {
            SCOPED_TRACE(way.name);
            Listener& listener = Sensor();
            // The mask has every bit but the ninth, so the guest is noticed on its first layer and
            // lost once it is moved to layer 9.
            listener.Get<BoxCollider>()->SetNoticed(~(1u << 9));
            // At 0.3 a box of one metre reaches from -0.2 to 0.8 and so overlaps the sensor, which
            // ends at 0.5.
            Collider& guest = shape(Thing("guest", 0.3f));
            EXPECT_THAT(Step(listener), ElementsAre("enter guest"));
            EXPECT_THAT(Step(listener), ElementsAre("stay guest"));
            // Cleared before the guest leaves and not by Step(), because destruction tells of the
            // leave at once, before physics advances; Step() would wipe that line.
            listener.heard.clear();
            way.leave(guest);
            Physics::Advance(0.02f);
            EXPECT_THAT(listener.heard, ElementsAre("leave guest"));
            EXPECT_THAT(Step(listener), IsEmpty());
            Scene::End();
        }
    }
}

TEST_F(TriggerTest, OnlyRealNeighboursCount) {
    Listener& listener = Sensor();
    // A collider on the sensor's own object is no contact, though it overlaps the trigger.
    listener.Owner().Add<SphereCollider>();
    // This box reaches from 0.5 to 1.5 and shares only the face at 0.5 with the sensor: touching
    // is not overlapping.
    Thing("touching", 1).Add<BoxCollider>(Vector3{}, Vector3::One());
    // The sensor is inside this shell and meets none of its triangles.
    Thing("shell", 0).Add<MeshCollider>(Mesh::Box({3, 3, 3}));
    EXPECT_THAT(Step(listener), IsEmpty());
    Thing("other sensor", 0.5f).Add<SphereCollider>().SetTrigger(true);
    EXPECT_THAT(Step(listener), ElementsAre("enter other sensor"));
}

TEST_F(TriggerTest, OnlyTheTriggersStopWithTheSimulation) {
    Listener& listener = Sensor();
    auto& guest = Thing("guest", 0).Add<BoxCollider>();
    Physics::SetSimulating(false);
    EXPECT_THAT(Step(listener), IsEmpty());
    EXPECT_TRUE(Physics::Raycast({{0, 5, 0}, Vector3::Down()}));
    Physics::SetSimulating(true);
    EXPECT_THAT(Step(listener), ElementsAre("enter guest"));
    Physics::SetSimulating(false);
    // Moved while the simulation stands still: the contact is remembered, and the leave is told in
    // the first step after it resumes.
    guest.Pose().SetPosition({5, 0, 0});
    EXPECT_THAT(Step(listener), IsEmpty());
    Physics::SetSimulating(true);
    EXPECT_THAT(Step(listener), ElementsAre("leave guest"));
}

TEST_F(TriggerTest, HandlersMayDestroyAndDisableWhatIsStillToBeToldOf) {
    Listener& listener = Sensor();
    SceneObject& first = Thing("first", 0);
    SceneObject& second = Thing("second", 0);
    SceneObject& third = Thing("third", 0);
    for (SceneObject* one : {&first, &second, &third}) one->Add<BoxCollider>();
    // The first guest's handler runs while the other two are still waiting for their enter. The
    // second is destroyed untold, so it gets no leave either; the third is inactive and is passed
    // over. The first already counts as told when its handler runs, hence its leave.
    listener.onEnter = [&](Collider& other) {
        if (&other.Owner() != &first) return;
        Scene::DestroyNow(&second);
        third.SetActive(false);
        Scene::DestroyNow(&first);
    };
    EXPECT_THAT(Step(listener), ElementsAre("enter first", "leave first"));
    // Its enter was never told, so it now hears enter and not stay.
    third.SetActive(true);
    EXPECT_THAT(Step(listener), ElementsAre("enter third"));

    // Destroying the listener's object at the fourth guest ends the round: the fifth is not told
    // of, and the sensor's own end causes no leave.
    listener.onEnter = [&](Collider&) { Scene::DestroyNow(&listener.Owner()); };
    Thing("fourth", 0).Add<BoxCollider>();
    Thing("fifth", 0).Add<BoxCollider>();
    EXPECT_THAT(Step(listener), ElementsAre("stay third", "enter fourth"));
}

class StepCounter : public Component {
public:
    int steps = 0;
    void OnPhysicsStep() override { ++steps; }
};

TEST_F(TriggerTest, StepsKeepTimeButDontMakeUpForAStall) {
    auto& counter = Scene::Make<StepCounter>();
    Scene::RunStartHooks();
    // Sixty frames make one second, which holds 50 steps of 0.02 s; rounding may shift one step
    // across the end.
    for (int frame = 0; frame < 60; ++frame) Physics::Advance(1 / 60.0f);
    EXPECT_NEAR(counter.steps, 50, 1);
    counter.steps = 0;
    // Thirty seconds would be 1500 steps. The short frame after it shows that the rest is dropped
    // and not merely put off, since the limit of 10 covers both frames.
    Physics::Advance(30);
    Physics::Advance(0.001f);
    EXPECT_GE(counter.steps, 1);
    EXPECT_LE(counter.steps, 10);
}

}  // namespace
}  // namespace engine
