/*
 * Keeps a collider's world shape lazily: changes only mark it unsettled, and Settle() calls
 * Place() when bounds are next needed.
 */
#include "engine/physics/collider.h"

#include "engine/physics/collider_index.h"
#include "engine/physics/trigger_contacts.h"

namespace engine {

void Collider::SetTrigger(bool trigger) {
    isTrigger = trigger;
    Changed();
}

void Collider::SetNoticed(LayerMask layers) {
    noticed = layers;
    Changed();
}

Bounds Collider::WorldBounds() {
    Settle();
    return bounds;
}

Vector3 Collider::ClosestPoint(Vector3 point) {
    Settle();
    return bounds.IsEmpty() ? point : Closest(point);
}

void Collider::OnDestroyed() {
    // Comes first, so that a later Changed() can't put the collider back into the index it is
    // leaving.
    isGone = true;
    ColliderIndex::Remove(*this);
    TriggerContacts::End(*this);
}

Collider::~Collider() {
    ColliderIndex::Remove(*this);
}

void Collider::Changed() {
    isSettled = false;
    if (!isGone) ColliderIndex::Add(*this);
}

void Collider::Settle() {
    if (isSettled && !IsOutdated()) return;
    bounds = Place();
    isSettled = true;
}

}  // namespace engine
