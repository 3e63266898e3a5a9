// A sphere; it stays round under an uneven scale and takes the largest.
#pragma once

#include "engine/physics/collider.h"

namespace engine {

class SphereCollider final : public Collider {
public:
    SphereCollider() = default;
    explicit SphereCollider(float radius, Vector3 center = {}) : center(center), radius(radius) {}

    // In the object's space.
    Vector3 Center() const { return center; }
    float Radius() const { return radius; }
    void SetSphere(Vector3 newCenter, float newRadius);

private:
    Vector3 center;
    float radius = 0.5f;
};

}  // namespace engine
