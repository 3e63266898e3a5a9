/*
 * Checks when waits on promises end and what the small helpers return. The wait tests settle
 * promises by hand, read the outcome at once, and call Routines::Resume where a suspended routine
 * has to look again. Copies of a promise share one state, so a test can still settle a promise
 * that it has handed over.
 */
#include "app/core/extensions.h"

#include <gmock/gmock.h>

#include <map>

#include "engine/time/clock.h"
#include "engine/time/log.h"

namespace app {
namespace {

using engine::Promise;
using engine::PromiseState;
using engine::Routines;
using testing::ElementsAre;

TEST(ExtensionsTest, AWaitForAResolvedPromiseTakesNoFrame) {
    bool done = false;
    const auto action = [&] { done = true; };
    // The promise is resolved beforehand, so the routine skips its co_await and runs the action
    // inside Start.
    Routines::Start(Extensions::WaitUntilResolvedPromise(Promise<int>::Resolved(3), action));
    EXPECT_TRUE(done);

    done = false;
    const auto wait =
        Routines::Start(Extensions::WaitUntilResolvedPromise(Promise<>::Rejected("no"), action));
    Routines::Resume();
    EXPECT_FALSE(done);
    EXPECT_TRUE(wait.IsRunning());
    // The wait would go on after the test, and its action refers to the local done.
    wait.Stop();
}

TEST(ExtensionsTest, AFailureEndsTheWaitForAll) {
    const Promise<> done, first, second, third;
    const auto wait = Routines::Start(Extensions::WaitUntilResolvedAllPromises(done, {first, second, third}));
    first.Resolve();
    EXPECT_TRUE(done.IsPending());
    // done resolves within this call although third is still open. The routine itself ends only
    // when it is resumed in a later frame.
    second.Reject("broken");
    EXPECT_EQ(done.State(), PromiseState::Resolved);
    engine::Frame::Advance(1);
    Routines::Resume();
    EXPECT_FALSE(wait.IsRunning());
    // A promise that settles after done has resolved must do no harm.
    third.Resolve();
}

TEST(ExtensionsTest, AFailedStepEndsTheSequence) {
    const Promise<> done;
    std::vector<int> started;
    const auto step = [&](int number, Promise<> result) {
        // number and result are copied because step has returned by the time the sequence calls
        // this function.
        return [=, &started] {
            started.push_back(number);
            return result;
        };
    };
    // Steps 1 and 2 are settled beforehand, so the sequence ends within Start. Step 3 would return
    // a pending promise and keep it waiting.
    const auto wait = Routines::Start(Extensions::WaitUntilResolvedSequentialPromises(
        done, {step(1, Promise<>::Resolved()), step(2, Promise<>::Rejected("broken")), step(3, {})}));
    EXPECT_THAT(started, ElementsAre(1, 2));
    EXPECT_EQ(done.State(), PromiseState::Resolved);
    EXPECT_FALSE(wait.IsRunning());
}

TEST(ExtensionsTest, WorkInParallelAlwaysEndsWell) {
    std::vector<std::string> log;
    // The new sink refers to the local log, so the old one has to be back before the test ends.
    const auto sink = std::exchange(engine::Log::sink,
                                    [&](engine::LogLevel, std::string_view line) { log.emplace_back(line); });
    EXPECT_EQ(Extensions::ProcessInParallelAllPromises({}, {}).State(), PromiseState::Resolved);
    const Promise<> open;
    // open is pending and listed twice, yet the rejection between settles the result at once.
    // Rejecting open afterwards adds no second line to the log.
    const auto result = Extensions::ProcessInParallelAllPromises({}, {open, Promise<>::Rejected("a"), open});
    EXPECT_EQ(result.State(), PromiseState::Resolved);
    open.Reject("b");
    EXPECT_THAT(log, ElementsAre("Error Processing promise"));
    engine::Log::sink = sink;
}

TEST(ExtensionsTest, DictionariesAreSearchedByKeyAndValue) {
    // The key "chair" occurs twice, so a search for its 2 has to go on past the entry with 1.
    const std::multimap<std::string, int> sizes{{"chair", 1}, {"chair", 2}, {"table", 2}};
    EXPECT_TRUE(Extensions::ExistKeyWithValue(sizes, "chair", 2));
    EXPECT_FALSE(Extensions::ExistKeyWithValue(sizes, "table", 1));
    EXPECT_EQ(Extensions::GetKeyByValue(sizes, "chair", 2), 2);
    EXPECT_FALSE(Extensions::GetKeyByValue(sizes, "lamp", 2));
    EXPECT_THAT(Extensions::GetValuesExcept(sizes, std::vector<std::string>{"chair"}), ElementsAre(2));
}

TEST(ExtensionsTest, PointsAndPixels) {
    EXPECT_EQ(Extensions::Centroid(std::vector<engine::Vector3>{{0, 0, 0}, {2, 4, 6}}),
              (engine::Vector3{1, 2, 3}));
    // The point lies (1, 0, 0) from the pivot. A quarter turn about y makes that (0, 0, -1), and
    // adding the pivot gives (1, 0, 0).
    const auto turned = RotateAroundPivotExtensions::RotateAroundPivot({2, 0, 1}, {1, 0, 1},
                                                                       engine::Quaternion::Euler(0, 90, 0));
    EXPECT_EQ(turned, (engine::Vector3{1, 0, 0}));

    std::vector<uint32_t> pixels{1, 2, 3, 4, 5, 6};
    // Two rows of three are mirrored separately; reversing the whole buffer would give 6 to 1
    // instead.
    MyExtensions::FlipColorTexture(pixels, 3, 2);
    EXPECT_THAT(pixels, ElementsAre(3, 2, 1, 6, 5, 4));
}

}  // namespace
}  // namespace app
