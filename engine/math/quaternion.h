// Rotations. Angles are degrees; a positive yaw turns forward (+z) towards right (+x).
#pragma once

#include "engine/math/vector.h"

namespace engine {

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static constexpr Quaternion Identity() { return {0, 0, 0, 1}; }
    // Turns about z first, then x, then y.
    static Quaternion Euler(float x, float y, float z);
    static Quaternion Euler(Vector3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    // Looks along `forward` with the head towards `up`; identity when `forward` has no length.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());
    static Quaternion FromToRotation(Vector3 from, Vector3 to);
    static Quaternion Slerp(Quaternion from, Quaternion to, float t);
    static float Angle(Quaternion a, Quaternion b);

    // The angles that Euler() takes, each in [0, 360).
    Vector3 EulerAngles() const;
    Quaternion Inverse() const;
    // Of length one; all zeros count as "no rotation", since stored files hold them.
    Quaternion Normalized() const;

    Quaternion operator*(Quaternion o) const;
    Vector3 operator*(Vector3 v) const;
    bool operator==(const Quaternion& o) const;
};

}  // namespace engine
