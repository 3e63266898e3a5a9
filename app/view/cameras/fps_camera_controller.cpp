/*
 * Moves the camera through the home at a fixed height and remembers where the walk ended.
 * StartCamera prepares the scene, EndSmoothTransition changes what suits a camera that has
 * arrived, and EndCamera gives the clipping back that was stored there, so it has to come after
 * it. While the camera is still travelling or a popup is open, nobody can look around or walk.
 */
#include "app/view/cameras/fps_camera_controller.h"

#include "app/core/broker_event_manager.h"
#include "app/core/keys.h"
#include "app/home/plan/plan_marks.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/static_resources.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/look_around.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/stereo_camera_controller.h"
#include "app/view/cameras/walking_room.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/time/clock.h"

namespace app {

using engine::Vector2;
using engine::Vector3;

static constexpr float NEAR_CLIP = 0.01f;    // nothing that people stand close to is cut open
static constexpr float LONGEST_STEP = 0.2f;  // in metres: slow computers don't get through walls either

static WallTransparencyController& Walls() {
    return *Scenery::Instance().m_wallTransparencyController;
}

// --- Coming and going ---

bool FpsCameraController::IsWalking() {
    // No mode may be shown yet; that counts as not walking.
    const CameraBaseState* mode = SceneCameraManager::mainCamera->Get<SceneCameraManager>()->ShownMode();
    return mode && mode->IsWalk();
}

void FpsCameraController::AwakeCamera() {
    UIEvents::OnVirtualJoystickMove.Add(&manager, [this](Vector2 direction) { joystick = direction; });
    BrokerEventManager::editorModeOnEvent.Add(&manager, [this] { isNewHome = true; });
}

CameraPositionAndRotation FpsCameraController::Start() const {
    // An infinite x says that nobody has walked through this home yet. The height is still the
    // real one, so it carries over from home to home.
    const Vector3 nowhere{engine::INFINITE, start.position.y, 0};
    return isNewHome ? CameraPositionAndRotation{nowhere, {}} : start;
}

void FpsCameraController::SetTransform(CameraPositionAndRotation newTransform) {
    start = newTransform;
    isNewHome = false;
}

void FpsCameraController::StartWalk(const CameraPositionAndRotation& from) {
    if (manager.cameraInTransition) return;
    // Comes before SetMode, since GetTransform answers with this start.
    SetTransform(from);
    manager.SetMode(this, false, true);
}

void FpsCameraController::SetPreviousCameraState() {
    manager.SetMode(previousCameraMode, false, true);
}

void FpsCameraController::StartCamera() {
    // Whoever returns to the walk from a picture still leaves it for the view from before.
    if (!manager.previousModeOpened || !manager.previousModeOpened->IsPicture())
        previousCameraMode = manager.previousModeOpened;
    ActiveCameraPhysicalProperties(true);
    MainCamera().SetLayers(MainCamera().Layers() & ~engine::Layers::Mask({"TopView", "Ruler"}));
    PlanMarks::Instance().SetPickable(false);
    SceneEvents::Trigger_ActiveCorrectCameraToggle(Button());
    UIEvents::Trigger_EnableDisableCameraToggleInTransition(false);
    Walls().SetCeilingCornicesToOpaque();
}

void FpsCameraController::EndSmoothTransition() {
    // Has to be read before the next line overwrites it.
    clipping = {MainCamera().Near(), MainCamera().Far()};
    MainCamera().SetClipping(NEAR_CLIP, clipping.max);
    SetFarClipPlane();
    Walls().CameraInsideRoom();
    Walls().SetAllCeilingFramesToOpaque();
    UIEvents::Trigger_EnableDisableCameraToggleInTransition(true);
    manager.Get<StereoCameraController>()->SetEnabled(true);
    UIEvents::Trigger_ShowWalkModeOptions(true);
}

void FpsCameraController::EndCamera() {
    const Vector3 position = manager.Pose().Position();
    // The height is taken from start and not from the pose: the walk may end while the camera is
    // still on its way down.
    start = {{position.x, start.position.y, position.z}, manager.Pose().Rotation()};
    // Otherwise a stick that was held at the end would set the next walk going by itself.
    joystick = {};
    manager.Get<StereoCameraController>()->SetEnabled(false);
    MainCamera().SetClipping(clipping.min, clipping.max);
    StaticResources::Instance()->m_ground->SetEnabled(true);
    StaticResources::Instance()->m_grid->SetEnabled(true);
    SceneEvents::Trigger_IdleEditing();
    UIEvents::Trigger_ShowWalkModeOptions(false);
}

void FpsCameraController::SetEyeHeight(float height) {
    // Start and EndCamera read the height from here, while a walk under way has it in the pose, so
    // both change.
    start.position.y = height;
    const Vector3 position = manager.Pose().Position();
    manager.Pose().SetPosition({position.x, height, position.z});
}

// --- Walking ---

void FpsCameraController::LateUpdateCamera() {
    if (manager.cameraInTransition) Walls().CameraInsideRoom();  // from when it has got below the ceiling
    if (manager.cameraInTransition || PopupManager::isAnyPopupOpened) return;
    // Turning comes first, so that the steps already go the new way.
    LookAround{}.Turn(manager.Pose());
    Walk();
}

static float Axis(const Key& forth, const Key& back) {
    // Both keys held cancel out to 0.
    return (forth.IsHeld() ? 1.0f : 0.0f) - (back.IsHeld() ? 1.0f : 0.0f);
}

void FpsCameraController::Walk() {
    const Vector2 held{Axis(keys::RIGHT, keys::LEFT), Axis(keys::AHEAD, keys::BACK)};
    // Keys count while the joystick rests exactly in its middle.
    const Vector2 way = joystick == Vector2{} ? held : joystick;
    // At 3 m a second, a frame of 1/60 s gives 0.05 m. From about 0.067 s on, a step stays at 0.2
    // m and the walk gets slower instead of jumping.
    const float length = std::min(walkSpeed * engine::Frame::Delta(), LONGEST_STEP);
    // Ahead and sideways are tried one after the other, so whoever walks into a wall at an angle
    // still slides along it.
    Step(manager.Pose().Forward() * (way.y * length));
    Step(manager.Pose().Right() * (way.x * length));
}

void FpsCameraController::Step(Vector3 way) {
    const Vector3 position = manager.Pose().Position();
    if (way == Vector3{} || !WalkingRoom::CanGo(position, way)) return;
    // The height stays, and a tilted look shortens the step: at 60 degrees down, 0.05 m ahead
    // become 0.025 m.
    manager.Pose().SetPosition({position.x + way.x, position.y, position.z + way.z});
}

}  // namespace app
