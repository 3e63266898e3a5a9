/*
 * Answers casts, sweeps and overlaps for a ball by handing a world-space copy of it to the
 * engine's shared functions. The copy is a capsule whose two ends coincide. Place makes it from
 * the local center and radius, and the queries read only the copy, so they see what the last Place
 * left.
 */
#include "engine/physics/sphere_collider.h"

namespace engine {

void SphereCollider::SetSphere(Vector3 newCenter, float newRadius) {
    center = newCenter;
    radius = newRadius;
    Changed();
}

Bounds SphereCollider::Place() {
    const Affine world(Pose().World());
    // Scales of 1, 2 and 1 turn a radius of 0.5 into 1.
    const float scale = std::max(world.x.Length(), std::max(world.y.Length(), world.z.Length()));
    const Vector3 place = world.Point(center);
    sphere = {place, place, std::fabs(radius) * scale};
    return sphere.Around();
}

std::optional<Impact> SphereCollider::Cast(const Ray& ray, float length) const {
    return engine::Cast(ray, length, sphere.from, sphere.radius);
}

Sweep SphereCollider::Meet(const Box& moving, Vector3 direction, float length, Impact& impact) const {
    return Move(moving, direction, length, sphere.from, sphere.radius, impact);
}

bool SphereCollider::Overlaps(const Box& box) const {
    return engine::Overlaps(box, sphere);
}
bool SphereCollider::Overlaps(const Capsule& capsule) const {
    return engine::Overlaps(sphere, capsule);
}
// Turns the question round, so that the other collider answers for a capsule.
bool SphereCollider::Overlaps(const Collider& other) const {
    return other.Overlaps(sphere);
}

Vector3 SphereCollider::Closest(Vector3 point) const {
    const Vector3 away = point - sphere.from;
    const float distance = away.Length();
    // A point inside is its own answer, which also avoids dividing by zero at the center.
    return distance > sphere.radius ? sphere.from + away * (sphere.radius / distance) : point;
}

}  // namespace engine
