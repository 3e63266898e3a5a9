// Keeps the tree of active colliders true to the scene: changes are noted when they happen and worked off
// before the next query.
#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/collider_tree.h"

namespace engine {

class ColliderIndex {
public:
    static const ColliderTree& Current();
    static uint64_t Version();  // of what Current() gives; differs after every change

    static void Add(Collider& changed);
    static void Remove(Collider& collider);

    static uint64_t Age(const Collider& collider) { return collider.age; }
    static const Bounds& BoundsOf(const Collider& collider) { return collider.bounds; }

private:
    static void Look(Collider& collider);
};

}  // namespace engine
