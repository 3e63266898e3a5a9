// Decides how the home is looked at: owns the camera's modes and hands the camera from one to the next.
#pragma once

#include <memory>

#include "app/ui/events/zoom_mode.h"
#include "app/view/cameras/camera_base_state.h"
#include "engine/object/scene_object.h"
#include "engine/time/event.h"

namespace app {

class FpsCameraController;
class Image360ViewerCameraController;
class OrbitCameraController;
class PanCameraController;
class Show360CameraController;
struct RenderCameraGroupNode;

// A component of the main camera's object.
class SceneCameraManager final : public engine::Component {
public:
    SceneCameraManager();
    ~SceneCameraManager() override;

    // --- Modes ---
    CameraBaseState* currentMode = nullptr;                            // nobody while the camera is suspended
    CameraBaseState* previousMode = nullptr;                           // the suspended one
    CameraBaseState* previousModeOpened = nullptr;                     // the one before the last SetMode()
    const std::unique_ptr<PanCameraController> panController;          // from above
    const std::unique_ptr<OrbitCameraController> orbitController;      // around
    const std::unique_ptr<FpsCameraController> fpsController;          // walking through
    const std::unique_ptr<Show360CameraController> show360Controller;  // going round by itself
    const std::unique_ptr<Image360ViewerCameraController> image360ViewerCameraController;  // in a picture
    engine::Event<CameraBaseState*> OnModeChanged;

    // The new mode begins where the old one stood, or flies to its own pose, or jumps there.
    // Ignored while the camera is still flying.
    void SetMode(CameraBaseState* mode, bool keepPreviousModeTransform, bool useSmoothTransition);
    void SetPreviousModeOpened(bool keepPreviousModeTransform, bool useSmoothTransition);
    void SetIdleState();  // back to the view from above

    // Between these the camera stands still, whatever hands do: something else is being dragged.
    void SetNullState();
    void SetPreviousMode();

    CameraBaseState* GetCurrentMode() const { return currentMode; }
    // The current one, or the one that stands still at the moment.
    CameraBaseState* ShownMode() const { return currentMode ? currentMode : previousMode; }
    void ShowWholePlan();
    void ResetCamera();
    void LookAgain();  // the home has changed

    // --- Zoom and lens ---
    bool zoommingIn = false, zoommingOut = false;  // the button is held
    void SetZoomStatus(ZoomMode zoomMode, bool isZooming);
    void OnZoomInButtonClick();
    void OnZoomOutButtonClick();
    void SetZoom(float zoom);      // nearer when positive
    void SetFocalLength(float f);  // in millimetres

    // --- For the modes ---
    static inline engine::Ref<engine::SceneObject> mainCamera;  // this component's object
    engine::Ref<engine::Camera> reticuleCamera;  // a second one below it that has the same lens
    bool cameraInTransition = false;
    void PlaceCamera(const CameraPositionAndRotation& pose);

    // The camera in the description of a scene to be rendered.
    std::shared_ptr<RenderCameraGroupNode> GetRenderCameraData() const;

    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;
    void OnAfterFrame() override;

private:
    void StartCameraTransition(CameraBaseState& targetMode, bool keepPreviousModeTransform,
                               bool useSmoothTransition);
    engine::Routine FlyTo(CameraBaseState& mode, CameraPositionAndRotation target);
    void HideMeasurements();
    void FollowScreen();

    float widening = 1, receding = 1;  // of the screen that the camera was last placed for
};

}  // namespace app
