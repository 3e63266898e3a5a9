// Smooth chance, for what grows or drifts.
#pragma once

#include <cmath>
#include <cstdint>

namespace cloud::rendering {

// From 0 to 1, with so many waves in each direction, which repeats after 1.
inline float Waves(float x, float y, int across, int down) {
    const auto chance = [&](int i, int j) {
        uint32_t seed =
            static_cast<uint32_t>(i % across) * 374761393u + static_cast<uint32_t>(j % down) * 668265263u;
        seed = (seed ^ seed >> 13) * 1274126177u;
        return static_cast<float>((seed ^ seed >> 16) & 0xffff) / 65535;
    };
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const float column = (x - std::floor(x)) * static_cast<float>(across),
                row = (y - std::floor(y)) * static_cast<float>(down);
    const int i = static_cast<int>(column), j = static_cast<int>(row);
    const float s = ease(column - static_cast<float>(i)), t = ease(row - static_cast<float>(j));
    return std::lerp(std::lerp(chance(i, j), chance(i + 1, j), s),
                     std::lerp(chance(i, j + 1), chance(i + 1, j + 1), s), t);
}

}  // namespace cloud::rendering
