// Directions by chance.
#pragma once

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/math/vector.h"

namespace cloud::rendering {

using engine::Vector2;
using engine::Vector3;

// Two directions across this one, and across each other.
inline std::pair<Vector3, Vector3> Across(Vector3 way) {
    const float sign = std::copysign(1.f, way.z), a = -1 / (sign + way.z), b = way.x * way.y * a;
    return {{1 + sign * way.x * way.x * a, sign * b, -sign * way.x}, {b, sign + way.y * way.y * a, -way.y}};
}

inline Vector2 InDisc(Vector2 chance) {
    const float radius = std::sqrt(chance.x), angle = 2 * engine::PI * chance.y;
    return {radius * std::cos(angle), radius * std::sin(angle)};
}

// As shares of two edges from the same corner.
inline Vector2 InTriangle(Vector2 chance) {
    const float away = std::sqrt(chance.x), across = away * chance.y;
    return {away - across, across};
}

inline Vector3 OnSphere(Vector2 chance) {
    const float height = 1 - 2 * chance.x, angle = 2 * engine::PI * chance.y,
                wide = std::sqrt(std::max(0.f, 1 - height * height));
    return {wide * std::cos(angle), height, wide * std::sin(angle)};
}

// As a dull surface throws light: the less, the flatter.
inline Vector3 AroundNormal(Vector3 normal, Vector2 chance) {
    const Vector2 disc = InDisc(chance);
    const auto [right, up] = Across(normal);
    return (right * disc.x + up * disc.y + normal * std::sqrt(std::max(0.f, 1 - chance.x))).Normalized();
}

}  // namespace cloud::rendering
