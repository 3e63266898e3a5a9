// The exact tests between two shapes in the world. They know nothing of objects.
#pragma once

#include <optional>

#include "engine/math/shapes.h"

namespace engine {

// Shapes that overlap by less than this only touch.
inline constexpr float TOUCH = 1e-5f;

// A matrix without perspective, cheap enough to be used for every corner.
struct Affine {
    Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    Affine() = default;
    Affine(Vector3 x, Vector3 y, Vector3 z, Vector3 origin) : x(x), y(y), z(z), origin(origin) {}
    explicit Affine(const Matrix4& a)
        : x{a.m[0], a.m[1], a.m[2]},
          y{a.m[4], a.m[5], a.m[6]},
          z{a.m[8], a.m[9], a.m[10]},
          origin(a.Position()) {}

    Vector3 Direction(Vector3 d) const { return x * d.x + y * d.y + z * d.z; }
    Vector3 Point(Vector3 p) const { return Direction(p) + origin; }
    Bounds Around(const Bounds& bounds) const {
        const Vector3 center = Point(bounds.Center()), reach = Reach(bounds.Size() * 0.5f);
        return {center - reach, center + reach};
    }
    // The half size of the box around a box, whose own half size is given.
    Vector3 Reach(Vector3 half) const {
        return {std::fabs(x.x) * half.x + std::fabs(y.x) * half.y + std::fabs(z.x) * half.z,
                std::fabs(x.y) * half.x + std::fabs(y.y) * half.y + std::fabs(z.y) * half.z,
                std::fabs(x.z) * half.x + std::fabs(y.z) * half.y + std::fabs(z.z) * half.z};
    }
};

struct Triangle {
    Vector3 a, b, c;

    Vector3 Facing() const { return Vector3::Cross(b - a, c - a); }  // as long as twice the area
};

struct Box {
    Affine pose;  // turned and placed, not scaled
    Vector3 half;

    Box() = default;
    Box(Vector3 center, Quaternion rotation, Vector3 halfSize);
    // The upright box of an object's own space under the object's pose. A sheared one is straightened.
    Box(const Affine& world, Vector3 center, Vector3 halfSize);

    // From the world into the box's own space. The difference comes first: it loses nothing far from the
    // origin.
    Vector3 ToLocal(Vector3 point) const { return DirectionToLocal(point - pose.origin); }
    Vector3 DirectionToLocal(Vector3 d) const {
        return {Vector3::Dot(pose.x, d), Vector3::Dot(pose.y, d), Vector3::Dot(pose.z, d)};
    }
    Triangle ToLocal(const Triangle& t) const { return {ToLocal(t.a), ToLocal(t.b), ToLocal(t.c)}; }
    Box ToLocal(const Box& other) const;
    Bounds Around(const Affine& space = {}) const;  // in the world, or in another space that it is seen from
};

// All points within a radius of a line; a sphere when the line has no length.
struct Capsule {
    Vector3 from, to;
    float radius = 0;

    Bounds Around() const;
};

// Where something that moves along a line first meets a surface.
struct Impact {
    float distance = 0;
    Vector3 normal;  // of the surface
    Vector3 point;
};

// Outcome of a sweep: what a box overlaps before it moves must be told from what it never meets.
enum class Sweep { Miss, Hit, StartsInside };

// Of length one. Unlike Normalized(), it serves the shortest: the facing of a small triangle.
inline Vector3 Unit(Vector3 v) {
    const float squared = v.LengthSquared();
    return squared > 1e-30f ? v / std::sqrt(squared) : Vector3{};
}

Vector3 ClosestPoint(const Triangle& triangle, Vector3 point);
Vector3 ClosestPoint(const Box& box, Vector3 point);

bool Overlaps(const Box& a, const Box& b);
bool Overlaps(const Box& box, const Capsule& capsule);
bool Overlaps(const Capsule& a, const Capsule& b);
bool Overlaps(const Triangle& triangle, const Capsule& capsule);
// The triangle lies in the space of an upright box around the origin.
bool Overlaps(Vector3 half, const Triangle& triangle);

// Rays start on what they touch. They ignore what they start in.
std::optional<Impact> Cast(const Ray& ray, float length, const Box& box);
std::optional<Impact> Cast(const Ray& ray, float length, Vector3 center, float radius);

// A box moves in a direction of length one until it meets something that stands still.
Sweep Move(const Box& box, Vector3 direction, float length, const Box& obstacle, Impact& impact);
Sweep Move(const Box& box, Vector3 direction, float length, Vector3 center, float radius, Impact& impact);
// The same against a triangle's front, in the space of an upright box around the origin. The point is left
// open.
Sweep Move(Vector3 half, Vector3 direction, float length, const Triangle& triangle, Impact& impact);
// A point that both share when the moved box touches the triangle.
Vector3 SharedPoint(Vector3 half, Vector3 way, const Triangle& triangle);

}  // namespace engine
