/*
 * Owns the camera modes and passes frames, zooms and resets on to the current one. A change of
 * mode ends the old mode, starts the new one and either flies there, jumps there or keeps the
 * pose. A drag in the scene suspends the mode: currentMode is then null and previousMode holds it
 * until the pointer is given back. That differs from previousModeOpened, the mode that
 * SetPreviousModeOpened returns to. While cameraInTransition is set, the flight writes the pose,
 * and new transitions and resets are refused.
 */
#include "app/view/cameras/scene_camera_manager.h"

#include "app/home/render_nodes/render_view.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "app/home/world_manager.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/beside_panels.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/image_360_viewer_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/show_360_camera_controller.h"
#include "engine/graphics/camera.h"
#include "engine/time/clock.h"

namespace app {

using engine::Quaternion;
using engine::Vector3;

static constexpr float BLEND_SECONDS = 0.8f;    // in which the picture goes flat, or gets its depth back
static constexpr float CINEMATIC_SPEED = 0.4f;  // of the flight from one mode to the next
// Counted in scaled time: 0.3 at a speed of 0.4 takes 0.75 seconds. The blend of 0.8 seconds
// therefore ends just after the flight.
static constexpr float FLIGHT = 0.3f;           // how long it lasts, at that speed

// A frame, while the button is held.
static float ZoomStep() {
    return InputUtils::isMobile() ? 0.3f : 0.1f;
}

// Keeps the distance from the middle of the world even on the way to the other side.
static Vector3 AroundMiddle(Vector3 from, Vector3 to, float t) {
    // Length and direction are blended apart. Halfway from (10, 0, 0) to (0, 0, 10) this gives
    // about (7.07, 0, 7.07), still 10 from the middle, where a straight line would pass at 7.07.
    const float length = engine::Lerp(from.Length(), to.Length(), t);
    const Quaternion turn = Quaternion::Slerp({}, Quaternion::FromToRotation(from, to), t);
    return turn * from.Normalized() * length;
}

// The modes hold a reference to this manager and move the camera through its Pose, so they must
// not outlive it.
SceneCameraManager::SceneCameraManager()
    : panController(std::make_unique<PanCameraController>(*this)),
      orbitController(std::make_unique<OrbitCameraController>(*this)),
      fpsController(std::make_unique<FpsCameraController>(*this)),
      show360Controller(std::make_unique<Show360CameraController>(*this)),
      image360ViewerCameraController(std::make_unique<Image360ViewerCameraController>(*this)) {}
SceneCameraManager::~SceneCameraManager() = default;

void SceneCameraManager::OnCreated() {
    mainCamera = Owner();
    // Set before the modes awake and before listeners hear of it, so there is a current mode from
    // the start.
    currentMode = panController.get();
    const auto cameras = Owner().GetAllBelow<engine::Camera>(engine::Inactive::Include);
    // Inactive cameras count too. Without a second one the pointer isn't set here, so its users
    // test it first.
    if (cameras.size() > 1) reticuleCamera = cameras[1];
    for (CameraBaseState* mode : std::initializer_list<CameraBaseState*>{
             panController.get(), orbitController.get(), fpsController.get(), show360Controller.get(),
             image360ViewerCameraController.get()})
        mode->AwakeCamera();
    OnModeChanged.Raise(currentMode);
    ScenePointer::OnTaken.Add(this, &SceneCameraManager::SetNullState);
    ScenePointer::OnGivenBack.Add(this, &SceneCameraManager::SetPreviousMode);
}

void SceneCameraManager::OnStart() {
    UIEvents::OnCameraZoomButtonClick.Add(this, &SceneCameraManager::SetZoomStatus);
    UIEvents::OnCurrentPanelResponse.Add(this, [](PanelType currentPanel) {
        if (currentPanel == PanelType::INSPECTOR) UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    });
}

// --- Modes ---

// Of what is being dragged while another finger, or a key, changes the view: the mode that it has suspended
// couldn't end.
static void LetGo() {
    ScenePointer::Instance()->BreakOff();
}

void SceneCameraManager::SetMode(CameraBaseState* mode, bool keepPreviousModeTransform,
                                 bool useSmoothTransition) {
    // Has to come before the comparison. While a mode is suspended currentMode is null, and null
    // would be remembered as the mode to go back to.
    LetGo();
    if (!mode || mode == currentMode) return;
    previousModeOpened = currentMode;
    StartCameraTransition(*mode, keepPreviousModeTransform, useSmoothTransition);
}

void SceneCameraManager::SetPreviousModeOpened(bool keepPreviousModeTransform, bool useSmoothTransition) {
    SetMode(previousModeOpened, keepPreviousModeTransform, useSmoothTransition);
}

void SceneCameraManager::SetIdleState() {
    LetGo();
    // Doesn't touch previousModeOpened, so going back still leads to the mode remembered before.
    if (currentMode != panController.get()) StartCameraTransition(*panController, false, true);
}

void SceneCameraManager::ShowWholePlan() {
    // A change to the mode already shown does nothing in SetMode, so a plan that has been dragged
    // away is reset instead.
    if (currentMode && currentMode->IsPlan()) return ResetCamera();
    SetMode(panController.get(), false, true);
}

void SceneCameraManager::SetNullState() {
    // A second call while suspended must not replace previousMode with null, or there would be
    // nothing to give back.
    if (!currentMode) return;
    currentMode->CancelInputCamera();
    previousMode = std::exchange(currentMode, nullptr);
}

void SceneCameraManager::SetPreviousMode() {
    // Only fills a gap: a mode that has been set in the meantime stays.
    if (!currentMode) currentMode = previousMode;
}

void SceneCameraManager::LookAgain() {
    if (ShownMode() && !cameraInTransition) ShownMode()->CheckMaterialTransparency();
}

void SceneCameraManager::ResetCamera() {
    // During a flight a new pose would be overwritten in the next frame.
    if (!currentMode || cameraInTransition) return;
    if (auto* panels = Get<BesidePanels>()) panels->BeginAnew();
    currentMode->Restart();
}

// There are three ways in. Without a kept pose, a smooth change flies and returns early, leaving
// EndSmoothTransition to FlyTo. A change that isn't smooth places the camera at once. With a kept
// pose the camera stays where it is, whatever useSmoothTransition says, and the new mode only
// learns the pose through SetTransform.
void SceneCameraManager::StartCameraTransition(CameraBaseState& targetMode, bool keepPreviousModeTransform,
                                               bool useSmoothTransition) {
    if (cameraInTransition) return;
    SceneEvents::Trigger_DeselectInPlan();
    HideMeasurements();
    if (currentMode) {
        // The old mode is asked for its pose before EndCamera changes its state.
        if (keepPreviousModeTransform) targetMode.SetTransform(currentMode->GetTransform());
        currentMode->EndCamera();
    }
    currentMode = &targetMode;
    OnModeChanged.Raise(currentMode);
    SceneEvents::Trigger_Deselect();

    if (!keepPreviousModeTransform && useSmoothTransition) {
        cameraInTransition = true;
        // The routine takes its own copy of the target, so nothing that StartCamera does
        // afterwards can shift the goal. The mode goes by reference, which holds because the
        // manager owns it.
        StartRoutine(FlyTo(targetMode, targetMode.GetTransform()));
        targetMode.StartCamera();
        return;
    }
    targetMode.StartCamera();
    if (!keepPreviousModeTransform) PlaceCamera(targetMode.GetTransform());
    targetMode.EndSmoothTransition();
    // A full step, so the projection changes together with the pose. It works both ways, for
    // entering the plan and for leaving it.
    panController->BlendProjection(1);
}

void SceneCameraManager::HideMeasurements() {
    for (Location& room : WorldManager::Instance()->hierarchyIterator->GetLocations()) {
        room.GetLocationBehaviour()->HideMeasurements();
    }
}

void SceneCameraManager::PlaceCamera(const CameraPositionAndRotation& pose) {
    Pose().SetPosition(pose.position);
    Pose().SetRotation(pose.rotation);
}

// Ends in the mode that it was started for: meanwhile something may have been pressed, which suspends the
// camera.
engine::Routine SceneCameraManager::FlyTo(CameraBaseState& mode, CameraPositionAndRotation target) {
    // Each step starts from the present pose, not from the first one, so time is the share of the
    // way still left. Frames of 0.02 seconds give shares of 0, 0.008, 0.016 and so on to nearly
    // 0.3: the camera starts gently and slows down as little remains. The last rest is closed by
    // placing it exactly on the target.
    for (float time = 0; time < FLIGHT; time += engine::Frame::Delta() * CINEMATIC_SPEED) {
        PlaceCamera({AroundMiddle(Pose().Position(), target.position, time),
                     Quaternion::Slerp(Pose().Rotation(), target.rotation, time)});
        co_await engine::NextFrame();
    }
    PlaceCamera(target);
    cameraInTransition = false;
    mode.EndSmoothTransition();
}

// --- Zoom and lens ---

void SceneCameraManager::SetZoomStatus(ZoomMode zoomMode, bool isZooming) {
    (zoomMode == ZoomMode::ZoomIn ? zoommingIn : zoommingOut) = isZooming;
}

void SceneCameraManager::OnZoomInButtonClick() {
    SetZoom(ZoomStep());
}
void SceneCameraManager::OnZoomOutButtonClick() {
    SetZoom(-ZoomStep());
}

// Positive means nearer. The plan takes the number as it is, while the orbit mode turns its sign,
// because its own scroll goes farther when positive. With the mode suspended, the orbit mode gets
// the zoom.
void SceneCameraManager::SetZoom(float zoom) {
    (currentMode ? *currentMode : *orbitController).Zoom(zoom);
}

void SceneCameraManager::SetFocalLength(float f) {
    Get<engine::Camera>()->SetFocalLength(f);
    // Both cameras need the same lens, or what they show wouldn't line up.
    if (reticuleCamera) reticuleCamera->SetFocalLength(f);
}

std::shared_ptr<RenderCameraGroupNode> SceneCameraManager::GetRenderCameraData() const {
    auto node = std::make_shared<RenderCameraGroupNode>(Owner());
    const engine::Camera& camera = *Get<engine::Camera>();
    node->name = "VexaCamera";
    // The lens and both sides of the sensor are divided alike, which keeps the angle of view: 35
    // on a height of 24 becomes 0.035 on 0.024.
    node->focalLength = camera.FocalLength() / 1000;
    node->filmWidth = camera.Sensor().x / 1000;
    node->filmHeight = camera.Sensor().y / 1000;
    return node;
}

// --- The frame ---

// A phone that is turned round goes on showing the home from side to side.
void SceneCameraManager::FollowScreen() {
    // Both values are stored before the early return, so that the next comparison is with this
    // frame.
    const float widthBefore = std::exchange(widening, CameraBaseState::Widening());
    const float distanceBefore = std::exchange(receding, CameraBaseState::Receding());
    if (widening == widthBefore) return;
    auto& camera = *Get<engine::Camera>();
    // Scaled by the ratio, which keeps people's own zoom: if widening goes from 1 to 1.5, a size
    // of 6 becomes 9.
    camera.SetOrthographicSize(camera.OrthographicSize() * widening / widthBefore);
    if (currentMode) currentMode->StepBack(receding / distanceBefore);
}

void SceneCameraManager::OnFrame() {
    // Comes first, so that the mode and the zoom buttons already work with the new screen.
    FollowScreen();
    if (currentMode) currentMode->UpdateCamera();
    if (zoommingIn) OnZoomInButtonClick();
    if (zoommingOut) OnZoomOutButtonClick();
}

void SceneCameraManager::OnAfterFrame() {
    if (currentMode) currentMode->LateUpdateCamera();
    // Goes to the plan mode whichever is current, since the picture regains its depth after that
    // mode has ended. It follows the mode's late update because the blend depends on the camera's
    // height in this frame.
    panController->BlendProjection(engine::Frame::Delta() / BLEND_SECONDS);
}

}  // namespace app
