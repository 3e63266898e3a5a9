/*
 * Builds and applies 4x4 matrices stored column by column, the layout glm uses too, so the helpers
 * copy the sixteen numbers straight across. glm does products and inverses, and the rest works on
 * the array directly. Direction() applies the upper 3x3, Point() adds the position to that, and
 * Project() divides the point by what the fourth row gives.
 */
#include "engine/math/matrix.h"

#include <glm/gtc/type_ptr.hpp>
#include <glm/mat4x4.hpp>
#include <glm/matrix.hpp>

namespace engine {
namespace {

glm::mat4 ToGlm(const Matrix4& a) {
    return glm::make_mat4(a.m.data());
}

Matrix4 FromGlm(const glm::mat4& a) {
    Matrix4 result;
    std::copy_n(glm::value_ptr(a), 16, result.m.begin());
    return result;
}

}  // namespace

Matrix4 Matrix4::Pose(Vector3 position, Quaternion rotation, Vector3 scale) {
    // Normalising keeps the rotation from adding a scale of its own and turns all zeros into
    // identity.
    const Quaternion q = rotation.Normalized();
    const Vector3 r = q * Vector3::Right() * scale.x;
    const Vector3 u = q * Vector3::Up() * scale.y;
    const Vector3 f = q * Vector3::Forward() * scale.z;
    return {{r.x, r.y, r.z, 0, u.x, u.y, u.z, 0, f.x, f.y, f.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float near, float far) {
    const float height = 1.0f / std::tan(verticalDegrees * RADIANS * 0.5f);
    const float depth = far - near;
    // The 1 in m[11] makes the divisor in Project() equal to z. At z = near the depth is ((far +
    // near) * near - 2 * far * near) / (far - near) / near = -1.
    return {{height / aspect, 0, 0, 0, 0, height, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0,
             -2.0f * far * near / depth, 0}};
}

Matrix4 Matrix4::Orthographic(float halfHeight, float aspect, float near, float far) {
    const float depth = far - near;
    // Here the divisor stays 1, so depth grows evenly with z.
    return {{1.0f / (halfHeight * aspect), 0, 0, 0, 0, 1.0f / halfHeight, 0, 0, 0, 0, 2.0f / depth, 0, 0, 0,
             -(far + near) / depth, 1}};
}

Matrix4 Matrix4::operator*(const Matrix4& o) const {
    return FromGlm(ToGlm(*this) * ToGlm(o));
}

Matrix4 Matrix4::Inverse() const {
    const glm::mat4 matrix = ToGlm(*this);
    return glm::determinant(matrix) == 0.0f ? Matrix4{std::array<float, 16>{}}
                                            : FromGlm(glm::inverse(matrix));
}

float Matrix4::Determinant() const {
    return Vector3::Dot(Vector3::Cross({m[0], m[1], m[2]}, {m[4], m[5], m[6]}), {m[8], m[9], m[10]});
}

Vector3 Matrix4::Point(Vector3 p) const {
    return Direction(p) + Position();
}

Vector3 Matrix4::Direction(Vector3 d) const {
    return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
            m[2] * d.x + m[6] * d.y + m[10] * d.z};
}

Vector3 Matrix4::Project(Vector3 p) const {
    return Point(p) / (m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15]);
}

Vector3 Matrix4::Normal(Vector3 n) const {
    // The cofactor matrix carries normals; its sign flips with a mirrored pose, which turns them back
    // outward.
    const Vector3 r{m[0], m[1], m[2]}, u{m[4], m[5], m[6]}, f{m[8], m[9], m[10]};
    const Vector3 normal =
        Vector3::Cross(u, f) * n.x + Vector3::Cross(f, r) * n.y + Vector3::Cross(r, u) * n.z;
    // With a scale of 0.001 the cofactors are near 1e-6, which Normalized() would turn into a zero
    // vector.
    const float length = normal.Length();  // tiny for small objects, yet a direction
    // Happens, for one, when the pose flattens the surface to a line or a point; dividing would
    // give NaN.
    if (length == 0.0f) return normal;
    return normal / (Determinant() < 0.0f ? -length : length);
}

}  // namespace engine
