/*
 * Keeps a gizmo's local scale in step with the camera's zoom. Initialise subscribes to the pan
 * controller, and from then on each zoom notification moves the chosen axes part of the way
 * towards a target between minScale and maxScale.
 */
#include "app/placement/dynamic_gizmo_size_adjuster.h"

#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"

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
    if (!SceneCameraManager::mainCamera) return;
    const auto* cameras = SceneCameraManager::mainCamera->Get<SceneCameraManager>();
    cameras->panController->SubscribeZoomValueChange(this, &DynamicGizmoSizeAdjuster::OnZoomValueChanged);
}

void DynamicGizmoSizeAdjuster::OnZoomValueChanged(float zoomValueNormalized) {
    if (!gizmo) return;
    // A phone shows as much of the home on fewer pixels.
    const float target = engine::Lerp(minScale, maxScale, zoomValueNormalized) * CameraBaseState::Widening();
    Vector3 scale = gizmo->pose.LocalScale();
    for (int axis = 0; axis < 3; ++axis) {
        // scalingVector works as a mask: an axis scales only if its component is exactly 1.
        // scaleVelocity is the share of the remaining way covered per notification, not per
        // second: at 0.5, a scale of 1 with target 2 becomes 1.5, then 1.75.
        if (scalingVector[axis] == 1) scale[axis] = engine::Lerp(scale[axis], target, scaleVelocity);
    }
    gizmo->pose.SetLocalScale(scale);
}

}  // namespace app
