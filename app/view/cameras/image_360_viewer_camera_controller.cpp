/*
 * Puts the camera into the middle of a sphere, hides the home and lets dragging turn the view
 * unless a popup is open. StartCamera stores layers and background before it replaces them, and
 * EndCamera puts them back, so the two have to run in pairs.
 */
#include "app/view/cameras/image_360_viewer_camera_controller.h"

#include "app/home/plan/plan_marks.h"
#include "app/home/static_resources.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/look_around.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

static engine::SceneObject& Sphere() {
    return StaticResources::Instance()->sphere360ImageViewer->Owner();
}

void Image360ViewerCameraController::StartCamera() {
    engine::Camera& camera = MainCamera();
    camera.SetOrthographic(false);
    ActiveCameraPhysicalProperties(true);
    SetCameraFocalLength(FOCAL_LENGTH_MIN);
    previousCameraCullingMask = camera.Layers();
    previousBackground = camera.Background();
    camera.SetLayers(engine::Layers::Mask({"Image360View", "UI"}));
    camera.SetBackground(engine::Color::Black());
    // The sphere comes to where the camera begins, 1.7 m up; off its middle, the picture would
    // look distorted.
    Sphere().pose.SetPosition(GetTransform().position);
    Sphere().SetActive(true);
    PlanMarks::Instance().SetPickable(false);
    SceneEvents::Trigger_SuspendEditing();
}

void Image360ViewerCameraController::EndSmoothTransition() {
    UIEvents::Trigger_SetShowImage360ViewerMode(true);
}

void Image360ViewerCameraController::LateUpdateCamera() {
    // Faster than the usual 0.2 by finger: 100 pixels turn by 50 degrees instead of 20.
    if (!PopupManager::isAnyPopupOpened) LookAround{.byFinger = 0.5f}.Turn(manager.Pose());
}

void Image360ViewerCameraController::EndCamera() {
    MainCamera().SetLayers(previousCameraCullingMask);
    MainCamera().SetBackground(previousBackground);
    Sphere().SetActive(false);
    SceneEvents::Trigger_IdleEditing();
    UIEvents::Trigger_SetShowImage360ViewerMode(false);
}

}  // namespace app
