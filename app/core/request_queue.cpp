#include "app/core/request_queue.h"

#include <stdexcept>

#include "engine/object/scene.h"

namespace app {

// Held by a running task, and given back however it ends: by itself, by an error or because it was stopped.
class RequestQueue::Place {
public:
    explicit Place(RequestQueue& owner) : queue(owner) { ++queue.numActive; }
    ~Place() {
        --queue.numActive;
        if (queue.waiting.empty() || engine::Scene::IsQuitting()) return;
        Task next = std::move(queue.waiting.front());
        queue.waiting.pop();
        queue.Run(std::move(next));
    }
    Place(const Place&) = delete;
    Place& operator=(const Place&) = delete;

private:
    RequestQueue& queue;
};

RequestQueue::RequestQueue(uint32_t most, Starter starter) : maxActive(most), start(std::move(starter)) {
    if (most == 0) throw std::invalid_argument("Must be at least one (maxActive)");
}

void RequestQueue::Run(Task task) {
    if (numActive < maxActive) {
        start([this, task = std::move(task)] { return Hold(task); });
    } else {
        waiting.push(std::move(task));
    }
}

engine::Routine RequestQueue::Hold(Task task) {
    const Place place(*this);
    co_await task();
}

}  // namespace app
