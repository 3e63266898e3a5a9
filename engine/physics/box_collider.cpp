/*
 * Keeps a box in its object's space and derives from it the world box that all queries read.
 * Place() refreshes that world box, so a collider must be settled before it is asked.
 */
#include "engine/physics/box_collider.h"

#include "engine/graphics/mesh_renderer.h"

namespace engine {

void BoxCollider::SetBox(Vector3 newCenter, Vector3 newSize) {
    center = newCenter;
    size = newSize;
    // A box set by hand before OnCreated() thus wins over the mesh, and a fitted one is not fitted
    // again.
    fits = false;
    Changed();
}

void BoxCollider::OnCreated() {
    const auto* renderer = Get<MeshRenderer>();
    if (!fits || !renderer || !renderer->GetMesh()) return;
    const Bounds& bounds = renderer->GetMesh()->LocalBounds();
    SetBox(bounds.Center(), bounds.Size());
}

Bounds BoxCollider::Place() {
    box = Box(Affine(Pose().World()), center, size * 0.5f);
    return box.Around();
}

std::optional<Impact> BoxCollider::Cast(const Ray& ray, float length) const {
    return engine::Cast(ray, length, box);
}

Sweep BoxCollider::Meet(const Box& moving, Vector3 direction, float length, Impact& impact) const {
    return Move(moving, direction, length, box, impact);
}

bool BoxCollider::Overlaps(const Box& other) const {
    return engine::Overlaps(other, box);
}
bool BoxCollider::Overlaps(const Capsule& capsule) const {
    return engine::Overlaps(box, capsule);
}
bool BoxCollider::Overlaps(const Collider& other) const {
    // The other collider knows its own shape, so it is handed this box.
    return other.Overlaps(box);
}
Vector3 BoxCollider::Closest(Vector3 point) const {
    return engine::ClosestPoint(box, point);
}

}  // namespace engine
