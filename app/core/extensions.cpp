#include "app/core/extensions.h"

#include "engine/time/log.h"

namespace app {

using engine::Promise;
using engine::Routine;

Routine Extensions::WaitUntilResolvedAllPromises(
    Promise<> currentPromise, std::vector<Promise<>> promisesToWaitUntilAllWillBeResolved) {
    engine::All(promisesToWaitUntilAllWillBeResolved).WhenSettled([=](const auto&) {
        currentPromise.Resolve();
    });
    co_await WaitUntilResolvedPromise(currentPromise);
}

Routine Extensions::WaitUntilResolvedSequentialPromises(
    Promise<> currentPromise,
    std::vector<std::function<Promise<>()>> promisesToWaitUntilAllIsSequentiallyResolved) {
    engine::Sequence(std::move(promisesToWaitUntilAllIsSequentiallyResolved)).WhenSettled([=](const auto&) {
        currentPromise.Resolve();
    });
    co_await WaitUntilResolvedPromise(currentPromise);
}

Promise<> Extensions::ProcessInParallelAllPromises(Promise<> promise,
                                                   const std::vector<Promise<>>& promises) {
    engine::All(promises)
        .Catch([](const std::string&) { engine::Log::Error("Error Processing promise"); })
        .Then([promise] { promise.Resolve(); });
    return promise;
}

engine::Vector3 Extensions::Centroid(std::span<const engine::Vector3> path) {
    engine::Vector3 sum;
    for (const engine::Vector3& point : path) sum += point;
    return sum / static_cast<float>(path.size());
}

}  // namespace app
