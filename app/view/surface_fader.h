// Makes surfaces see-through, and brings them back as they were.
#pragma once

#include <unordered_map>

#include "engine/graphics/material.h"

namespace engine {
class MeshRenderer;
}

namespace app {

class SurfaceFader {
public:
    enum class Pace { Slow, AtOnce };
    // What is already so, or on its way there, goes on. Hidden surfaces get materials of their own.
    void SetHidden(engine::MeshRenderer& surface, bool hide, Pace pace);
    void Advance(float seconds);

private:
    // A material that isn't as it is when everything is opaque.
    struct Fade {
        engine::Shared<engine::Material> material;
        float opacity;  // its own
        engine::BlendMode mode;
        bool isHidden = false;
        float time = 1;  // 1: it is over
    };
    Fade& Begin(const engine::Shared<engine::Material>& material);
    bool Step(Fade& fade, float time);  // true when the material is as it was

    std::unordered_map<uint32_t, Fade> fades;  // by the materials' numbers
    bool isFading = false;
};

}  // namespace app
