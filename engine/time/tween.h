// Values that move to their goal over time: positions, sizes, colours, opacity.
#pragma once

#include <functional>

#include "engine/math/color.h"
#include "engine/object/object.h"
#include "engine/time/routine.h"

namespace engine {

// Each takes the passed share of the time, 0 to 1, to the covered share of the way.
namespace easing {
float Linear(float t);
float QuadIn(float t);
float QuadOut(float t);
float QuadInOut(float t);
float CubicIn(float t);
float CubicOut(float t);
float CubicInOut(float t);
float CircularIn(float t);
float CircularOut(float t);
float CircularInOut(float t);
float BackOut(float t);  // goes a little too far and returns
}  // namespace easing

// Whether people have asked their device to move things less: then they fade where they would slide. The host
// says so at the start.
struct Motion {
    static inline bool isReduced = false;
};

struct TweenOptions {
    float (*easing)(float) = easing::Linear;
    std::function<void()> onEnd{};
    bool realTime = false;  // goes on while scene time stands still
};

class Tween {
public:
    // Calls `step` with the covered share of the way, once a frame and at the end with exactly 1.
    // The tween ends with its owner; an owner of {} is nobody.
    static RoutineHandle Run(ObjectId owner, float seconds, std::function<void(float)> step,
                             TweenOptions options = {});

    template <class T>
    static RoutineHandle Value(ObjectId owner, T from, T to, float seconds, std::function<void(T)> step,
                               TweenOptions options = {}) {
        return Run(
            owner, seconds, [=](float way) { step(Between(from, to, way)); }, std::move(options));
    }

private:
    // Easings may pass the goal for a while, so the way is not held to 0…1.
    template <class T>
    static T Between(T from, T to, float way) {
        return from + (to - from) * way;
    }
    static Color Between(Color from, Color to, float way) { return Color::Lerp(from, to, way); }
};

}  // namespace engine
