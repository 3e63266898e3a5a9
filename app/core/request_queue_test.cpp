/*
 * Runs the queue with routines that wait, fail or are stopped, and checks that a place is given
 * back each time and passed to the next task in line.
 */
#include "app/core/request_queue.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/time/clock.h"
#include "engine/time/log.h"

namespace app {
namespace {

using testing::ElementsAre;

void Frame() {
    // Static, so that the clock goes on from one test to the next and never runs backwards.
    static double now = 0;
    engine::Frame::Advance(now += 0.02);
    engine::Routines::Resume();
}

TEST(RequestQueue, RunsTenAtOnceAndTheRestInOrder) {
    std::vector<int> begun;
    std::vector<bool> done(12);
    RequestQueue queue(10, [](RequestQueue::Task task) { engine::Routines::Start(std::move(task)); });
    for (int i = 0; i < 12; ++i) {
        queue.Run([&begun, &done, i]() -> engine::Routine {
            begun.push_back(i);
            co_await engine::Until([&done, i] { return done[i]; });
        });
    }
    EXPECT_EQ(begun.size(), 10u);
    // Task 3 ends in the next frame and its place goes to task 10, so the count is back at ten.
    done[3] = true;
    Frame();
    EXPECT_EQ(begun.back(), 10);
    EXPECT_EQ(queue.NumActive(), 10u);
    done.assign(12, true);
    Frame();
    EXPECT_EQ(begun.back(), 11);
    // Task 11 began only during the last frame, so its own wait gets another one.
    Frame();
    EXPECT_EQ(queue.NumActive(), 0u);
}

TEST(RequestQueue, FailedAndStoppedTasksFreeTheirPlaces) {
    const auto sink = std::exchange(engine::Log::sink, [](engine::LogLevel, std::string_view) {});
    std::vector<engine::RoutineHandle> started;
    // With a single place, one that wasn't given back would leave ran short of 30.
    RequestQueue queue(
        1, [&](RequestQueue::Task task) { started.push_back(engine::Routines::Start(std::move(task))); });
    std::vector<int> ran;
    for (int i = 0; i < 30; ++i) {
        queue.Run([&ran, i]() -> engine::Routine {
            ran.push_back(i);
            if (i % 2) throw std::runtime_error("refused");
            co_await engine::Seconds(1000);
        });
    }
    // Stopping a task can start others, which lengthens started during the loop; hence the index
    // and the size read afresh each round.
    for (size_t i = 0; i < started.size(); ++i) started[i].Stop();
    engine::Log::sink = sink;
    EXPECT_EQ(ran.size(), 30u);
    EXPECT_EQ(queue.NumActive(), 0u);
}

TEST(RequestQueue, NeedsRoomForOne) {
    // The limit is refused in the constructor, so the null starter is never called.
    EXPECT_THROW(RequestQueue(0, nullptr), std::invalid_argument);
}

}  // namespace
}  // namespace app
