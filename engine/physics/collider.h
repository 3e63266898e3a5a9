// The solid shape of a scene object: what spatial queries find. A trigger besides tells the components of its
// object what enters, stays in and leaves it (Component::OnTriggerEnter and so on).
#pragma once

#include "engine/object/scene_object.h"
#include "engine/physics/geometry.h"

namespace engine {

class Collider : public Component {
public:
    Collider() = default;
    Collider(const Collider& original)
        : Component(original), isTrigger(original.isTrigger), noticed(original.noticed) {}

    bool IsTrigger() const { return isTrigger; }
    void SetTrigger(bool trigger);
    // The layers of which a trigger notices colliders, other triggers included; all at first. It never
    // notices those of its own object.
    LayerMask Noticed() const { return noticed; }
    void SetNoticed(LayerMask layers);

    // In the world, also while it is disabled; empty without a shape.
    Bounds WorldBounds();
    // The nearest point of the collider; the point itself when it lies inside or there is no shape.
    Vector3 ClosestPoint(Vector3 point);

    void OnEnabled() override { Changed(); }
    void OnDisabled() override { Changed(); }
    void OnMoved() override { Changed(); }
    void OnDestroyed() override;
    ~Collider() override;

    // --- For spatial queries, which settle the shape first ---
    virtual std::optional<Impact> Cast(const Ray& ray, float length) const = 0;
    virtual Sweep Meet(const Box& moving, Vector3 direction, float length, Impact& impact) const = 0;
    virtual bool Overlaps(const Box& box) const = 0;
    virtual bool Overlaps(const Capsule& capsule) const = 0;
    virtual bool Overlaps(const Collider& other) const = 0;

protected:
    // The next query looks at the collider anew.
    void Changed();

    // Takes the shape to where the object is now and gives its bounds.
    virtual Bounds Place() = 0;
    // Whether the shape has changed without a word, as a mesh does.
    virtual bool IsOutdated() const { return false; }
    virtual Vector3 Closest(Vector3 point) const = 0;

private:
    friend class ColliderIndex;
    void Settle();

    bool isTrigger = false;
    LayerMask noticed = ALL_LAYERS;

    const uint64_t age = ++made;  // those made first come first
    static inline uint64_t made = 0;
    Bounds bounds;
    bool isSettled = false;
    bool isWaiting = false;  // for the index to look at it
    bool isGone = false;
    int leaf = -1;  // in the tree of all active ones
};

}  // namespace engine
