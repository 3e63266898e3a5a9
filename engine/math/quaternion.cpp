/*
 * Makes, combines and reads rotations as quaternions, where w is the cosine of half the angle.
 * Euler() is built from AngleAxis(), and LookRotation() from three axes that FromAxes() turns into
 * a quaternion. Slerp(), Angle(), EulerAngles() and Inverse() normalise their input first, whereas
 * the operators use the numbers as they are.
 */
#include "engine/math/quaternion.h"

namespace engine {
namespace {

float Dot(Quaternion a, Quaternion b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

// From the three axes of a rotated frame (the columns of its matrix).
Quaternion FromAxes(Vector3 r, Vector3 u, Vector3 f) {
    // The trace of a rotation is 4 * w * w - 1. In each branch s is four times the component found
    // first, and the others are divided by it, so the branches pick one well away from zero. A
    // half turn about x has trace -1, which leads to s = 4 and x = 1.
    const float trace = r.x + u.y + f.z;
    Quaternion q;
    if (trace > 0.0f) {
        const float s = std::sqrt(trace + 1.0f) * 2.0f;
        q = {(u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, 0.25f * s};
    } else if (r.x > u.y && r.x > f.z) {
        const float s = std::sqrt(1.0f + r.x - u.y - f.z) * 2.0f;
        q = {0.25f * s, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s};
    } else if (u.y > f.z) {
        const float s = std::sqrt(1.0f + u.y - r.x - f.z) * 2.0f;
        q = {(u.x + r.y) / s, 0.25f * s, (f.y + u.z) / s, (f.x - r.z) / s};
    } else {
        const float s = std::sqrt(1.0f + f.z - r.x - u.y) * 2.0f;
        q = {(f.x + r.z) / s, (f.y + u.z) / s, 0.25f * s, (r.y - u.x) / s};
    }
    return q.Normalized();
}

float Positive(float degrees) {
    // Noise just below zero would otherwise read as almost a full turn.
    return degrees > -1e-4f && degrees < 0.0f ? 0.0f : Repeat(degrees, 360.0f);
}

}  // namespace

Quaternion Quaternion::Euler(float x, float y, float z) {
    return AngleAxis(y, Vector3::Up()) * AngleAxis(x, Vector3::Right()) * AngleAxis(z, Vector3::Forward());
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    const Vector3 unit = axis.Normalized();
    if (unit.LengthSquared() == 0.0f) return Identity();
    const float half = degrees * RADIANS * 0.5f;
    const Vector3 v = unit * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    const Vector3 f = forward.Normalized();
    if (f.LengthSquared() == 0.0f) return Identity();
    Vector3 r = Vector3::Cross(up, f).Normalized();
    // Looking along `up` leaves the roll open, so the shortest turn from forward decides it.
    if (r.LengthSquared() == 0.0f) return FromToRotation(Vector3::Forward(), f);
    return FromAxes(r, Vector3::Cross(f, r), f);
}

Quaternion Quaternion::FromToRotation(Vector3 from, Vector3 to) {
    const Vector3 a = from.Normalized(), b = to.Normalized();
    const float cosine = Vector3::Dot(a, b);
    // Opposite vectors have no cross product to turn about, so any axis square to `a` serves; Up
    // steps in when `a` lies along Right.
    if (cosine < -0.999999f) {
        const Vector3 side = Vector3::Cross(Vector3::Right(), a);
        return AngleAxis(180.0f, side.LengthSquared() > 1e-6f ? side : Vector3::Up());
    }
    const Vector3 axis = Vector3::Cross(a, b);
    // Halves the angle without trigonometry, as sin t and 1 + cos t stand in the ratio of sin(t/2)
    // to cos(t/2). Right to up gives (0, 0, 1, 1), a quarter turn about z once normalised.
    return Quaternion{axis.x, axis.y, axis.z, 1.0f + cosine}.Normalized();
}

Quaternion Quaternion::Slerp(Quaternion from, Quaternion to, float t) {
    const Quaternion a = from.Normalized();
    Quaternion b = to.Normalized();
    t = Clamp01(t);
    float cosine = Dot(a, b);
    // q and -q are the same rotation; flipping one takes the shorter way round.
    if (cosine < 0.0f) {
        b = {-b.x, -b.y, -b.z, -b.w};
        cosine = -cosine;
    }
    float wa = 1.0f - t, wb = t;
    // Nearly equal rotations have a sine close to zero, so they keep the plain weights instead of
    // dividing by it.
    if (cosine < 0.9995f) {
        const float angle = std::acos(cosine), sine = std::sin(angle);
        wa = std::sin(wa * angle) / sine;
        wb = std::sin(wb * angle) / sine;
    }
    return Quaternion{a.x * wa + b.x * wb, a.y * wa + b.y * wb, a.z * wa + b.z * wb, a.w * wa + b.w * wb}
        .Normalized();
}

float Quaternion::Angle(Quaternion a, Quaternion b) {
    // Rounding can lift the product above 1, where acos gives NaN.
    const float cosine = std::min(std::fabs(Dot(a.Normalized(), b.Normalized())), 1.0f);
    return cosine > 0.999999f ? 0.0f : std::acos(cosine) * 2.0f * DEGREES;
}

Vector3 Quaternion::EulerAngles() const {
    const Quaternion q = Normalized();
    const float sine = 2.0f * (q.w * q.x - q.y * q.z);
    if (std::fabs(sine) > 0.99999f) {
        // Looking straight up or down: yaw and roll are one turn, told as yaw.
        const float yaw = 2.0f * std::atan2(q.y, q.w) * DEGREES;
        return {sine > 0 ? 90.0f : 270.0f, Positive(yaw), 0.0f};
    }
    const float yaw = std::atan2(2.0f * (q.w * q.y + q.x * q.z), 1.0f - 2.0f * (q.x * q.x + q.y * q.y));
    const float roll = std::atan2(2.0f * (q.w * q.z + q.x * q.y), 1.0f - 2.0f * (q.x * q.x + q.z * q.z));
    // asin gives only -90 to 90, so a pitch of 100 reads back as 80 with yaw and roll turned by
    // 180.
    return {Positive(std::asin(sine) * DEGREES), Positive(yaw * DEGREES), Positive(roll * DEGREES)};
}

Quaternion Quaternion::Inverse() const {
    const Quaternion q = Normalized();
    return {-q.x, -q.y, -q.z, q.w};
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    return length < 1e-12f ? Identity() : Quaternion{x / length, y / length, z / length, w / length};
}

Quaternion Quaternion::operator*(Quaternion o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vector3 Quaternion::operator*(Vector3 v) const {
    const Vector3 q{x, y, z};
    // This is q * v * inverse(q) multiplied out for length one; another length distorts the
    // result.
    const Vector3 t = Vector3::Cross(q, v) * 2.0f;
    return v + t * w + Vector3::Cross(q, t);
}

bool Quaternion::operator==(const Quaternion& o) const {
    // For unit quaternions this is the cosine of half the angle between them, so up to about 0.16
    // degrees apart counts as equal.
    return Dot(*this, o) > 0.999999f;
}

}  // namespace engine
