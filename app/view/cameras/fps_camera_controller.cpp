#include "app/view/cameras/fps_camera_controller.h"

#include "app/editing/edition_manager.h"
#include "app/editing/input_utils.h"
#include "app/scene/objects/wall_object_3d_entity.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/static_resources.h"
#include "app/scene/tree/scene_hierarchy_iterator.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/camera_events.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/walking_room.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/world_manager.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"

namespace app {

using engine::Input;
using engine::Vector2;
using engine::Vector3;

static constexpr float NEAR_CLIP = 0.01f;    // nothing that people stand close to is cut open
static constexpr float LONGEST_STEP = 0.2f;  // in metres: slow computers don't get through walls either

static WallTransparencyController& Walls() {
    return *WorldManager::Instance()->m_wallTransparencyController;
}

// --- Coming and going ---

void FpsCameraController::AwakeCamera() {
    UIEvents::OnVirtualJoystickMove.Add(&manager, [this](Vector2 direction) { joystick = direction; });
}

void FpsCameraController::StartWalk(const CameraPositionAndRotation& from) {
    if (manager.cameraInTransition) return;
    start = from;
    manager.SetMode(this, false, true);
}

void FpsCameraController::SetPreviousCameraState() {
    manager.SetMode(previousCameraMode, false, true);
}

void FpsCameraController::StartCamera() {
    previousCameraMode = manager.previousModeOpened;
    ActiveCameraPhysicalProperties(true);
    MainCamera().SetLayers(MainCamera().Layers() & ~engine::Layers::Mask({"TopView", "Ruler"}));
    const SceneHierarchyIterator& scene = *WorldManager::Instance()->hierarchyIterator;
    for (VertexEntity& corner : scene.GetVertices()) corner.DisableTopSprite();
    for (WallObject3dEntity& object : scene.GetWallObject3dAssets()) object.DisableTopSprite();
    manager.Pose().SetPosition(start.position);
    SceneEvents::Trigger_ActiveCorrectCameraToggle(CameraButtonAction::WalkMode);
    UIEvents::Trigger_EnableDisableCameraToggleInTransition(false);
    Walls().SetCeilingCornicesToOpaque();
}

void FpsCameraController::EndSmoothTransition() {
    clipping = {MainCamera().Near(), MainCamera().Far()};
    MainCamera().SetClipping(NEAR_CLIP, clipping.max);
    SetFarClipPlane();
    Walls().CameraInsideRoom();
    Walls().SetAllCeilingFramesToOpaque();
    UIEvents::Trigger_EnableDisableCameraToggleInTransition(true);
    UIEvents::Trigger_ShowWalkModeOptions(true);
}

void FpsCameraController::EndCamera() {
    const Vector3 position = manager.Pose().Position();
    start = {{position.x, start.position.y, position.z}, manager.Pose().Rotation()};
    joystick = {};
    MainCamera().SetClipping(clipping.min, clipping.max);
    StaticResources::Instance()->m_ground->SetEnabled(true);
    StaticResources::Instance()->m_grid->SetEnabled(true);
    EditionManager::Instance()->SetIdleState();
    UIEvents::Trigger_ShowWalkModeOptions(false);
}

void FpsCameraController::SetEyeHeight(float height) {
    start.position.y = height;
    const Vector3 position = manager.Pose().Position();
    manager.Pose().SetPosition({position.x, height, position.z});
}

// --- Walking ---

void FpsCameraController::LateUpdateCamera() {
    if (manager.cameraInTransition || PopupManager::isAnyPopupOpened) return;
    Look();
    Walk();
}

// By the first finger on the scene: another one may hold the joystick.
void FpsCameraController::Look() {
    const auto touches = Input::Touches();
    const auto touch = std::find_if(touches.begin(), touches.end(),
                                    [](const engine::Touch& one) { return !one.onInterface; });
    if (touch == touches.end() || touch->movement == Vector2{}) return;
    const Vector2 turn = touch->movement * (InputUtils::isMobile() ? 0.2f : 0.1f);
    const Vector3 angles = manager.Pose().EulerAngles();
    const float pitch = angles.x > 180 ? angles.x - 360 : angles.x;
    manager.Pose().SetEulerAngles({cameraRotBoundsX.Clamp(pitch + turn.y), angles.y - turn.x, 0});
}

static float Axis(const char* forth, const char* forthToo, const char* back, const char* backToo) {
    const auto isHeld = [](const char* key, const char* other) {
        return Input::IsHeld(key) || Input::IsHeld(other) ? 1.0f : 0.0f;
    };
    return isHeld(forth, forthToo) - isHeld(back, backToo);
}

void FpsCameraController::Walk() {
    const Vector2 keys{Axis("KeyD", "ArrowRight", "KeyA", "ArrowLeft"),
                       Axis("KeyW", "ArrowUp", "KeyS", "ArrowDown")};
    const Vector2 way = joystick == Vector2{} ? keys : joystick;
    const float length = std::min(walkSpeed * engine::Frame::Delta(), LONGEST_STEP);
    Step(manager.Pose().Forward() * (way.y * length));
    Step(manager.Pose().Right() * (way.x * length));
}

void FpsCameraController::Step(Vector3 way) {
    const Vector3 position = manager.Pose().Position();
    if (way == Vector3{} || !WalkingRoom::CanGo(position, way)) return;
    manager.Pose().SetPosition({position.x + way.x, position.y, position.z + way.z});
}

}  // namespace app
