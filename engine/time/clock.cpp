#include "engine/time/clock.h"

#include <algorithm>

namespace engine {

void Frame::Advance(double now) {
    // A page that slept must not make everything jump; real time keeps its true pace.
    constexpr float LONGEST_STEP = 1.0f / 3.0f;
    const double passed = std::max(now - hostTime, 0.0);
    hostTime = now;
    realTime += passed;
    realDelta = static_cast<float>(passed);
    delta = std::min(realDelta, LONGEST_STEP) * timeScale;
    time += delta;
    ++count;
}

void Frame::Reset(double now) {
    count = 0;
    time = realTime = 0;
    hostTime = now;
    delta = realDelta = 0;
    timeScale = 1;
    targetRate = 60;
}

}  // namespace engine
