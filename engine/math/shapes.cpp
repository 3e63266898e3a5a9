/*
 * Carries boxes through poses and finds where rays meet planes.
 */
#include "engine/math/shapes.h"

namespace engine {

Bounds Bounds::Transformed(const Matrix4& pose) const {
    // An empty box reports size zero, so going on would turn it into a point.
    if (IsEmpty()) return *this;
    const Vector3 half = Size() * 0.5f;
    Vector3 reach;
    for (int axis = 0; axis < 3; ++axis) {
        // Absolute values find the farthest corner: a half size of 1 turned by 45 degrees reaches
        // 1.41.
        reach[axis] = std::fabs(pose.m[axis]) * half.x + std::fabs(pose.m[4 + axis]) * half.y +
                      std::fabs(pose.m[8 + axis]) * half.z;
    }
    const Vector3 center = pose.Point(Center());
    return {center - reach, center + reach};
}

bool Plane::Raycast(const Ray& ray, float& enter) const {
    const float approach = Vector3::Dot(ray.direction, normal);
    if (Approximately(approach, 0.0f)) {
        enter = 0.0f;
        return false;
    }
    enter = -SignedDistance(ray.origin) / approach;
    return enter > 0.0f;
}

}  // namespace engine
