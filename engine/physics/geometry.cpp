/*
 * Tests boxes, capsules, spheres, triangles and rays against each other: whether they overlap,
 * where a ray enters and how far a box can move. Overlap tests and sweeps of a box work in its own
 * space, where it is upright around the origin; EachAxis feeds the same axes to OverlapsUpright
 * and MoveUpright. Overlap tests take the shapes smaller by TOUCH, so that mere contact does not
 * count. The functions share no state, and an Impact passed by reference is of use only after
 * Sweep::Hit.
 */
#include "engine/physics/geometry.h"

#include <array>

namespace engine {
namespace {

// Directions closer to the one of travel than this are parallel to it.
constexpr float PARALLEL = 1e-5f;
constexpr Vector3 AXES[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};

Vector3 Clamp(Vector3 p, Vector3 half) {
    return Vector3::Max(-half, Vector3::Min(half, p));
}

// Half the length of the box's shadow on the axis: half sizes (1, 2, 3) on the axis (0.6, 0.8, 0)
// give 0.6 + 1.6 = 2.2.
float Radius(Vector3 half, Vector3 axis) {
    return std::fabs(axis.x) * half.x + std::fabs(axis.y) * half.y + std::fabs(axis.z) * half.z;
}

// --- Separating axes, in the space of an upright box around the origin ---

struct Extent {
    float min, max;
};

struct OtherBox {
    const Box& box;

    Extent Along(Vector3 axis) const {
        const float center = Vector3::Dot(box.pose.origin, axis);
        const float radius = Radius(box.half, box.DirectionToLocal(axis));
        return {center - radius, center + radius};
    }
    std::array<Vector3, 3> Faces() const { return {box.pose.x, box.pose.y, box.pose.z}; }
    std::array<Vector3, 3> Edges() const { return Faces(); }
};

struct OtherTriangle {
    const Triangle& triangle;

    Extent Along(Vector3 axis) const {
        const float a = Vector3::Dot(triangle.a, axis);
        const float b = Vector3::Dot(triangle.b, axis);
        const float c = Vector3::Dot(triangle.c, axis);
        return {std::min(a, std::min(b, c)), std::max(a, std::max(b, c))};
    }
    std::array<Vector3, 1> Faces() const { return {Unit(triangle.Facing())}; }
    std::array<Vector3, 3> Edges() const {
        return {Unit(triangle.b - triangle.a), Unit(triangle.c - triangle.b), Unit(triangle.a - triangle.c)};
    }
};

// Two convex shapes are apart when they are along one of these axes. False from the visitor ends the walk.
template <class Other, class Visitor>
bool EachAxis(const Other& other, const Visitor& visit) {
    // At most 3 + 3 + 9 = 15 axes for a box and 3 + 1 + 9 = 13 for a triangle. The plain ones come
    // first, as a single gap ends the walk.
    for (const Vector3 axis : AXES) {
        if (!visit(axis)) return false;
    }
    for (const Vector3 axis : other.Faces()) {
        if (!visit(axis)) return false;
    }
    for (const Vector3 edge : other.Edges()) {
        for (const Vector3 axis : AXES) {
            const Vector3 across = Vector3::Cross(axis, edge);
            // Nearly parallel edges give a cross product too short for a dependable direction, so
            // it is left out.
            const float squared = across.LengthSquared();
            if (squared > 1e-10f && !visit(across / std::sqrt(squared))) return false;
        }
    }
    return true;
}

template <class Other>
bool OverlapsUpright(Vector3 half, const Other& other) {
    return EachAxis(other, [&](Vector3 axis) {
        // Shapes that reach into each other by no more than TOUCH along an axis are still apart.
        const float radius = Radius(half, axis) - TOUCH;
        const Extent extent = other.Along(axis);
        return extent.min < radius && extent.max > -radius;
    });
}

template <class Other>
Sweep MoveUpright(Vector3 half, Vector3 direction, float length, const Other& other, Impact& impact) {
    // Each axis gives a span of travel in which the shapes overlap along it. The latest entry is
    // the moment of contact, and its axis gives the normal; it must come before the earliest exit.
    // With a radius of 1, another shape from 5 to 7 and speed 0.5, leaving TOUCH aside, entry is
    // at 8 and exit at 16.
    float enter = -INFINITE, leave = INFINITE, enterSpeed = 1;
    const bool meets = EachAxis(other, [&](Vector3 axis) {
        const float radius = Radius(half, axis) - TOUCH;
        const Extent extent = other.Along(axis);
        const float speed = Vector3::Dot(direction, axis);
        if (std::fabs(speed) < PARALLEL) return extent.min < radius && extent.max > -radius;
        const float toMin = (extent.min - radius) / speed, toMax = (extent.max + radius) / speed;
        const float first = std::min(toMin, toMax);
        if (first > enter) {
            enter = first;
            enterSpeed = std::fabs(speed);
            impact.normal = speed > 0 ? -axis : axis;
        }
        leave = std::min(leave, std::max(toMin, toMax));
        return enter < leave && enter <= length && leave > 0;
    });
    if (!meets) return Sweep::Miss;
    if (enter < 0) return Sweep::StartsInside;
    // The radius was short by TOUCH, which delays entry by TOUCH / enterSpeed. This takes the
    // delay back, but not to before the start.
    impact.distance = std::max(enter - TOUCH / enterSpeed, 0.0f);
    return Sweep::Hit;
}

// --- Distances ---

float PointToLineSquared(Vector3 point, Vector3 from, Vector3 to) {
    const Vector3 way = to - from;
    const float squared = way.LengthSquared();
    const float t = squared > 0 ? Clamp01(Vector3::Dot(point - from, way) / squared) : 0.0f;
    return (from + way * t - point).LengthSquared();
}

float LineToLineSquared(const Capsule& a, const Capsule& b) {
    const Vector3 u = a.to - a.from, v = b.to - b.from, w = a.from - b.from;
    const float uu = u.LengthSquared(), vv = v.LengthSquared(), uv = Vector3::Dot(u, v);
    const float uw = Vector3::Dot(u, w), vw = Vector3::Dot(v, w);
    const float determinant = uu * vv - uv * uv;
    // Where they run in parallel, one of the ends is as near as anything between them.
    float least =
        std::min(std::min(PointToLineSquared(a.from, b.from, b.to), PointToLineSquared(a.to, b.from, b.to)),
                 std::min(PointToLineSquared(b.from, a.from, a.to), PointToLineSquared(b.to, a.from, a.to)));
    if (determinant > 1e-7f * uu * vv) {
        // The nearest points of the endless lines count only if both lie between the ends. For (0,
        // 0, 0) to (2, 0, 0) against (1, -1, 1) to (1, 1, 1), s and t are 0.5 and the squared
        // distance falls from 2 to 1.
        const float s = (uv * vw - vv * uw) / determinant, t = (uu * vw - uv * uw) / determinant;
        if (s > 0 && s < 1 && t > 0 && t < 1) least = std::min(least, (w + u * s - v * t).LengthSquared());
    }
    return least;
}

// From an upright box around the origin to a line: the slope of the squared distance along the line never
// falls and is straight between the places where the line crosses one of the six planes.
float LineToBoxSquared(Vector3 half, Vector3 from, Vector3 to) {
    const Vector3 way = to - from;
    const auto outside = [&](float t) {
        const Vector3 p = from + way * t;
        return p - Clamp(p, half);
    };
    const auto slope = [&](float t) { return Vector3::Dot(outside(t), way); };
    float low = 0, high = 1, lowSlope = slope(0), highSlope = slope(1);
    if (lowSlope >= 0) return outside(0).LengthSquared();
    if (highSlope <= 0) return outside(1).LengthSquared();
    for (int axis = 0; axis < 3; ++axis) {
        for (const float plane : {-half[axis], half[axis]}) {
            // Where the line runs parallel to the plane, this is infinite or NaN; the negated test
            // skips both.
            const float t = (plane - from[axis]) / way[axis];
            if (!(t > low && t < high)) continue;
            const float there = slope(t);
            (there < 0 ? low : high) = t;
            (there < 0 ? lowSlope : highSlope) = there;
        }
    }
    // No plane crosses the remaining stretch, so its slope is straight. lowSlope is below zero and
    // highSlope is not, so the divisor cannot be zero. Between 0.2 with slope -1 and 0.6 with
    // slope 3, the zero lies at 0.2 + 0.4 / 4 = 0.3.
    return outside(low + (high - low) * lowSlope / (lowSlope - highSlope)).LengthSquared();
}

bool IsWithin(float squaredDistance, float radius) {
    // Without the test of reach, a negative one would be squared into a positive limit.
    const float reach = radius - TOUCH;
    return reach > 0 && squaredDistance < reach * reach;
}

}  // namespace

Box::Box(Vector3 center, Quaternion rotation, Vector3 halfSize) {
    const Quaternion turn = rotation.Normalized();
    pose = {turn * Vector3::Right(), turn * Vector3::Up(), turn * Vector3::Forward(), center};
    half = {std::fabs(halfSize.x), std::fabs(halfSize.y), std::fabs(halfSize.z)};
}

Box::Box(const Affine& world, Vector3 center, Vector3 halfSize) {
    // All scale goes into the half sizes. The pose keeps directions of length one, which Radius
    // and the axis tests count on.
    half = {world.x.Length() * std::fabs(halfSize.x), world.y.Length() * std::fabs(halfSize.y),
            world.z.Length() * std::fabs(halfSize.z)};
    // An axis without a size takes its direction from the others.
    Vector3 x = Unit(world.x), y = Unit(world.y);
    const Vector3 z = Unit(world.z);
    if (x == Vector3{}) x = Unit(Vector3::Cross(y, z));
    if (x == Vector3{})
        x = Unit(Vector3::Cross(std::fabs(y.x) < 0.5f ? AXES[0] : AXES[1], y == Vector3{} ? z : y));
    if (x == Vector3{}) x = AXES[0];
    // Axes of a sheared transform are not square to each other, so the part along x is taken out
    // of y: (0.6, 0.8, 0) with x = (1, 0, 0) becomes (0, 1, 0).
    y = Unit(y - x * Vector3::Dot(x, y));
    if (y == Vector3{}) y = Unit(Vector3::Cross(z, x));
    if (y == Vector3{}) y = Unit(Vector3::Cross(std::fabs(x.x) < 0.5f ? AXES[0] : AXES[1], x));
    pose = {x, y, Vector3::Cross(x, y), world.Point(center)};
}

Box Box::ToLocal(const Box& other) const {
    Box local;
    local.pose = {DirectionToLocal(other.pose.x), DirectionToLocal(other.pose.y),
                  DirectionToLocal(other.pose.z), ToLocal(other.pose.origin)};
    local.half = other.half;
    return local;
}

Bounds Box::Around(const Affine& space) const {
    const Affine seen{space.Direction(pose.x), space.Direction(pose.y), space.Direction(pose.z), {}};
    const Vector3 center = space.Point(pose.origin), reach = seen.Reach(half);
    return {center - reach, center + reach};
}

Bounds Capsule::Around() const {
    const Vector3 reach{radius, radius, radius};
    return {Vector3::Min(from, to) - reach, Vector3::Max(from, to) + reach};
}

Vector3 ClosestPoint(const Triangle& t, Vector3 p) {
    // Which corner, edge or the face itself the point lies in front of, by its barycentric coordinates.
    const Vector3 ab = t.b - t.a, ac = t.c - t.a;
    const float d1 = Vector3::Dot(ab, p - t.a), d2 = Vector3::Dot(ac, p - t.a);
    if (d1 <= 0 && d2 <= 0) return t.a;
    const float d3 = Vector3::Dot(ab, p - t.b), d4 = Vector3::Dot(ac, p - t.b);
    if (d3 >= 0 && d4 <= d3) return t.b;
    const float d5 = Vector3::Dot(ab, p - t.c), d6 = Vector3::Dot(ac, p - t.c);
    if (d6 >= 0 && d5 <= d6) return t.c;
    // For the triangle (0, 0, 0), (2, 0, 0), (0, 2, 0) and p = (1, -1, 0), d1 is 2, d3 is -2 and
    // vc is -8. The point lies in front of edge ab, and 2 / 4 along it gives (1, 0, 0).
    const float vc = d1 * d4 - d3 * d2;
    if (vc <= 0 && d1 >= 0 && d3 <= 0) return t.a + ab * (d1 / (d1 - d3));
    const float vb = d5 * d2 - d1 * d6;
    if (vb <= 0 && d2 >= 0 && d6 <= 0) return t.a + ac * (d2 / (d2 - d6));
    const float va = d3 * d6 - d5 * d4;
    if (va <= 0 && d4 >= d3 && d5 >= d6) return t.b + (t.c - t.b) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
    const float sum = va + vb + vc;
    return t.a + ab * (vb / sum) + ac * (vc / sum);
}

Vector3 ClosestPoint(const Box& box, Vector3 point) {
    return box.pose.Point(Clamp(box.ToLocal(point), box.half));
}

bool Overlaps(const Box& a, const Box& b) {
    return OverlapsUpright(a.half, OtherBox{a.ToLocal(b)});
}

bool Overlaps(const Box& box, const Capsule& capsule) {
    return IsWithin(LineToBoxSquared(box.half, box.ToLocal(capsule.from), box.ToLocal(capsule.to)),
                    capsule.radius);
}

bool Overlaps(const Capsule& a, const Capsule& b) {
    return IsWithin(LineToLineSquared(a, b), a.radius + b.radius);
}

bool Overlaps(const Triangle& t, const Capsule& capsule) {
    const auto near = [&](Vector3 p) {
        return IsWithin((ClosestPoint(t, p) - p).LengthSquared(), capsule.radius);
    };
    if (near(capsule.from)) return true;
    const Vector3 way = capsule.to - capsule.from;
    // A capsule without length is a sphere, which the test of its one end has settled.
    if (way.LengthSquared() == 0) return false;
    if (near(capsule.to)) return true;
    const Vector3 facing = t.Facing();
    const float before = Vector3::Dot(facing, capsule.from - t.a),
                behind = Vector3::Dot(facing, capsule.to - t.a);
    // The middle line passes through the plane here: 1 before and -3 behind put the crossing a
    // quarter along the way. Only the ratio counts, so facing needs no length of one.
    if (before * behind < 0 && near(capsule.from + way * (before / (before - behind)))) return true;
    return Overlaps(Capsule{t.a, t.b, 0}, capsule) || Overlaps(Capsule{t.b, t.c, 0}, capsule) ||
           Overlaps(Capsule{t.c, t.a, 0}, capsule);
}

bool Overlaps(Vector3 half, const Triangle& triangle) {
    return OverlapsUpright(half, OtherTriangle{triangle});
}

std::optional<Impact> Cast(const Ray& ray, float length, const Box& box) {
    const Vector3 away = ray.origin - box.pose.origin;
    float enter = -INFINITE, leave = length;
    Vector3 normal;
    const Vector3 axes[] = {box.pose.x, box.pose.y, box.pose.z};
    for (int axis = 0; axis < 3; ++axis) {
        const float start = Vector3::Dot(away, axes[axis]), speed = Vector3::Dot(ray.direction, axes[axis]);
        const float half = box.half[axis];
        if (std::fabs(speed) < 1e-12f) {
            if (std::fabs(start) > half) return std::nullopt;
            continue;
        }
        // The near face is the one against the motion: a start of -5, half of 1 and speed 1 give 4
        // for the near and 6 for the far one.
        const float first = ((speed > 0 ? -half : half) - start) / speed;
        const float last = ((speed > 0 ? half : -half) - start) / speed;
        if (first > enter) {
            enter = first;
            normal = speed > 0 ? -axes[axis] : axes[axis];
        }
        leave = std::min(leave, last);
    }
    // An entry before the origin means that the ray starts inside the box or past it, which gives
    // no impact. Up to TOUCH before it counts as starting on the surface.
    if (enter > leave || enter < -TOUCH) return std::nullopt;
    enter = std::max(enter, 0.0f);
    return Impact{enter, normal, ray.At(enter)};
}

std::optional<Impact> Cast(const Ray& ray, float length, Vector3 center, float radius) {
    const float along = Vector3::Dot(center - ray.origin, ray.direction);
    // Counts on a direction of length one. With along 10, aside 9 and radius 5, the ray enters at
    // 10 - sqrt(25 - 9) = 6.
    const float aside = (ray.At(along) - center).LengthSquared();
    if (aside > radius * radius) return std::nullopt;
    const float enter = along - std::sqrt(radius * radius - aside);
    if (enter > length || enter < -TOUCH) return std::nullopt;
    const float distance = std::max(enter, 0.0f);
    const Vector3 point = ray.At(distance);
    return Impact{distance, Unit(point - center), point};
}

Sweep Move(const Box& box, Vector3 direction, float length, const Box& obstacle, Impact& impact) {
    const Vector3 way = box.DirectionToLocal(direction);
    const Box other = box.ToLocal(obstacle);
    const Sweep outcome = MoveUpright(box.half, way, length, OtherBox{other}, impact);
    if (outcome != Sweep::Hit) return outcome;
    // Going to and fro between two convex shapes that touch ends where they do.
    const Vector3 moved = way * impact.distance;
    Vector3 point = other.pose.origin;
    // Each round ends on the obstacle, so the point lies on it. Everything is still in the space
    // of the box and goes back to the world below.
    for (int i = 0; i < 16; ++i) point = ClosestPoint(other, moved + Clamp(point - moved, box.half));
    impact.point = box.pose.Point(point);
    impact.normal = box.pose.Direction(impact.normal);
    return outcome;
}

Sweep Move(const Box& box, Vector3 direction, float length, Vector3 center, float radius, Impact& impact) {
    const Vector3 start = box.ToLocal(center), way = -box.DirectionToLocal(direction);
    // The distance is a convex function of the way, so Newton's method comes ever nearer and never passes the
    // end.
    float distance = 0;
    for (int i = 0; i < 32; ++i) {
        const Vector3 at = start + way * distance;
        const Vector3 outside = at - Clamp(at, box.half);
        const float gap = outside.Length() - radius;
        // Later rounds pass the contact by rounding at most, so only the first can tell a start
        // inside.
        if (i == 0 && gap < -TOUCH) return Sweep::StartsInside;
        const Vector3 normal = Unit(outside);
        const float speed = -Vector3::Dot(way, normal);
        // The sphere comes no nearer, and as the distance is convex it will not do so further on.
        // This stands before the hit, so a box that touches and moves away misses.
        if (speed < PARALLEL) return Sweep::Miss;
        const float next = distance + gap / speed;
        // The second condition ends the search when the step is too small to change a float.
        if (gap < TOUCH || next == distance) {
            impact.distance = std::max(next, 0.0f);
            // Turned round, the normal points from the sphere to the box, and so also from the
            // center to the point of contact.
            impact.normal = -box.pose.Direction(normal);
            impact.point = center + impact.normal * radius;
            return Sweep::Hit;
        }
        if (next > length) return Sweep::Miss;
        distance = next;
    }
    return Sweep::Miss;
}

Sweep Move(Vector3 half, Vector3 direction, float length, const Triangle& triangle, Impact& impact) {
    const Sweep outcome = MoveUpright(half, direction, length, OtherTriangle{triangle}, impact);
    if (outcome != Sweep::Hit) return outcome;
    // A triangle is hit only by motion against its facing, while a start inside is reported above
    // whichever way the box moves. impact.point is not set here; SharedPoint gives one.
    return Vector3::Dot(Unit(triangle.Facing()), direction) < -PARALLEL ? Sweep::Hit : Sweep::Miss;
}

// Goes to and fro between the box after its way and the triangle, both given in the space of the
// box before the move. Each round ends on the triangle, so the result lies on it even if the two
// do not quite touch.
Vector3 SharedPoint(Vector3 half, Vector3 way, const Triangle& triangle) {
    Vector3 point = (triangle.a + triangle.b + triangle.c) / 3;
    for (int i = 0; i < 16; ++i) point = ClosestPoint(triangle, way + Clamp(point - way, half));
    return point;
}

}  // namespace engine
