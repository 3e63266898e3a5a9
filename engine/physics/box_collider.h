// A box, turned and scaled with its object.
#pragma once

#include "engine/physics/collider.h"

namespace engine {

class BoxCollider final : public Collider {
public:
    // Fits the mesh of its object, if there is one; else a cube of one metre.
    BoxCollider() = default;
    BoxCollider(Vector3 center, Vector3 size) : center(center), size(size), fits(false) {}

    // In the object's space. A negative size means the same box.
    Vector3 Center() const { return center; }
    Vector3 Size() const { return size; }
    void SetBox(Vector3 newCenter, Vector3 newSize);

    void OnCreated() override;

private:
    Vector3 center;
    Vector3 size = Vector3::One();
    bool fits = true;
};

}  // namespace engine
