// Work shared among threads.
#pragma once

#include <atomic>
#include <thread>
#include <vector>

namespace cloud::rendering {

// Calls the action with each number below the count; whoever is free takes the next one.
template <class Action>
void ForEach(int count, int threads, const Action& action) {
    std::atomic<int> next = 0;
    const auto work = [&] {
        for (int i; (i = next++) < count;) action(i);
    };
    std::vector<std::jthread> others;
    for (int i = 1; i < std::min(threads, count); ++i) others.emplace_back(work);
    work();
}

}  // namespace cloud::rendering
