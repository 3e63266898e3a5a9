// The time of the present frame, the same for everybody who asks within it.
#pragma once

#include <cstdint>

namespace engine {

class Frame {
public:
    static uint64_t Count() { return count; }
    // Scene time stands still while its scale is 0; real time never does.
    static double Time() { return time; }
    static double RealTime() { return realTime; }
    static double Began() { return hostTime; }  // on the host's clock
    static float Delta() { return delta; }
    static float RealDelta() { return realDelta; }
    static void SetTimeScale(float scale) { timeScale = scale; }

    // Frames a second that the host aims at; 0: as many as the screen shows.
    static void SetTargetRate(int framesPerSecond) { targetRate = framesPerSecond; }
    static int TargetRate() { return targetRate; }

    // Begins the next frame; `now` is the host's clock in seconds.
    static void Advance(double now);
    // Forgets everything, for a new engine.
    static void Reset(double now);

private:
    static inline uint64_t count = 0;
    static inline double time = 0, realTime = 0, hostTime = 0;
    static inline float delta = 0, realDelta = 0, timeScale = 1;
    static inline int targetRate = 60;
};

}  // namespace engine
