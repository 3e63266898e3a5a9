/*
 * Combines promises without results, either side by side or one after another, into a single
 * promise that settles by their outcome.
 */
#include "engine/time/promise.h"

namespace engine {
namespace {

struct Steps {
    std::vector<std::function<Promise<>()>> list;
    Promise<> done;
};

// The steps are shared so that the list and the final promise outlive the call while a step is
// pending.
void RunFrom(size_t index, const std::shared_ptr<Steps>& steps) {
    // Steps that are settled when they return are passed in this loop, so that a long sequence needs no deep
    // stack.
    for (; index < steps->list.size(); ++index) {
        // Taking the function out of the list frees what it captured as soon as it has been
        // called.
        const Promise<> step = std::exchange(steps->list[index], {})();
        if (step.State() == PromiseState::Rejected) return steps->done.Reject(step.Reason());
        if (step.State() == PromiseState::Resolved) continue;
        step.WhenSettled([index, steps](const Promise<>& settled) {
            if (settled.State() == PromiseState::Rejected) return steps->done.Reject(settled.Reason());
            RunFrom(index + 1, steps);
        });
        return;
    }
    steps->done.Resolve();
}

}  // namespace

Promise<> All(const std::vector<Promise<>>& promises) {
    Promise<> all;
    const auto open = std::make_shared<size_t>(promises.size());
    // With no promises no callback would ever run to bring the count to 0.
    if (promises.empty()) all.Resolve();
    for (const Promise<>& one : promises) {
        one.WhenSettled([all, open](const Promise<>& settled) {
            // A rejection leaves the count above 0, and later rejections change nothing, as a
            // promise settles once.
            if (settled.State() == PromiseState::Rejected) return all.Reject(settled.Reason());
            if (--*open == 0) all.Resolve();
        });
    }
    return all;
}

Promise<> Sequence(std::vector<std::function<Promise<>()>> list) {
    const auto steps = std::make_shared<Steps>(Steps{std::move(list), {}});
    RunFrom(0, steps);
    return steps->done;
}

}  // namespace engine
