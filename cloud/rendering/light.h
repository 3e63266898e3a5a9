// Sums that concern light of any colour.
#pragma once

#include <algorithm>

#include "engine/math/vector.h"

namespace cloud::rendering {

inline float Grey(engine::Vector3 light) {
    return engine::Vector3::Dot(light, {0.2126f, 0.7152f, 0.0722f});
}
inline float Highest(engine::Vector3 light) {
    return std::max({light.x, light.y, light.z});
}

// No brighter than this, in the same colour.
inline engine::Vector3 Capped(engine::Vector3 light, float most) {
    const float strength = Highest(light);
    return strength > most ? light * (most / strength) : light;
}

// The light that falls on a surface, by what comes from it, and back. Black surfaces count as nearly black.
constexpr float DARKEST_COLOR = 0.02f;
inline engine::Vector3 WithoutColor(engine::Vector3 light, engine::Vector3 color) {
    return {light.x / (color.x + DARKEST_COLOR), light.y / (color.y + DARKEST_COLOR),
            light.z / (color.z + DARKEST_COLOR)};
}
inline engine::Vector3 WithColor(engine::Vector3 light, engine::Vector3 color) {
    return engine::Vector3::Scale(light, color + engine::Vector3::One() * DARKEST_COLOR);
}
// The colour of a surface that is seen like this in such light.
inline engine::Vector3 ColorOf(engine::Vector3 seen, engine::Vector3 light) {
    const auto color = [](float part, float whole) { return std::max(part / whole, 1e-4f) - DARKEST_COLOR; };
    return {color(seen.x, light.x), color(seen.y, light.y), color(seen.z, light.z)};
}

}  // namespace cloud::rendering
