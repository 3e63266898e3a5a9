// A clear sky, and the park before it: seen behind windows as long as people choose no other, on the walk and
// in photographs. Light is in thousands of candela a square metre. A height is the sine of the angle above
// the horizon, a turn the angle along it.
//
// generate_eye.mjs makes the walk's of this file.
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/math/vector.h"

namespace engine::clear_sky {

constexpr float PICTURE_WHITE = 6;  // of a chosen sky's picture: as bright as a clear one near the sun
constexpr float ROOM_COLOR = 0.3f;  // of the sky's colour: eyes used to a room hardly see that it is blue

inline Vector3 Mild(Vector3 color, float share) {
    return Vector3{1, 1, 1} * (Vector3::Dot(color, Vector3{0.2126f, 0.7152f, 0.0722f}) * (1 - share)) +
           color * share;
}
inline float Smooth(float from, float to, float value) {
    float t = std::clamp((value - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

// From the haze above the horizon to the blue of the zenith.
inline float ShareOfBlue(float height) {
    return std::pow(std::max(height, 0.f), 0.55f);
}
inline Vector3 Air(float height) {
    return Vector3::Lerp(Vector3{4.6f, 5.2f, 5.9f}, Vector3{1.1f, 2, 4.2f}, ShareOfBlue(height));
}
// What things outdoors get from below it.
inline Vector3 Ground() {
    return Vector3{2.6f, 2.5f, 2.3f};
}
inline float ShareOfGround(float height) {
    return Smooth(0, -0.16f, height);
}

// Crowns before the sky and a lawn, out of focus.
inline Vector3 Park(float height, float turn) {
    float leaves =
        std::sin(41 * turn + 3 * std::sin(50 * height)) * std::sin(70 * height + 3 * std::sin(19 * turn));
    Vector3 trees =
        Vector3::Lerp(Vector3{0.55f, 0.7f, 0.32f}, Vector3{1.6f, 1.8f, 0.95f}, 0.5f + 0.5f * leaves);
    return Vector3::Lerp(trees, Vector3{2.8f, 3, 1.9f},
                         Smooth(0, -0.06f, height + 0.01f * std::sin(9 * turn)));
}
inline float ShareOfPark(float height, float turn) {
    return Smooth(0.015f, -0.015f,
                  height - 0.045f - 0.03f * std::sin(5 * turn + 1.3f) - 0.02f * std::sin(13 * turn) -
                      0.01f * std::sin(31 * turn + 0.7f));
}

}  // namespace engine::clear_sky
