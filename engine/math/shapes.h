// Boxes, rectangles, rays and planes.
#pragma once

#include "engine/math/matrix.h"

namespace engine {

// An axis-aligned box in space, kept as its corners; empty until something is included.
struct Bounds {
    Vector3 min{INFINITE, INFINITE, INFINITE};
    Vector3 max{-INFINITE, -INFINITE, -INFINITE};

    static Bounds Around(Vector3 center, Vector3 size) {
        // A negative size means the same box.
        const Vector3 half{std::fabs(size.x) / 2, std::fabs(size.y) / 2, std::fabs(size.z) / 2};
        return {center - half, center + half};
    }

    bool IsEmpty() const { return min.x > max.x; }
    Vector3 Center() const { return IsEmpty() ? Vector3{} : (min + max) * 0.5f; }
    Vector3 Size() const { return IsEmpty() ? Vector3{} : max - min; }
    void Include(Vector3 point) {
        min = Vector3::Min(min, point);
        max = Vector3::Max(max, point);
    }
    void Include(const Bounds& o) {
        min = Vector3::Min(min, o.min);
        max = Vector3::Max(max, o.max);
    }
    bool Contains(Vector3 p) const {
        return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y && p.z >= min.z && p.z <= max.z;
    }
    bool Intersects(const Bounds& o) const {
        return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y &&
               min.z <= o.max.z && max.z >= o.min.z;
    }
    Vector3 ClosestPoint(Vector3 p) const { return Vector3::Max(min, Vector3::Min(max, p)); }
    // The box around this box after a change of pose.
    Bounds Transformed(const Matrix4& pose) const;
};

// An area of the screen or of a picture, from its lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    float Left() const { return x; }
    float Right() const { return x + width; }
    float Bottom() const { return y; }
    float Top() const { return y + height; }
    Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    Vector2 Size() const { return {width, height}; }
    bool Contains(Vector2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool Overlaps(const Rect& o) const {
        return x < o.Right() && o.x < Right() && y < o.Top() && o.y < Top();
    }
    bool operator==(const Rect&) const = default;
};

struct Ray {
    Vector3 origin;
    Vector3 direction;  // of length one

    Vector3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {
    Vector3 normal;
    float distance = 0;  // along the normal, from the plane to the origin

    static Plane Through(Vector3 point, Vector3 normal) {
        const Vector3 unit = normal.Normalized();
        return {unit, -Vector3::Dot(unit, point)};
    }
    float SignedDistance(Vector3 p) const { return Vector3::Dot(normal, p) + distance; }
    // Whether the ray meets the plane ahead of its origin; `enter` is where.
    bool Raycast(const Ray& ray, float& enter) const;
};

}  // namespace engine
