// The view from above: the plan lies flat, is dragged by a finger and zoomed.
#pragma once

#include <functional>

#include "app/view/camera_base_state.h"
#include "engine/math/matrix.h"
#include "engine/time/event.h"
#include "engine/time/routine.h"

namespace app {

class Panel;
class SceneCameraManager;

struct Range {
    float min = 0, max = 0;
};

class PanCameraController final : public CameraBaseState {
public:
    explicit PanCameraController(SceneCameraManager& manager) : manager(manager) {}

    // In metres; the zoom is half of the height that is seen.
    static constexpr Range cameraPosBoundsX{-22.5f, 22.5f}, cameraPosBoundsY{1.5f, 12.5f},
        cameraPosBoundsZ{-20, 20}, cameraZoomBounds{1.0001f, 10.5f};
    static constexpr Range GetZoomBounds() { return cameraZoomBounds; }
    static engine::Matrix4 MatrixLerp(const engine::Matrix4& from, const engine::Matrix4& to, float time);

    // --- Zoom: 0 is nearest, 1 farthest ---
    void CameraZooming(float scroll);  // nearer when positive; not under a popup
    float GetOrthographicValuePercentage() const;
    engine::Event<float> ZoomValueChanged;
    void NotifyZoomValueHasChanged() { ZoomValueChanged.Raise(GetOrthographicValuePercentage()); }
    // Every listener hears the present value at once.
    template <class Owner>
    void SubscribeZoomValueChange(Owner* owner, void (Owner::*listener)(float)) {
        ZoomValueChanged.Add(owner, listener);
        NotifyZoomValueHasChanged();
    }
    template <class Owner>
    void UnsubscribeZoomValueChange(Owner* owner, void (Owner::*listener)(float)) {
        ZoomValueChanged.Remove(owner, listener);
    }

    void ResetTransform();        // the stored pose: above the middle of the rooms
    void ResetCameraToTopView();  // the camera itself, with the whole home in view
    void UpdatePanScale();

    void AwakeCamera() override;
    void StartCamera() override;
    void UpdateCamera() override;
    void FixedUpdateCamera() override {}
    void LateUpdateCamera() override;
    void EndCamera() override;
    void CancelInputCamera() override { isPanning = false; }
    void EndSmoothTransition() override;
    void Restart() override { ResetCameraToTopView(); }
    CameraPositionAndRotation GetTransform() const override { return panCameraTransform; }
    void SetTransform(CameraPositionAndRotation newTransform) override { panCameraTransform = newTransform; }

private:
    engine::Routine BlendToPlan();
    engine::Routine BlendFromPlan();
    void CloseInspector(const std::shared_ptr<Panel>& currentPanel);

    SceneCameraManager& manager;
    CameraPositionAndRotation panCameraTransform;
    float orthoCameraSize = 4.5f;
    engine::Vector2 panSpeed;  // width and height of what is seen, in metres
    engine::Vector2 cursorOrigin;
    bool isPanning = false;
};

}  // namespace app
