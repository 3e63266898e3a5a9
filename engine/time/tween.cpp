/*
 * Turns passed time into a covered share of the way and hands it to a callback once a frame. Run
 * starts Move as a routine; Move measures the time, bends it with the chosen easing and waits for
 * the next frame. The first step is called before Run returns.
 */
#include "engine/time/tween.h"

#include <cmath>

#include "engine/time/clock.h"

namespace engine {
namespace easing {
namespace {

float Mirrored(float (*in)(float), float t) {
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

}  // namespace

float Linear(float t) {
    return t;
}
float QuadIn(float t) {
    return t * t;
}
float QuadOut(float t) {
    return 1 - QuadIn(1 - t);
}
float QuadInOut(float t) {
    return Mirrored(QuadIn, t);
}
float CubicIn(float t) {
    return t * t * t;
}
float CubicOut(float t) {
    return 1 - CubicIn(1 - t);
}
float CubicInOut(float t) {
    return Mirrored(CubicIn, t);
}
float CircularIn(float t) {
    return 1 - std::sqrt(1 - t * t);
}
float CircularOut(float t) {
    return 1 - CircularIn(1 - t);
}
float CircularInOut(float t) {
    return Mirrored(CircularIn, t);
}
// Starts at 0, peaks at about 1.1 near t = 0.58 and ends at 1.
float BackOut(float t) {
    const float rest = t - 1;
    return 1 + 2.70158f * rest * rest * rest + 1.70158f * rest * rest;
}

}  // namespace easing

namespace {

// Takes its parameters by value, as they must last across the waits.
Routine Move(float seconds, std::function<void(float)> step, TweenOptions options) {
    const auto now = [&options] { return options.realTime ? Frame::RealTime() : Frame::Time(); };
    const double start = now();
    // With 0 seconds the loop is skipped, so nothing is divided by zero.
    while (now() < start + seconds) {
        step(options.easing(static_cast<float>(now() - start) / seconds));
        co_await NextFrame();
    }
    // Bypasses the easing, so the goal is met exactly.
    step(1.0f);
    // Not reached by a tween that is stopped while it waits.
    if (options.onEnd) options.onEnd();
}

}  // namespace

RoutineHandle Tween::Run(ObjectId owner, float seconds, std::function<void(float)> step,
                         TweenOptions options) {
    return Routines::Start(Move(seconds, std::move(step), std::move(options)), owner);
}

}  // namespace engine
