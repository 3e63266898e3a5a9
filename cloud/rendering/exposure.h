// A picture while light falls on it: the longer, the less noise it has. Rays go where there still is some.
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

    // With so many rays through a pixel at most.
    Exposure(const Home& home, int width, int height, int mostRays, int threads);

    // Another ray through each pixel of the parts that aren't finished, and now and then a look at which are.
    // Stops in between when the time is up, but not before each pixel has a ray.
    void Continue(Time end);
    // Finishes the parts that are as clean as was ordered, by the noise that is left in each pixel.
    void FinishClean(const std::vector<float>& noise);

    const Photograph& Picture() const { return picture; }
    int Rounds() const { return rounds; }
    bool IsFinished() const { return unfinished.empty() || rounds >= mostRays; }
    // The share of all rays that there will be, if no more parts get clean.
    double Done() const;

private:
    void ExposeAll(Time end);
    void Expose(int x, int y);
    void Measure();

    const Home& home;
    PathTracer tracer;
    int mostRays, threads;
    int nextLook;  // round after which parts may be clean
    Photograph picture;
    int across, down;             // parts of the picture
    std::vector<int> unfinished;  // by their numbers, row by row
    int rounds = 0;
    double rays = 0;    // through a part, of all parts together
    float white = 100;  // brighter spots would fray the edges before them
    // Photographers expose twice, for the room and for what is seen through its windows.
    float behindGlass = 1;
};

// What eyes get used to: the light that falls on things in the room, whatever their colour. Nobody's get used
// to the dark entirely.
float UsualLight(const Photograph& picture);

}  // namespace cloud::rendering
