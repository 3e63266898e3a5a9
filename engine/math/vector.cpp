/*
 * Holds the longer vector operations: stepping, projecting, reflecting and measuring angles, with
 * guards where a length divides.
 */
#include "engine/math/vector.h"

namespace engine {

Vector3 Vector3::MoveTowards(Vector3 from, Vector3 to, float distance) {
    const Vector3 way = to - from;
    const float length = way.Length();
    // The zero test matters for a negative distance, which the first test lets through to the
    // division.
    return length <= distance || length == 0.0f ? to : from + way / length * distance;
}

Vector3 Vector3::Project(Vector3 vector, Vector3 direction) {
    const float square = direction.LengthSquared();
    return square < std::numeric_limits<float>::min() ? Zero()
                                                      : direction * (Dot(vector, direction) / square);
}

Vector3 Vector3::ProjectOnPlane(Vector3 vector, Vector3 normal) {
    return vector - Project(vector, normal);
}

Vector3 Vector3::Reflect(Vector3 direction, Vector3 normal) {
    return direction - normal * (2.0f * Dot(direction, normal));
}

float Vector3::Angle(Vector3 from, Vector3 to) {
    const float lengths = std::sqrt(from.LengthSquared() * to.LengthSquared());
    if (lengths < 1e-15f) return 0.0f;
    // Rounding can push the quotient past 1, where acos gives NaN.
    return std::acos(std::clamp(Dot(from, to) / lengths, -1.0f, 1.0f)) * DEGREES;
}

float Vector3::SignedAngle(Vector3 from, Vector3 to, Vector3 axis) {
    const float angle = Angle(from, to);
    // Angle() has no sign; the side of the axis on which the cross product lies supplies it.
    return Dot(axis, Cross(from, to)) < 0.0f ? -angle : angle;
}

}  // namespace engine
