/*
 * Scales a marker whenever the plan's zoom changes, and once at the start. The target lies between
 * the two scales according to the zoom, and the marker goes part of the way there at each change.
 */
#include "app/home/plan/dynamic_gizmo_size_adjuster.h"

#include "app/home/plan/plan_marks.h"

namespace app {

using engine::Vector3;

DynamicGizmoSizeAdjuster::DynamicGizmoSizeAdjuster(engine::SceneObject& gizmo, float minScale, float maxScale,
                                                   float scaleVelocity, Vector3 scalingVector)
    : gizmo(gizmo),
      minScale(minScale),
      maxScale(maxScale),
      scaleVelocity(scaleVelocity),
      scalingVector(scalingVector) {}

void DynamicGizmoSizeAdjuster::Initialise() {
    PlanMarks::Instance().OnZoomed.Add(this, &DynamicGizmoSizeAdjuster::FollowZoom);
    FollowZoom();
}

void DynamicGizmoSizeAdjuster::FollowZoom() {
    if (!gizmo) return;
    // A phone shows as much of the home on fewer pixels.
    const PlanMarks& plan = PlanMarks::Instance();
    const float target = engine::Lerp(minScale, maxScale, plan.zoom) * plan.widening;
    Vector3 scale = gizmo->pose.LocalScale();
    for (int axis = 0; axis < 3; ++axis) {
        // With a velocity of 0.5, a scale of 1 and a target of 2, the first change gives 1.5 and
        // the next 1.75. Other axes keep their scale.
        if (scalingVector[axis] == 1) scale[axis] = engine::Lerp(scale[axis], target, scaleVelocity);
    }
    gizmo->pose.SetLocalScale(scale);
}

}  // namespace app
