// Follows light through a home, from the eye backwards.
#pragma once

#include "cloud/rendering/light_cache.h"
#include "cloud/rendering/light_sources.h"

namespace cloud::rendering {

// What a ray from the eye has found.
struct Finding {
    Vector3 light;
    Vector3 color, normal;       // of the surface that is seen there
    bool isBehindGlass = false;  // of a window, in another light than the eye
};

class PathTracer {
public:
    PathTracer(const Home& home, int threads);

    Finding Follow(const Ray& ray, Dice& dice) const;

    // Light that came by a detour and is brighter than this is chance: it would stand as a single dot.
    // Behind glass, there may be more light than in the room.
    float brightest = 10, brightestBehindGlass = 10;
    // Of a lamp. Fainter light is looked for less often.
    float worthARay = 0.001f;
    float exposure = 0;  // once it is known
    // Eyes and photographers see to it that a lit lampshade is still cloth.
    float brightestShade = 10;
    // That the film takes for a light of one, once it is known: a sky that people have chosen keeps its
    // colours on it.
    std::optional<Vector3> white, whiteBehindGlass;

private:
    class Path;

    const Home& home;
    Scene scene;
    LightSources sources;
    mutable LightCache cache;  // grows with each path, from all threads
};

}  // namespace cloud::rendering
