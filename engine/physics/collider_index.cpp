/*
 * Works off noted collider changes just before a query reads the tree. Add only queues a collider;
 * Current hands each queued one to Look, which settles it if active and then enters, moves or
 * removes its leaf. Call Current before Version, which settles nothing itself and gives a number
 * raised with each batch and each removal.
 */
#include "engine/physics/collider_index.h"

#include <algorithm>

#include "engine/graphics/mesh.h"

namespace engine {
namespace {

ColliderTree tree;
std::vector<Collider*> changed;
std::vector<Collider*> shapeless;  // active, but their mesh is still empty
uint32_t meshChanges = 0;
uint64_t version = 0;

// Negative sizes mean empty bounds, and NaN fails the comparisons as well. A size of zero passes,
// so flat colliders get a leaf.
bool IsUsable(const Bounds& bounds) {
    const Vector3 size = bounds.max - bounds.min;
    return size.x >= 0 && size.y >= 0 && size.z >= 0 && size.LengthSquared() < INFINITE;
}

}  // namespace

const ColliderTree& ColliderIndex::Current() {
    if (meshChanges != Mesh::WatchedChanges()) {
        meshChanges = Mesh::WatchedChanges();
        tree.ForEach([](Collider& one) {
            if (one.IsOutdated()) Add(one);
        });
        for (Collider* one : shapeless) Add(*one);
        // Emptied before Look runs, which puts those still without a shape back in.
        shapeless.clear();
    }
    if (!changed.empty()) {
        for (Collider* one : changed) Look(*one);
        changed.clear();
        ++version;
    }
    return tree;
}

uint64_t ColliderIndex::Version() {
    return version;
}

void ColliderIndex::Add(Collider& collider) {
    if (collider.isWaiting) return;
    collider.isWaiting = true;
    changed.push_back(&collider);
}

// The tree and both lists hold bare pointers, so a collider has to leave all of them before it
// dies.
void ColliderIndex::Remove(Collider& collider) {
    if (collider.leaf >= 0) tree.Remove(std::exchange(collider.leaf, -1));
    if (std::exchange(collider.isWaiting, false)) std::erase(changed, &collider);
    std::erase(shapeless, &collider);
    ++version;
}

void ColliderIndex::Look(Collider& collider) {
    collider.isWaiting = false;
    const bool active = collider.IsActive();
    if (active) collider.Settle();
    if (!active || !IsUsable(collider.bounds)) {
        if (collider.leaf >= 0) tree.Remove(std::exchange(collider.leaf, -1));
        if (active && std::find(shapeless.begin(), shapeless.end(), &collider) == shapeless.end()) {
            shapeless.push_back(&collider);
        }
        return;
    }
    const Bounds bounds = Padded(collider.bounds, 2 * TOUCH);
    // Layer 3 gives the mask 8.
    const LayerMask layer = LayerMask{1} << collider.Owner().Layer();
    if (collider.leaf >= 0) {
        tree.Move(collider.leaf, bounds, layer);
    } else {
        collider.leaf = tree.Add(collider, bounds, layer);
    }
}

}  // namespace engine
