/*
 * Drives routines, promises and tweens through frames whose times the tests choose themselves. A
 * test starts its work, moves time on with Step and compares what was written into the diary.
 * Starting a routine already runs its first pass, so text can reach the diary before the first
 * Step. The list of routines is shared by the whole program, which is why the fixture empties it
 * after each test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/time/clock.h"
#include "engine/time/log.h"
#include "engine/time/promise.h"
#include "engine/time/routine.h"
#include "engine/time/tween.h"

namespace engine {
namespace {

using testing::ElementsAre;

class TimeTest : public testing::Test {
protected:
    TimeTest() { Frame::Reset(0); }
    // Runs after the locals of the test are gone but while the diary still exists. Without it a
    // routine left waiting would be resumed by the Step of a later test.
    ~TimeTest() override { Routines::StopEverything(); }

    // One frame in the order the engine needs: time moves first, then the due routines go on, then
    // those that wait for the end of the frame. `now` is the sum of the steps, because Advance
    // takes a point in time and not a difference.
    void Step(double seconds = 0.1) {
        Frame::Advance(now += seconds);
        Routines::Resume();
        Routines::ResumeAtEndOfFrame();
    }
    double now = 0;
    std::vector<std::string> diary;
};

TEST_F(TimeTest, RoutinesWaitForWhatTheySay) {
    bool open = true;
    const auto write = [&](const std::string& what) {
        diary.push_back(what + std::to_string(Frame::Count()));
    };
    // The coroutine keeps copies of its parameters, but reaches `write` through the lambda itself,
    // so the lambda has to outlive the waits.
    const auto wait = [&](std::string what, Wait until) -> Routine {
        co_await std::move(until);
        write(what);
    };
    Routines::Start(wait("frame", NextFrame()));
    // Already true at the start, yet first looked at in frame 1: a wait is not due in the frame in
    // which it began.
    Routines::Start(wait("condition", Until([&] { return open; })));
    Routines::Start(wait("scene", Seconds(0.25)));
    Routines::Start(wait("real", RealSeconds(0.25)));
    Routines::Start(wait("end", EndOfFrame()));
    Frame::SetTimeScale(0);
    for (int i = 0; i < 4; ++i) Step();
    Frame::SetTimeScale(1);
    for (int i = 0; i < 3; ++i) Step();
    // Real time reaches 0.1, 0.2 and 0.3 in frames 1 to 3, so 0.25 is passed in frame 3. Scene
    // time stands still for four frames and gets to 0.3 in frame 7.
    EXPECT_THAT(diary, ElementsAre("frame1", "condition1", "end1", "real3", "scene7"));
}

TEST_F(TimeTest, RoutinesAwaitOneAnotherAndErrorsTravelUp) {
    const auto inner = [&](bool fail) -> Routine {
        diary.push_back("inner");
        co_await NextFrame();
        if (fail) throw std::runtime_error("broken");
        diary.push_back("inner end");
    };
    const auto outer = [&]() -> Routine {
        co_await inner(false);
        try {
            co_await inner(true);
        } catch (const std::runtime_error& error) {
            diary.push_back(error.what());
        }
        // Each of these ends without a wait, so they all run within one Step. Task::Run takes them
        // one by one in its loop instead of nesting the calls, so the stack does not grow with
        // their number.
        for (int i = 0; i < 100000; ++i) co_await []() -> Routine { co_return; }();
        diary.push_back("outer end");
    };
    const auto handle = Routines::Start(outer());
    Step();
    // The first Step finishes the first inner routine and starts the second, which waits for
    // another frame.
    EXPECT_TRUE(handle.IsRunning());
    Step();
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_THAT(diary, ElementsAre("inner", "inner end", "inner", "broken", "outer end"));
}

// Counts the coroutine frames that are alive: a local Slot lasts until its routine ends, throws or
// is destroyed while it waits.
struct Slot {
    int& used;
    explicit Slot(int& slots) : used(slots) { ++used; }
    ~Slot() { --used; }
};

TEST_F(TimeTest, AnEndedRoutineGivesBackWhatItHeld) {
    int used = 0;
    const auto hold = [&](bool fail) -> Routine {
        const Slot slot(used);
        co_await NextFrame();
        if (fail) throw std::runtime_error("logged");
        co_await Seconds(100);
    };
    const auto stopped = Routines::Start(hold(false));
    std::string logged;
    // Takes the place of the log's sink to catch the text; the old one is put back right after the
    // Step.
    const auto sink = std::exchange(Log::sink, [&](LogLevel, std::string_view text) { logged = text; });
    Routines::Start(hold(true));
    EXPECT_EQ(used, 2);
    Step();
    Log::sink = sink;
    EXPECT_EQ(used, 1);
    EXPECT_EQ(logged, "Routine: logged");
    // The routine is waiting and not running, so Stop destroys its frame at once and the Slot is
    // given back without another Step.
    stopped.Stop();
    EXPECT_EQ(used, 0);
}

TEST_F(TimeTest, ARoutineMayStopItselfAndOthersWhileRunning) {
    RoutineHandle self, other;
    const auto act = [&]() -> Routine {
        // The first pass runs inside Start, before `self` and `other` are assigned. The wait puts
        // off their use until both handles are filled.
        co_await NextFrame();
        other.Stop();
        // Marks the running routine only. It goes on to its next co_await, so the line after this
        // is still written and the one after the wait is not.
        self.Stop();
        diary.push_back("still here");
        co_await NextFrame();
        diary.push_back("never");
    };
    self = Routines::Start(act());
    other = Routines::Start([]() -> Routine { co_await Seconds(1); });
    Step();
    Step();
    EXPECT_FALSE(self.IsRunning() || other.IsRunning());
    EXPECT_THAT(diary, ElementsAre("still here"));
}

TEST_F(TimeTest, PromisesSettleOnceAndChain) {
    Promise<int> number;
    number.Then([&](int n) { diary.push_back("got " + std::to_string(n)); });
    const auto text =
        number.Then([](int n) { return Promise<std::string>::Resolved(std::to_string(n * 2)); });
    const auto broken = text.Then([](const std::string&) { throw std::runtime_error("no"); });
    number.Resolve(4);
    // The promise is settled with 4 by now, so this and the rejection change nothing: `text` stays
    // \"8\" and \"got\" appears once.
    number.Resolve(5);
    number.Reject("late");
    EXPECT_EQ(text.Get(), "8");
    EXPECT_EQ(broken.Reason(), "no");
    // The rejection passes through Then, whose function is skipped, and reaches Catch. Having been
    // handled there, it leaves a resolved promise.
    EXPECT_EQ(broken.Then([] {}).Catch([&](const std::string& why) { diary.push_back(why); }).State(),
              PromiseState::Resolved);
    EXPECT_THAT(diary, ElementsAre("got 4", "no"));
}

TEST_F(TimeTest, APromiseThatNeverSettlesKeepsNothing) {
    const auto kept = std::make_shared<int>();
    {
        const Promise<> forgotten;
        forgotten.Then([kept] {}).Catch([kept](const std::string&) {});
        All({forgotten}).Then([kept] {});
        Sequence({[forgotten] { return forgotten; }}).Then([kept] {});
        // Shows that the callbacks are really held while the promise lives; otherwise the count of
        // 1 after the block would prove nothing.
        EXPECT_GT(kept.use_count(), 1);
    }
    EXPECT_EQ(kept.use_count(), 1);
}

TEST_F(TimeTest, ASequenceStopsAtTheFirstRejectionAndAllWaitsForEach) {
    Promise<> first, second;
    const auto step = [&](std::string name, Promise<> promise) {
        // Captures name and promise by value, since the parameters of `step` are gone when the
        // sequence calls this.
        return [this, name, promise] {
            diary.push_back(name);
            return promise;
        };
    };
    const auto sequence = Sequence({step("one", Promise<>::Resolved()), step("two", first),
                                    step("three", Promise<>::Rejected("full")), step("never", second)});
    EXPECT_THAT(diary, ElementsAre("one", "two"));
    // Lets the third step run inside this call. Its rejection ends the sequence, so \"never\" is
    // not started.
    first.Resolve();
    EXPECT_EQ(sequence.Reason(), "full");
    EXPECT_THAT(diary, ElementsAre("one", "two", "three"));

    const auto both = All({first, second});
    EXPECT_TRUE(both.IsPending());
    second.Resolve();
    EXPECT_EQ(both.State(), PromiseState::Resolved);
    EXPECT_EQ(All({}).State(), PromiseState::Resolved);
}

TEST_F(TimeTest, ARoutineGoesOnWhenAPromiseIsSettled) {
    Promise<int> number;
    Routines::Start([&]() -> Routine {
        // A rejected promise does not throw here: co_await answers the promise itself, and the
        // routine asks it for the reason.
        const Promise<int> result = co_await number;
        diary.push_back(result.Reason());
    });
    Step();
    number.Reject("no answer");
    // Reject does not resume the routine. The wait is a condition that is looked at in the next
    // Step.
    EXPECT_TRUE(diary.empty());
    Step();
    EXPECT_THAT(diary, ElementsAre("no answer"));
}

TEST_F(TimeTest, ATweenEndsExactlyAtItsGoal) {
    std::vector<float> values;
    bool ended = false;
    Tween::Value<float>({}, 10, 20, 0.25f, [&](float value) { values.push_back(value); },
                        {easing::CircularOut, [&] { ended = true; }});
    for (int i = 0; i < 4; ++i) Step();
    EXPECT_TRUE(ended);
    EXPECT_EQ(values.size(), 4u);
    EXPECT_EQ(values.front(), 10);
    // After 0.1 of 0.25 seconds the share of time is 0.4. CircularOut makes 0.8 of it, so the
    // value is about 18, where a linear tween would be at 14.
    EXPECT_GT(values[1], 14);
    EXPECT_EQ(values.back(), 20);
}

}  // namespace
}  // namespace engine
