// What rays meet in a home.
#pragma once

#include <embree3/rtcore.h>

#include "cloud/rendering/home.h"

namespace cloud::rendering {

struct Hit {
    Vector3 place, normal;
    Vector3 side;  // the normal of the flat triangle; both point to where the ray came from
    Vector2 texture;
    const Surface* surface;
};

constexpr float STEP_OFF = 2e-4f;  // from a surface, before the next ray starts

class Scene {
public:
    // Glass and bulbs only matter to rays that show a picture of what they meet. Lamplight shines through all
    // that lamps consist of.
    enum class Of { Everything, WhatKeepsLightOff, WhatKeepsLamplightOff };

    Scene(const Home& home, int threads);
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    bool Meet(const Ray& ray, Of things, Hit& hit) const;
    bool IsFree(Vector3 from, Vector3 way, float distance, Of things = Of::WhatKeepsLightOff) const;

private:
    void Fill(size_t part);
    void Describe(const Ray& ray, const RTCHit& found, Hit& hit) const;

    // Which of the parts count: the first so many.
    size_t CountOf(Of things) const {
        return things == Of::Everything ? 3 : things == Of::WhatKeepsLightOff ? 2 : 1;
    }

    const Home& home;
    std::array<size_t, 4> firsts;  // triangles of each part; the last is where they end
    RTCDevice device;
    std::array<RTCScene, 3> parts;  // what keeps all light off, then lamps, then glass and bulbs
};

}  // namespace cloud::rendering
