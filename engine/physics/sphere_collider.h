// A sphere. Under an uneven scale it stays round and takes the largest.
#pragma once

#include "engine/physics/collider.h"

namespace engine {

class SphereCollider final : public Collider {
public:
    SphereCollider() = default;
    explicit SphereCollider(float radius, Vector3 center = {}) : center(center), radius(radius) {}

    // In the object's space. A negative radius means the same sphere.
    Vector3 Center() const { return center; }
    float Radius() const { return radius; }
    void SetSphere(Vector3 newCenter, float newRadius);

    std::optional<Impact> Cast(const Ray& ray, float length) const override;
    Sweep Meet(const Box& moving, Vector3 direction, float length, Impact& impact) const override;
    bool Overlaps(const Box& box) const override;
    bool Overlaps(const Capsule& capsule) const override;
    bool Overlaps(const Collider& other) const override;

private:
    Bounds Place() override;
    Vector3 Closest(Vector3 point) const override;

    Vector3 center;
    float radius = 0.5f;
    Capsule sphere;  // in the world, without a length
};

}  // namespace engine
