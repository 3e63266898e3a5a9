/*
 * Checks that ReadLine's deadline ends a program that keeps writing as well as a silent one. Wait
 * gives no exit code then, because a signal has ended the shell; a shell that finished by itself
 * would have one.
 */
#include "cloud/separate_process.h"

#include <gtest/gtest.h>

#include "headless/test_folder.h"

namespace cloud {
namespace {

using Clock = std::chrono::steady_clock;

TEST(SeparateProcessTest, EndsWhenItsTimeIsUpHoweverMuchItSays) {
    const headless::TestFolder folder;
    for (const char* deed : {"while sleep 0.01; do echo; done", "sleep 60"}) {
        const auto start = Clock::now();
        SeparateProcess process({"/bin/bash", "-c", deed}, folder.path / "errors");
        while (process.ReadLine(start + std::chrono::milliseconds(300))) {
        }
        EXPECT_FALSE(process.Wait()) << deed << " ended by itself";
        EXPECT_LT(Clock::now() - start, std::chrono::seconds(30)) << deed;
    }
}

}  // namespace
}  // namespace cloud
