// A picture while light falls on it: the longer, the less noise it has.
#pragma once

#include <chrono>

#include "cloud/rendering/path_tracer.h"

namespace cloud::rendering {

// Sums of what the rays through a pixel have found.
struct Pixel {
    Vector3 light, color, normal;
    float behindGlass = 0;
    uint32_t rays = 0;

    void Add(const Pixel& other);
};

struct Photograph {
    int width = 0, height = 0;
    std::vector<Pixel> pixels;  // rows from the top

    // Each pixel holds what several held.
    Photograph Smaller(int times) const;
};

class Exposure {
public:
    using Time = std::chrono::steady_clock::time_point;

    // With so many rays through each pixel.
    Exposure(const Home& home, int width, int height, int ordered, int threads);

    // Another ray through each pixel. Stops in between when the time is up, but not before each pixel has
    // one.
    void Continue(Time end);

    const Photograph& Picture() const { return picture; }
    bool IsFinished() const { return rounds >= ordered; }
    double Done() const { return static_cast<double>(rounds) / ordered; }

private:
    void ExposeAll(Time end);
    void Expose(int x, int y);
    void Measure();

    const Home& home;
    PathTracer tracer;
    int ordered, threads;
    Photograph picture;
    int rounds = 0;
    float white = 100;  // brighter spots would fray the edges before them
    // Photographers expose twice, for the room and for what is seen through its windows.
    float behindGlass = 1;
};

// What eyes get used to: the light that falls on things in the room, whatever their colour.
float UsualLight(const Photograph& picture);
// Its colour, at a brightness of one, and what eyes that are used to it make of each channel.
Vector3 TintOf(const Photograph& picture);
Vector3 Balance(Vector3 tint, float evening);

}  // namespace cloud::rendering
