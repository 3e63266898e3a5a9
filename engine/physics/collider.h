// The solid shape of a scene object: what spatial queries find. A trigger besides tells the components of its
// object what enters, stays in and leaves it (Component::OnTriggerEnter and so on).
#pragma once

#include "engine/math/shapes.h"
#include "engine/object/scene_object.h"

namespace engine {

class Collider : public Component {
public:
    bool IsTrigger() const { return isTrigger; }
    void SetTrigger(bool trigger);
    // The layers of which a trigger notices colliders, other triggers included; all at first. It never
    // notices those of its own object.
    LayerMask Noticed() const { return noticed; }
    void SetNoticed(LayerMask layers);

    // In the world, also while it is disabled; empty without a shape.
    Bounds WorldBounds() const;
    // The nearest point of the collider; the point itself when it lies inside or there is no shape.
    Vector3 ClosestPoint(Vector3 point) const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnMoved() override;
    void OnDestroyed() override;

private:
    bool isTrigger = false;
    LayerMask noticed = ALL_LAYERS;
};

}  // namespace engine
