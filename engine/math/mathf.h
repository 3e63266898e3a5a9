// Scalar helpers shared by everything that measures: degrees, tolerances and rounding as users see them.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

inline constexpr float PI = 3.14159265358979323846f;
inline constexpr float DEGREES = 180.0f / PI;  // radians * DEGREES
inline constexpr float RADIANS = PI / 180.0f;  // degrees * RADIANS
inline constexpr float INFINITE = std::numeric_limits<float>::infinity();

inline float Clamp01(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}
inline float Lerp(float from, float to, float t) {
    return from + (to - from) * Clamp01(t);
}

// Halves go to the even neighbour: 0.5 → 0, 1.5 → 2.
inline float Round(float value) {
    return std::nearbyint(value);
}
inline int RoundToInt(float value) {
    return static_cast<int>(std::nearbyint(value));
}

// Equal within what 32-bit arithmetic loses, for values of any size.
inline bool Approximately(float a, float b) {
    const float largest = std::max(std::fabs(a), std::fabs(b));
    return std::fabs(b - a) < std::max(1e-6f * largest, 8.0f * std::numeric_limits<float>::denorm_min());
}

// The angle in [0, length).
inline float Repeat(float value, float length) {
    const float rest = value - std::floor(value / length) * length;
    return rest >= length ? 0.0f : std::max(rest, 0.0f);
}

// The shortest way from one angle to another, in (-180, 180].
inline float DeltaAngle(float from, float to) {
    const float delta = Repeat(to - from, 360.0f);
    return delta > 180.0f ? delta - 360.0f : delta;
}

}  // namespace engine
