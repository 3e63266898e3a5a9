// Keeps a marker of the plan at a size that fingers can hit, however near the plan is.
#pragma once

#include "engine/math/vector.h"
#include "engine/object/scene_object.h"

namespace app {

class DynamicGizmoSizeAdjuster : public engine::Object {
public:
    // Of the axes, those with a 1 in the vector are scaled: to `minScale` when the plan is nearest, up to
    // `maxScale`. The velocity is the share of the way that each change of the zoom takes it.
    DynamicGizmoSizeAdjuster(engine::SceneObject& gizmo, float minScale, float maxScale, float scaleVelocity,
                             engine::Vector3 scalingVector);

    void Initialise();  // from now on it follows the zoom

private:
    void FollowZoom();

    engine::Ref<engine::SceneObject> gizmo;
    float minScale, maxScale, scaleVelocity;
    engine::Vector3 scalingVector;
};

}  // namespace app
