// The view around the home: one finger turns, two fingers slide, zooming goes along the line of sight.
#pragma once

#include <memory>
#include <optional>

#include "app/view/camera_base_state.h"
#include "app/view/pan_camera_controller.h"

namespace app {

class OrbitCameraController final : public CameraBaseState {
public:
    explicit OrbitCameraController(SceneCameraManager& manager) : manager(manager) {}

    static constexpr float PIVOT_HEIGHT = 1;
    static constexpr float FINGERS_THRESHOLD = 100;  // in interface units: more is a pinch, not a slide
    static constexpr Range cameraPosBoundsX{-20, 20}, cameraPosBoundsY{1, 25}, cameraPosBoundsZ{-20, 20},
        cameraRotBoundsX{1.5f, 85};                          // metres, and degrees downward
    static constexpr float maxZoomDistanceToTarget = 2.01f;  // never nearer to the pivot
    static constexpr float maxZoomTotalDistance = 25;        // never farther from the middle of the world

    // --- Zoom: 0 is nearest, 1 farthest ---
    void CameraZooming(float scroll);  // farther when positive; not under a popup
    float GetCameraDistanceValuePercentage() const;
    engine::Event<float> ZoomValueChanged;
    void NotifyZoomValueHasChanged();
    // Every listener hears the present value at once.
    template <class Owner>
    void SubscribeZoomValueChange(Owner* owner, void (Owner::*listener)(float)) {
        ZoomValueChanged.Add(owner, listener);
        ZoomValueChanged.Raise(GetCameraDistanceValuePercentage());
    }
    template <class Owner>
    void UnsubscribeZoomValueChange(Owner* owner, void (Owner::*listener)(float)) {
        ZoomValueChanged.Remove(owner, listener);
    }

    // --- The point that the camera turns about ---
    engine::Vector3 Pivot() const { return pivot; }
    void SetPivotPosition(engine::Vector3 newPivotPosition, float height);
    void UpdatePivot();  // to where the camera looks now

    void CheckMaterialTransparency();  // fades the walls that stand in the way
    void ResetCameraToOrbitView();
    void UpdatePanScale();

    void AwakeCamera() override;
    void StartCamera() override;
    void UpdateCamera() override;
    void FixedUpdateCamera() override;
    void LateUpdateCamera() override;
    void EndCamera() override;
    void CancelInputCamera() override { isOrbiting = isPanning = false; }
    void EndSmoothTransition() override;
    void Restart() override { ResetCameraToOrbitView(); }
    CameraPositionAndRotation GetTransform() const override { return orbitCameraTransform; }
    void SetTransform(CameraPositionAndRotation newTransform) override {
        orbitCameraTransform = newTransform;
    }
    void SetTransform();  // the camera's present pose

private:
    void Turn(engine::Vector2 movement);
    void Slide(engine::Vector2 movement);
    void MakeWallsOpaque();
    void CloseInspector(const std::shared_ptr<Panel>& currentPanel);

    SceneCameraManager& manager;
    CameraPositionAndRotation orbitCameraTransform;
    engine::Vector3 pivot{0, PIVOT_HEIGHT, 0};
    std::optional<float> groundDistance;  // along the line of sight, as of the last physics step
    engine::Vector2 panSpeed{10, 5};  // width and height of what is seen at the camera's height, in metres
    engine::Vector2 cursorOrigin;
    float currentTwoFingerDistance = 0;
    bool isOrbiting = false, isPanning = false;
    bool paningEnd = true;  // the next two fingers may slide
    bool transparencyEnabled = false;
    bool previousModeOpaque = false;  // this mode itself has made the walls opaque
};

}  // namespace app
