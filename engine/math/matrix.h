// 4x4 matrices: poses of scene objects and camera projections.
#pragma once

#include <array>

#include "engine/math/quaternion.h"

namespace engine {

struct Matrix4 {
    // Column by column: m[12], m[13], m[14] are the position.
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4 Pose(Vector3 position, Quaternion rotation, Vector3 scale);
    // Camera space looks along +z here too; depth runs from -1 at `near` to 1 at `far`.
    static Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);
    static Matrix4 Orthographic(float halfHeight, float aspect, float near, float far);

    Matrix4 operator*(const Matrix4& o) const;
    bool operator==(const Matrix4&) const = default;
    // All zeros when there is none (a scale of zero).
    Matrix4 Inverse() const;
    float Determinant() const;  // of the upper 3x3: negative for a mirrored pose

    Vector3 Point(Vector3 p) const;      // with position
    Vector3 Direction(Vector3 d) const;  // without position
    Vector3 Project(Vector3 p) const;    // with the division by depth
    // A surface's normal under this pose, kept outward when the pose mirrors.
    Vector3 Normal(Vector3 n) const;
    Vector3 Position() const { return {m[12], m[13], m[14]}; }
};

}  // namespace engine
