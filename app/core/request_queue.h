// Tasks of which only so many run at once; the others wait in line.
#pragma once

#include <cstdint>
#include <functional>
#include <queue>

#include "engine/time/routine.h"

namespace app {

class RequestQueue {
public:
    using Task = std::function<engine::Routine()>;
    using Starter = std::function<void(Task)>;  // starts a routine on whatever component owns the queue

    RequestQueue(uint32_t maxActive, Starter start);

    void Run(Task task);
    uint32_t NumActive() const { return numActive; }

private:
    class Place;
    engine::Routine Hold(Task task);

    uint32_t maxActive, numActive = 0;
    Starter start;
    std::queue<Task> waiting;
};

}  // namespace app
