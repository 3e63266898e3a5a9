// A picture while light falls on it: the longer, the less noise it has.
#pragma once

#include <chrono>

#include "cloud/rendering/path_tracer.h"

namespace cloud::rendering {

// Sums of what the rays through a pixel have found.
struct Pixel {
    Vector3 light[2];  // of every other ray; how the two differ tells the noise
    Vector3 color, normal, place;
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

    Exposure(const Home& home, int width, int height, int threads);

    // Another ray through each pixel. Stops in between when the time is up, but not before each has one.
    void Continue(Time end);
    const Photograph& Picture() const { return picture; }
    int Rounds() const { return rounds; }

private:
    void Expose(int x, int y);
    void Measure();

    const Home& home;
    PathTracer tracer;
    int threads;
    Photograph picture;
    int rounds = 0;
    float white = 100;  // brighter spots would fray the edges before them
    // Photographers expose twice, for the room and for what is seen through its windows.
    float behindGlass = 1;
};

// What eyes get used to: the light that falls on things in the room, whatever their colour. Nobody's get used
// to the dark entirely.
float UsualLight(const Photograph& picture);

}  // namespace cloud::rendering
