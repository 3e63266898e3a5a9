// A box, turned and scaled with its object.
#pragma once

#include "engine/physics/collider.h"

namespace engine {

class BoxCollider final : public Collider {
public:
    // Fits the mesh that its object draws, if there is one; else a cube of one metre.
    BoxCollider() = default;
    BoxCollider(Vector3 center, Vector3 size) : center(center), size(size), fits(false) {}

    // In the object's space. A negative size means the same box.
    Vector3 Center() const { return center; }
    Vector3 Size() const { return size; }
    void SetBox(Vector3 newCenter, Vector3 newSize);

    void OnCreated() override;

    std::optional<Impact> Cast(const Ray& ray, float length) const override;
    Sweep Meet(const Box& moving, Vector3 direction, float length, Impact& impact) const override;
    bool Overlaps(const Box& other) const override;
    bool Overlaps(const Capsule& capsule) const override;
    bool Overlaps(const Collider& other) const override;

private:
    Bounds Place() override;
    Vector3 Closest(Vector3 point) const override;

    Vector3 center;
    Vector3 size = Vector3::One();
    bool fits = true;
    Box box;  // in the world
};

}  // namespace engine
