/*
 * Estimates a bar between the service's reports. It climbs to 40% over the loading time, then
 * counts down from the first reported progress; fill holds the estimate and shown trails it
 * smoothly. Take brings in a report, Advance must be called with the seconds passed.
 */
#include "app/render/queue/render_progress.h"

#include <algorithm>
#include <cmath>

#include "app/net/records/render_state.h"
#include "engine/math/random.h"

namespace app {

RenderProgress::RenderProgress(const RenderState& state) {
    // Nobody tells how long ago a render has begun that hasn't got anywhere yet.
    if (state.startTime != 0) loadingSecondsLeft *= engine::Random::Between(0.3f, 0.7f);
    Take(state);
    Advance(0);
    // A new bar starts at its estimate instead of sliding up from zero.
    shown = fill;
}

void RenderProgress::Take(const RenderState& state) {
    if (state.startTime != 0 || state.progress > 0) isWaiting = false;
    if (state.progress <= 0) return;
    timeLeft = state.secondsLeft;
    if (state.progress > fill || !isCountDown) {
        // A first report of 1% after loading has reached 40% counts down from 40%.
        CountDownFrom(std::max(state.progress, fill), state.secondsLeft);
    } else {
        // More time left lowers the target, so the bar stands still until the countdown has caught
        // up.
        secondsLeft = std::max(secondsLeft, state.secondsLeft);
    }
}

void RenderProgress::CountDownFrom(float percentage, double left) {
    isCountDown = true;
    fill = fixedPercentageFill = std::min(percentage, MAX_PERCENTAGE);
    secondsLeft = fixedSecondsLeft = left;
}

void RenderProgress::Advance(float seconds) {
    if (isWaiting) return;
    float target = 0;
    if (!isCountDown) {
        loadingSecondsLeft = std::max(loadingSecondsLeft - seconds, 0.0f);
        target = LOADING_MAX_PERCENTAGE * (1 - loadingSecondsLeft / LOADING_TIME_IN_SECONDS);
    } else if (fixedSecondsLeft > 0) {
        secondsLeft = std::max(secondsLeft - seconds * COUNTDOWN_SPEED, 0.0);
        // Started at 0.3 with 100 seconds left, after 500 seconds 50 remain: 1 - 0.7 * 0.5 = 0.65.
        target = 1 - (1 - fixedPercentageFill) * static_cast<float>(secondsLeft / fixedSecondsLeft);
    }
    fill = std::max(fill, std::min(target, MAX_PERCENTAGE));
    timeLeft = std::max(timeLeft - seconds, 0.0);

    constexpr float CATCHING_UP =
        3;  // seconds: what the service tells moves the bar, but doesn't make it jump
    // A step of 0.1 seconds closes a thirtieth of the gap; the cap at 1 prevents overshooting
    // after a long frame.
    shown += (fill - shown) * std::min(seconds / CATCHING_UP, 1.0f);
}

bool RenderProgress::IsRenderProcessFinish() const {
    return isCountDown && MAX_PERCENTAGE - fill < 0.1f;
}

std::string RenderProgress::PercentageText() const {
    return std::to_string(std::lround(shown * 100)) + "%";
}

std::string RenderProgress::TimeText() const {
    const auto all = static_cast<int64_t>(timeLeft);
    const int64_t hours = all / 3600 % 24, minutes = all / 60 % 60, seconds = all % 60;
    std::string text;
    if (hours > 0) text += std::to_string(hours) + "h:";
    if (minutes > 0) text += std::to_string(minutes) + "m:";
    if (seconds > 0) text += std::to_string(seconds) + "s";
    return text;
}

}  // namespace app
