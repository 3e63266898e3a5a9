/*
 * Drives a scene by hand, frame by frame, and checks the order of hooks and routines, references,
 * poses, single instances and events. Several components write what happens to them into one
 * shared diary, which the tests compare as a whole, so that a missing, extra or misplaced entry
 * fails. Diary and scene outlive a single test, so the fixture empties the one before each test
 * and ends the other after it.
 */
#include "engine/object/scene.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/object/singleton.h"
#include "engine/time/clock.h"
#include "engine/time/event.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> diary;

class SceneTest : public testing::Test {
protected:
    SceneTest() { diary.clear(); }
    ~SceneTest() override { Scene::End(); }

    // Physics steps run before the start hooks, so a new component gets no step in its first
    // frame. Destruction comes last: what was destroyed during the frame keeps its memory until
    // then.
    static void Frame() {
        // The class needs its full name because this method hides it. The clock is static and runs
        // on from test to test, never back.
        engine::Frame::Advance(now += 0.02);
        Scene::RunPhysicsStepHooks();
        Scene::RunStartHooks();
        Scene::RunFrameHooks();
        Routines::Resume();
        Scene::RunAfterFrameHooks();
        Routines::ResumeAtEndOfFrame();
        Scene::RunDestruction();
    }
    static inline double now = 0;
};

class Diarist : public Component {
public:
    std::string sign;
    void OnCreated() override { Write("created"); }
    void OnEnabled() override { Write("enabled"); }
    void OnStart() override { Write("start"); }
    void OnPhysicsStep() override { Write("step"); }
    void OnFrame() override { Write("frame"); }
    void OnAfterFrame() override { Write("after"); }
    void OnDisabled() override { Write("disabled"); }
    void OnDestroyed() override { Write("destroyed"); }
    void Write(const std::string& what) { diary.push_back(sign.empty() ? what : sign + " " + what); }
};

TEST_F(SceneTest, AComponentLivesInItsOrder) {
    auto& one = Scene::Make<Diarist>();
    diary.push_back("maker");
    // The body runs at once up to its first co_await, which puts "first pass" before "start".
    // NextFrame resumes between the frame and after-frame hooks, EndOfFrame behind both.
    one.StartRoutine([&one]() -> Routine {
        one.Write("first pass");
        co_await NextFrame();
        one.Write("routine");
        co_await EndOfFrame();
        one.Write("end of frame");
    });
    Frame();
    // Destroy only takes effect at the end of the next frame, so the component still gets that
    // frame's step, frame and after-frame hooks before "disabled" and "destroyed".
    Scene::Destroy(&one.Owner());
    EXPECT_FALSE(one.IsDestroyed());
    Frame();
    EXPECT_THAT(diary,
                ElementsAre("created", "enabled", "maker", "first pass", "start", "frame", "routine", "after",
                            "end of frame", "step", "frame", "after", "disabled", "destroyed"));
}

TEST_F(SceneTest, AnInactiveObjectsHooksWaitForItsFirstActivation) {
    SceneObject& object = Scene::Create("closed");
    object.SetActive(false);
    auto& one = object.Add<Diarist>();
    // An inactive object refuses routines: the one returned is not running.
    EXPECT_FALSE(one.StartRoutine([]() -> Routine { co_await NextFrame(); }).IsRunning());
    Frame();
    EXPECT_THAT(diary, IsEmpty());
    // Only the first activation brings "created"; later switches just enable and disable. The
    // start hook waits for the frame, so switching twice still gives a single "start".
    object.SetActive(true);
    object.SetActive(false);
    object.SetActive(true);
    Frame();
    EXPECT_THAT(diary, ElementsAre("created", "enabled", "disabled", "enabled", "start", "frame", "after"));
    diary.clear();
    object.SetActive(false);
    // Drops the "disabled" just written, so that the last check shows that destroying an inactive
    // object doesn't disable it again.
    diary.clear();
    Scene::DestroyNow(&object);
    EXPECT_THAT(diary, ElementsAre("destroyed"));
}

class Link : public Component {
public:
    Ref<Link> partner;
    std::vector<Ref<SceneObject>> places;
    int constructedBeforeHook = 0;
    static inline int constructed = 0;
    Link() { ++constructed; }
    // Leaves constructedBeforeHook at 0 on purpose of the check below: a value there can only come
    // from the copy's own hook.
    Link(const Link& other) : Component(other), partner(other.partner), places(other.places) {
        ++constructed;
    }
    void OnCreated() override { constructedBeforeHook = constructed; }
};

TEST_F(SceneTest, ReferencesInsideACopiedTemplatePointAtTheCopies) {
    SceneObject& outside = Scene::Create("outside");
    SceneObject& original = Scene::Create("template");
    SceneObject& inner = Scene::Create("inner", &original);
    inner.pose.SetLocalPosition({1, 2, 3});
    auto& first = original.Add<Link>();
    auto& second = inner.Add<Link>();
    first.partner = second;
    second.partner = first;
    first.places = {inner, outside};
    original.SetActive(false);

    // Forgets the two originals. A count of 2 seen in the copy's hook then means that both copied
    // components existed before that hook ran.
    Link::constructed = 0;
    SceneObject& copy = Scene::Copy(original);
    copy.SetActive(true);
    auto* copied = copy.Get<Link>();
    ASSERT_NE(copied, &first);
    EXPECT_EQ(copied->partner.Get(), copy.Children()[0]->Get<Link>());
    EXPECT_EQ(copied->partner->partner.Get(), copied);
    EXPECT_EQ(copied->places[0].Get(), copy.Children()[0]);
    EXPECT_EQ(copied->places[1].Get(), &outside);
    EXPECT_EQ(copied->constructedBeforeHook, 2);
    EXPECT_EQ(copy.Children()[0]->pose.LocalPosition(), (Vector3{1, 2, 3}));
    EXPECT_EQ(first.partner.Get(), &second);
}

TEST_F(SceneTest, ReferencesOutliveTheirObjects) {
    auto& one = Scene::Make<Diarist>();
    const Ref<Diarist> component = one;
    const Ref<SceneObject> object = one.Owner();
    // References turn false at once, while the memory stays until the frame's destruction pass.
    // That is why the plain reference `one` may still be used below, but only before Frame().
    Scene::DestroyNow(object.Get());
    EXPECT_FALSE(component);
    EXPECT_FALSE(object);
    EXPECT_THROW(component->Write("ghost"), GoneError);
    one.Write("memory is valid until the frame ends");
    Frame();
    // Others take over the freed identities without bringing the old references back to life.
    for (int i = 0; i < 100; ++i) Scene::Make<Diarist>();
    EXPECT_FALSE(component);
    EXPECT_EQ(component, Ref<Diarist>());
}

class Avenger : public Component {
public:
    Ref<SceneObject> victim;
    void OnDestroyed() override { Scene::DestroyNow(victim.Get()); }
};

// Destruction is entered again from within itself: a and b each destroy the other while their
// parent goes, and the third component destroys its own owner. The roots must be empty even before
// the frame ends.
TEST_F(SceneTest, HooksMayDestroyOthersAndThemselves) {
    SceneObject& parent = Scene::Create("parent");
    SceneObject& a = Scene::Create("a", &parent);
    SceneObject& b = Scene::Create("b", &parent);
    a.Add<Avenger>().victim = b;
    b.Add<Avenger>().victim = a;
    auto& self = Scene::Make<Avenger>();
    self.victim = self.Owner();
    Scene::DestroyNow(&self.Owner());
    Scene::DestroyNow(&parent);
    EXPECT_THAT(Scene::Roots(), IsEmpty());
    Frame();
}

TEST_F(SceneTest, PosesFollowTheTree) {
    SceneObject& parent = Scene::Create("parent");
    SceneObject& child = Scene::Create("child", &parent);
    // The child's (0, 0, 1) is doubled to (0, 0, 2), turned by 90 degrees to (2, 0, 0) and moved
    // by the parent's place to (3, 0, 0).
    parent.pose.SetLocalPose({1, 0, 0}, Quaternion::Euler(0, 90, 0), {2, 2, 2});
    child.pose.SetLocalPosition({0, 0, 1});
    EXPECT_EQ(child.pose.Position(), (Vector3{3, 0, 0}));
    child.SetParent(nullptr, Keep::WorldPose);
    EXPECT_EQ(child.pose.Position(), (Vector3{3, 0, 0}));
    EXPECT_EQ(child.pose.LocalScale(), (Vector3{2, 2, 2}));
    EXPECT_NEAR(child.pose.EulerAngles().y, 90, 1e-3f);
    parent.pose.SetLocalScale({-1, 1, 1});
    child.SetParent(&parent, Keep::WorldPose);
    EXPECT_EQ(child.pose.Position(), (Vector3{3, 0, 0}));
    child.SetParent(nullptr, Keep::LocalPose);
    EXPECT_EQ(child.pose.Position(), child.pose.LocalPosition());
    EXPECT_THROW(parent.SetParent(&parent), std::logic_error);
}

TEST_F(SceneTest, TurnsBelowAMirrorAreTheOnesSeen) {
    SceneObject& mirror = Scene::Create("mirror");
    // A mirror along x turns the child's 50 degrees into -50, so in the world it faces 30 - 50 =
    // -20 degrees.
    mirror.pose.SetLocalPose({1, 0, 2}, Quaternion::Euler(0, 30, 0), {-1, 1, 1});
    SceneObject& child = Scene::Create("child", &mirror);
    child.pose.SetLocalPose({0.5f, 0, 0}, Quaternion::Euler(0, 50, 0), {1, 2, 1});
    // Takes the direction from the world matrix, whereas Forward() multiplies rotations up the
    // tree. Both ways must agree below a mirror.
    const auto forward = [&child] {
        return (child.pose.ToWorld({0, 0, 1}) - child.pose.Position()).Normalized();
    };
    EXPECT_EQ(child.pose.Forward(), forward());
    const Vector3 before = forward(), place = child.pose.Position();

    child.SetParent(nullptr, Keep::WorldPose);
    EXPECT_EQ(forward(), before);
    EXPECT_EQ(child.pose.Position(), place);
    child.SetParent(&mirror, Keep::WorldPose);
    EXPECT_EQ(child.pose.LocalRotation(), Quaternion::Euler(0, 50, 0));
    child.pose.SetEulerAngles({0, 90, 0});
    EXPECT_EQ(forward(), Vector3::Right());
}

class Follower : public Component {
public:
    int moves = 0;
    void OnMoved() override { ++moves; }
};

TEST_F(SceneTest, MovesAreToldOncePerReading) {
    SceneObject& parent = Scene::Create("parent");
    auto& follower = Scene::Create("child", &parent).Add<Follower>();
    // Reading the child's world pose also computes the parent's. Without a reading, Moved()
    // returns early and no move is told.
    follower.Pose().World();
    parent.pose.SetLocalPosition({1, 0, 0});
    // The parent's pose is unknown since the line before, so this second move stops there and the
    // follower hears nothing new.
    parent.pose.SetLocalPosition({2, 0, 0});
    EXPECT_EQ(follower.moves, 1);
    EXPECT_EQ(follower.Pose().Position().x, 2);
    parent.pose.SetLocalPosition({3, 0, 0});
    EXPECT_EQ(follower.moves, 2);
}

TEST_F(SceneTest, WhatIsPlacedWhereItIsHasNotMoved) {
    SceneObject& parent = Scene::Create("parent");
    parent.pose.SetLocalPose({1, 2, 3}, Quaternion::Euler(10, 20, 30), {2, 2, 2});
    auto& follower = Scene::Create("child", &parent).Add<Follower>();
    const auto place = [&](float x) {
        follower.Pose().SetPosition({x, 5, 6});
        follower.Pose().SetRotation(Quaternion::Euler(0, 40, 0));
        follower.Pose().SetLocalScale({3, 3, 3});
        // Makes the pose known again, so that a change in the next round would be told.
        follower.Pose().World();
    };
    place(4);
    const int moves = follower.moves;
    place(4);
    EXPECT_EQ(follower.moves, moves);
    // The smallest step a float can take above 4 still counts, as setters compare bits. Rotation
    // and scale stay the same, hence exactly one move more.
    place(std::nextafter(4.0f, 5.0f));
    EXPECT_EQ(follower.moves, moves + 1);
}

class Manager : public Singleton<Manager> {
public:
    Ref<Manager> seenWhileCreated;
    // The constructor has already registered the instance, so asking for it here finds this one
    // instead of making another.
    void OnCreated() override { seenWhileCreated = Instance(); }
};

TEST_F(SceneTest, ASingleInstanceIsMadeOnceAndGoneForGood) {
    const auto manager = Manager::Instance();
    EXPECT_EQ(manager->seenWhileCreated, manager);
    EXPECT_EQ(manager, Manager::Instance());
    EXPECT_EQ(manager->Owner().name, "engine::(anonymous namespace)::Manager (Singleton)");
    Scene::DestroyNow(manager.Get());
    EXPECT_FALSE(Manager::Instance());
    Scene::End();
    EXPECT_FALSE(Manager::Exists());
    // Works again because the scene has ended: being gone holds for one scene's number only. The
    // second Manager does not replace the first.
    auto& own = Scene::Make<Manager>();
    Scene::Make<Manager>();
    EXPECT_EQ(Manager::Instance(), &own);
    Scene::Quit();
    EXPECT_FALSE(Manager::Instance());
}

class Listener : public Component {
public:
    Event<int>* event = nullptr;
    std::string sign;
    Ref<Listener> other;
    void Hear(int number) { diary.push_back(sign + std::to_string(number)); }
    // Changes the event in the middle of its own raise: takes one listener out, destroys that
    // listener's object and adds a new listener.
    void RemoveOther(int) {
        event->Remove(other.Get(), &Listener::Hear);
        Scene::DestroyNow(&other->Owner());
        event->Add(this, &Listener::Hear);
    }
};

TEST_F(SceneTest, ARaiseGoesOverTheListenersItBeganWith) {
    Event<int> event;
    auto& a = Scene::Make<Listener>();
    auto& b = Scene::Make<Listener>();
    a.sign = "a", b.sign = "b", a.event = &event, a.other = b;
    event.Add(&a, &Listener::RemoveOther);
    event.Add(&b, &Listener::Hear);
    event.Add(&b, &Listener::Hear);
    event.Raise(1);
    // Both calls to b still happen, though one was removed and b destroyed, and a's new listener
    // has to wait for the next raise.
    EXPECT_THAT(diary, ElementsAre("b1", "b1"));
    Frame();
    // Must go before the next raise, as RemoveOther would reach through `other`, whose object is
    // gone. One listener of b is still registered, but it is no longer called.
    event.Remove(&a, &Listener::RemoveOther);
    event.Raise(2);
    EXPECT_THAT(diary, ElementsAre("b1", "b1", "a2"));
}

TEST_F(SceneTest, RemovingTakesTheLatestEqualListener) {
    Event<int> event;
    auto& a = Scene::Make<Listener>();
    auto& b = Scene::Make<Listener>();
    a.sign = "a", b.sign = "b";
    event.Add(&a, &Listener::Hear);
    event.Add(&b, &Listener::Hear);
    event.Add(&a, &Listener::Hear);
    // Takes the third listener, not the first, which leaves a before b; otherwise the diary would
    // read "b1", "a1".
    event.Remove(&a, &Listener::Hear);
    // This pair was never added, so nothing happens and b's Hear stays.
    event.Remove(&b, &Listener::RemoveOther);
    event.Raise(1);
    EXPECT_THAT(diary, ElementsAre("a1", "b1"));
}

}  // namespace
}  // namespace engine
