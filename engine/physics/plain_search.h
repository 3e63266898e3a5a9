// For tests: the same questions that spatial queries answer, put to every triangle in turn, in 64-bit numbers
// and by other mathematics. Slow, and simple enough to be believed.
#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "engine/physics/physics.h"

namespace engine::plain {

// Double-precision vector for the slow checks. Operators return new points and nothing is
// normalized on the way, so a caller that needs a unit length must bring one.
struct Point {
    double x = 0, y = 0, z = 0;

    Point() = default;
    Point(double x, double y, double z) : x(x), y(y), z(z) {}
    // Left implicit so that the engine's vectors can be passed straight to the functions below.
    Point(Vector3 v) : x(v.x), y(v.y), z(v.z) {}
    Point operator+(Point o) const { return {x + o.x, y + o.y, z + o.z}; }
    Point operator-(Point o) const { return {x - o.x, y - o.y, z - o.z}; }
    Point operator*(double s) const { return {x * s, y * s, z * s}; }
    double operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
};

inline double Dot(Point a, Point b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline Point Cross(Point a, Point b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline double Length(Point a) {
    return std::sqrt(Dot(a, a));
}

struct Face {
    Point a, b, c;
    // Not of unit length: it is twice the triangle's area long, so whoever wants a true distance
    // divides by its length. It points to the side that counts as outside.
    Point Normal() const { return Cross(b - a, c - a); }
    // The farthest point of a triangle from one corner is another corner, so a ball of this radius
    // around `a` covers the whole face. The quick rejections below rest on that.
    double Reach() const { return std::max(Length(b - a), Length(c - a)); }  // from the first corner
};

// A surface of triangles, a solid within such a surface, or a ball.
struct Shape {
    std::vector<Face> faces;
    bool isSolid = false;
    Point center;
    double radius = 0;  // 0: not a ball
    double reach = 0;   // everything is within this distance of the center; only saves time

    // A point is inside when it lies on or behind the plane of each face, which holds for convex
    // solids only. A mere surface never contains anything, hence the flag at the end. Balls are
    // dealt with by the callers before they get here.
    bool Contains(Point p) const {
        for (const Face& face : faces) {
            if (Dot(face.Normal(), p - face.a) > 0) return false;
        }
        return isSolid;
    }
};

// A box as a base and three unit edges, so that a point has the coordinates ±half.
struct Cuboid {
    Point center;
    std::array<Point, 3> axes;
    Point half;

    Cuboid(const OrientedBox& box, double grow = 0)
        : center(box.center),
          axes{Point(box.rotation * Vector3::Right()), Point(box.rotation * Vector3::Up()),
               Point(box.rotation * Vector3::Forward())},
          half(box.halfSize.x + grow, box.halfSize.y + grow, box.halfSize.z + grow) {}
    // The edges are perpendicular and of unit length, so three dot products undo the rotation.
    Point Local(Point p) const {
        return {Dot(axes[0], p - center), Dot(axes[1], p - center), Dot(axes[2], p - center)};
    }
};

inline double DistanceToLine(Point p, Point from, Point to) {
    const Point way = to - from;
    // The clamp keeps the nearest point between the two ends. The tiny divisor serves a segment
    // without length: 0 / 1e-300 gives t = 0, and the distance is that to `from`.
    const double t = std::clamp(Dot(p - from, way) / std::max(Dot(way, way), 1e-300), 0.0, 1.0);
    return Length(from + way * t - p);
}

inline double Distance(Point p, const Face& face) {
    const Point normal = face.Normal();
    // Height above the plane adds nothing to this product, so the test is whether the point's
    // shadow on the plane falls within the triangle. If it does, the plane is nearest, otherwise
    // one of the sides.
    const auto inside = [&](Point from, Point to) { return Dot(Cross(to - from, p - from), normal) >= 0; };
    if (inside(face.a, face.b) && inside(face.b, face.c) && inside(face.c, face.a)) {
        return std::fabs(Dot(p - face.a, normal)) / Length(normal);
    }
    return std::min({DistanceToLine(p, face.a, face.b), DistanceToLine(p, face.b, face.c),
                     DistanceToLine(p, face.c, face.a)});
}

// The least value of a function that first falls and then rises, and where it is.
template <class Function>
std::pair<double, double> Least(double low, double high, const Function& function) {
    // Each round drops the outer third that can't hold the lowest point. After 40 rounds (2/3)^40,
    // about 9e-8 of the range, is left.
    for (int i = 0; i < 40; ++i) {
        const double a = low + (high - low) / 3, b = high - (high - low) / 3;
        (function(a) < function(b) ? high : low) = function(a) < function(b) ? b : a;
    }
    return {function(low), low};
}

// Negative inside a solid. Distances above `most` needn't be right.
inline double Distance(Point from, Point to, const Shape& shape, double most) {
    if (shape.radius > 0) return DistanceToLine(shape.center, from, to) - shape.radius;
    if (DistanceToLine(shape.center, from, to) - shape.reach > most) return most;
    // Testing one end is enough: a segment that starts outside and enters the solid must cross a
    // face, where the search below finds about 0. The -1 is only a sign, not a depth.
    if (shape.Contains(from)) return -1;
    double least = most;
    for (const Face& face : shape.faces) {
        // No point of the face can be nearer than this difference, so a face that can't beat the
        // least so far is skipped.
        if (DistanceToLine(face.a, from, to) - face.Reach() > least) continue;
        least = std::min(least,
                         Least(0, 1, [&](double t) { return Distance(from + (to - from) * t, face); }).first);
    }
    return least;
}

// Zero inside the box. With half sizes of 1, the local point (3, 0, -2) is outside by (2, 0, 1),
// so its distance is the root of 5.
inline double Distance(Point p, const Cuboid& box) {
    const Point local = box.Local(p);
    Point outside;
    outside.x = std::max(std::fabs(local.x) - box.half.x, 0.0);
    outside.y = std::max(std::fabs(local.y) - box.half.y, 0.0);
    outside.z = std::max(std::fabs(local.z) - box.half.z, 0.0);
    return Length(outside);
}

// Cuts the triangle by the six planes of the box and looks whether something is left.
inline bool Overlaps(const Cuboid& box, const Face& face) {
    std::vector<Point> corners{box.Local(face.a), box.Local(face.b), box.Local(face.c)};
    for (int axis = 0; axis < 3; ++axis) {
        for (const double side : {-1.0, 1.0}) {
            std::vector<Point> left;
            for (size_t i = 0; i < corners.size(); ++i) {
                const Point p = corners[i], q = corners[(i + 1) % corners.size()];
                // The room left before the plane, negative beyond it. With half = 1 and side = 1,
                // a side from 0 to 3 has 1 and -2, so the cut is at 1 / (1 + 2) of the way, at
                // coordinate 1. A corner exactly on the plane stays, so touching counts as
                // overlap.
                const double in = box.half[axis] - side * p[axis], next = box.half[axis] - side * q[axis];
                if (in >= 0) left.push_back(p);
                if ((in < 0) != (next < 0)) left.push_back(p + (q - p) * (in / (in - next)));
            }
            corners = std::move(left);
        }
    }
    return !corners.empty();
}

inline bool Overlaps(const Cuboid& box, const Shape& shape) {
    // Unlike a face, a ball that merely touches the box doesn't overlap it.
    if (shape.radius > 0) return Distance(shape.center, box) < shape.radius;
    if (Distance(shape.center, box) > shape.reach) return false;
    for (const Face& face : shape.faces) {
        if (Distance(face.a, box) <= face.Reach() && Overlaps(box, face)) return true;
    }
    // Must come after the faces: once none of them meets the box, the box is wholly inside or
    // wholly outside, and any one of its points tells which.
    return shape.Contains(box.center);
}

// `way` must have unit length, as the ball's equation leaves out its square and the results are
// distances along it.
inline std::optional<double> Raycast(Point origin, Point way, const Shape& shape) {
    if (shape.radius > 0) {
        const Point away = origin - shape.center;
        const double b = Dot(away, way), c = Dot(away, away) - shape.radius * shape.radius;
        // No hit from within the ball, when heading away, or when passing by. From 5 away straight
        // at a ball of radius 1, b = -5 and c = 24, so the hit is at 5 - 1 = 4.
        return c < 0 || b > 0 || b * b < c ? std::nullopt : std::optional(-b - std::sqrt(b * b - c));
    }
    std::optional<double> nearest;
    // The ray counts as 100 long here, so surfaces and solids farther off are left out.
    if (DistanceToLine(shape.center, origin, origin + way * 100) > shape.reach) return nearest;
    for (const Face& face : shape.faces) {
        const Point normal = face.Normal();
        const double towards = Dot(normal, way);
        // Only fronts are hit. This also keeps a ray parallel to the plane from dividing by zero.
        if (towards >= 0) continue;
        const double distance = Dot(face.a - origin, normal) / towards;
        const Point p = origin + way * distance;
        const auto inside = [&](Point from, Point to) {
            return Dot(Cross(to - from, p - from), normal) >= 0;
        };
        if (distance < 0 || !inside(face.a, face.b) || !inside(face.b, face.c) || !inside(face.c, face.a))
            continue;
        nearest = std::min(nearest.value_or(INFINITE), distance);
    }
    return nearest;
}

// The first contact of the moving box with the triangle lies in a corner of the space of all contacts, which
// three of nine planes cut out: the triangle's sides and the box's faces, in coordinates along two sides and
// in time.
inline std::optional<double> BoxCast(const Cuboid& box, Point way, const Face& face) {
    struct Limit {
        Point slope;
        double most;
    };
    const Point a = box.Local(face.a), u = box.Local(face.b) - a, v = box.Local(face.c) - a;
    // Local subtracts the center again, so this is the movement itself in the box's axes.
    const Point moved = box.Local(box.center + way);
    std::array<Limit, 9> limits{{{{-1, 0, 0}, 0}, {{0, -1, 0}, 0}, {{1, 1, 0}, 1}}};
    for (int axis = 0; axis < 3; ++axis) {
        // A point a + u * s + v * t of the triangle, seen from the box at a given time, must stay
        // within both faces of this axis. With a box of half 1 moving along x towards a triangle
        // at x = 5, the first pair gives -time <= 1 - 5, so time is at least 4.
        limits[3 + axis] = {{u[axis], v[axis], -moved[axis]}, box.half[axis] - a[axis]};
        limits[6 + axis] = {{-u[axis], -v[axis], moved[axis]}, box.half[axis] + a[axis]};
    }
    std::optional<double> first;
    for (size_t i = 0; i < limits.size(); ++i) {
        for (size_t j = i + 1; j < limits.size(); ++j) {
            for (size_t k = j + 1; k < limits.size(); ++k) {
                const Limit &p = limits[i], &q = limits[j], &r = limits[k];
                const double volume = Dot(p.slope, Cross(q.slope, r.slope));
                // Planes that are parallel or meet in a common line, such as two opposite box
                // faces, cut out no single corner.
                if (std::fabs(volume) < 1e-12) continue;
                const Point corner = (Cross(q.slope, r.slope) * p.most + Cross(r.slope, p.slope) * q.most +
                                      Cross(p.slope, q.slope) * r.most) *
                                     (1 / volume);
                // The corner lies on three of the planes itself, so without the small allowance
                // rounding could throw out a true contact.
                const bool within = std::all_of(limits.begin(), limits.end(), [&](const Limit& one) {
                    return Dot(one.slope, corner) <= one.most + 1e-9;
                });
                if (within) first = std::min(first.value_or(INFINITE), corner.z);
            }
        }
    }
    return first;
}

inline std::optional<double> BoxCast(const Cuboid& box, Point way, const Shape& shape) {
    // A box that overlaps from the start reports no hit, just like one that misses. The searches
    // below rely on starting apart.
    if (Overlaps(box, shape)) return std::nullopt;
    if (shape.radius > 0) {
        // Moving the ball backwards past a resting box gives the same gaps as moving the box. The
        // gap falls and then rises, as Least requires.
        const auto gap = [&](double t) { return Distance(shape.center - way * t, box) - shape.radius; };
        auto [least, high] = Least(0, 100, gap);
        if (least > 0) return std::nullopt;
        double low = 0;
        // Halves the stretch between the start, where they are apart, and the closest approach,
        // where they meet, and so finds the first touch and not the deepest point.
        for (int i = 0; i < 60; ++i) (gap((low + high) / 2) > 0 ? low : high) = (low + high) / 2;
        return low;
    }
    const auto isFar = [&](Point p, double reach) {
        // A ball as large as the box's half diagonal covers it however it is turned, so its
        // center's path of 100 units is enough to rule things out.
        return DistanceToLine(p, box.center, box.center + way * 100) > reach + Length(box.half);
    };
    std::optional<double> nearest;
    if (isFar(shape.center, shape.reach)) return nearest;
    for (const Face& face : shape.faces) {
        if (Dot(face.Normal(), way) >= 0 || isFar(face.a, face.Reach())) continue;
        const auto distance = BoxCast(box, way, face);
        // The times of contact with one triangle form a single interval. As the box doesn't
        // overlap at time 0, a negative first contact means that the whole meeting lies behind.
        if (distance && *distance >= 0) nearest = std::min(nearest.value_or(INFINITE), *distance);
    }
    return nearest;
}

}  // namespace engine::plain
