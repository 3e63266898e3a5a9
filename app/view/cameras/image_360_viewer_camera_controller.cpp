#include "app/view/cameras/image_360_viewer_camera_controller.h"

#include "app/editing/edition_manager.h"
#include "app/scene/objects/wall_object_3d_entity.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/static_resources.h"
#include "app/scene/tree/scene_hierarchy_iterator.h"
#include "app/ui/bars/bar_events.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/camera_events.h"
#include "app/view/cameras/look_around.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/world_manager.h"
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
    Sphere().pose.SetPosition(GetTransform().position);
    Sphere().SetActive(true);
    const SceneHierarchyIterator& scene = *WorldManager::Instance()->hierarchyIterator;
    for (VertexEntity& corner : scene.GetVertices()) corner.DisableTopSprite();
    for (WallObject3dEntity& object : scene.GetWallObject3dAssets()) object.DisableTopSprite();
    EditionManager::Instance()->SetNullState();
}

void Image360ViewerCameraController::EndSmoothTransition() {
    UIEvents::Trigger_SetShowImage360ViewerMode(true);
}

void Image360ViewerCameraController::LateUpdateCamera() {
    if (!PopupManager::isAnyPopupOpened) LookAround{.byFinger = 0.5f}.Turn(manager.Pose());
}

void Image360ViewerCameraController::EndCamera() {
    MainCamera().SetLayers(previousCameraCullingMask);
    MainCamera().SetBackground(previousBackground);
    Sphere().SetActive(false);
    EditionManager::Instance()->SetIdleState();
    UIEvents::Trigger_SetShowImage360ViewerMode(false);
}

}  // namespace app
