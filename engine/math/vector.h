// Points and directions in the left-handed world: x right, y up, z forward, in metres.
#pragma once

#include <cmath>

#include "engine/math/mathf.h"

namespace engine {

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    // Two points are the same when they lie less than 1e-5 apart.
    constexpr bool operator==(Vector2 o) const {
        const Vector2 d = *this - o;
        return d.x * d.x + d.y * d.y < 1e-10f;
    }

    float Length() const { return std::sqrt(x * x + y * y); }
    constexpr float LengthSquared() const { return x * x + y * y; }
    Vector2 Normalized() const {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vector2{};
    }
    static constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
    // Positive when b lies counter-clockwise of a.
    static constexpr float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
    static float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
    static Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }
};
constexpr Vector2 operator*(float s, Vector2 v) {
    return v * s;
}

struct Vector3 {
    float x = 0, y = 0, z = 0;

    static constexpr Vector3 Zero() { return {0, 0, 0}; }
    static constexpr Vector3 One() { return {1, 1, 1}; }
    static constexpr Vector3 Up() { return {0, 1, 0}; }
    static constexpr Vector3 Down() { return {0, -1, 0}; }
    static constexpr Vector3 Right() { return {1, 0, 0}; }
    static constexpr Vector3 Left() { return {-1, 0, 0}; }
    static constexpr Vector3 Forward() { return {0, 0, 1}; }
    static constexpr Vector3 Back() { return {0, 0, -1}; }

    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }

    constexpr Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 o) { return *this = *this + o; }
    constexpr Vector3& operator-=(Vector3 o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    // Two points are the same when they lie less than 1e-5 apart.
    constexpr bool operator==(Vector3 o) const { return (*this - o).LengthSquared() < 1e-10f; }

    float Length() const { return std::sqrt(LengthSquared()); }
    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    Vector3 Normalized() const {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vector3{};
    }

    static constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
    static constexpr Vector3 Cross(Vector3 a, Vector3 b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    static constexpr Vector3 Scale(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    static constexpr Vector3 Min(Vector3 a, Vector3 b) {
        return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
    }
    static constexpr Vector3 Max(Vector3 a, Vector3 b) {
        return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
    }
    static float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
    static Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * Clamp01(t); }
    // A step of at most `distance` towards the target, which it never passes.
    static Vector3 MoveTowards(Vector3 from, Vector3 to, float distance);
    // The part of a vector along a direction, and the part within the plane it is normal to.
    static Vector3 Project(Vector3 vector, Vector3 direction);
    static Vector3 ProjectOnPlane(Vector3 vector, Vector3 normal);
    static Vector3 Reflect(Vector3 direction, Vector3 normal);
    // Unsigned, in [0, 180]; zero when either vector has no length.
    static float Angle(Vector3 from, Vector3 to);
    // In [-180, 180], positive when the turn from → to is a positive rotation about the axis.
    static float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);
};
constexpr Vector3 operator*(float s, Vector3 v) {
    return v * s;
}

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vector4&) const = default;
};

}  // namespace engine
