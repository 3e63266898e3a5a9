// The view from above: the plan lies flat, is dragged by a finger and zoomed.
#pragma once

#include "app/ui/free_view.h"
#include "app/view/cameras/camera_base_state.h"
#include "app/view/cameras/zoom_value.h"
#include "engine/math/matrix.h"

namespace app {

class PanCameraController final : public CameraBaseState, public ZoomValue {
public:
    using CameraBaseState::CameraBaseState;

    bool IsPlan() const override { return true; }
    bool IsEditing() const override { return true; }
    CameraButtonAction Button() const override { return CameraButtonAction::TwoDimensions; }

    // In metres; the zoom is half of the height that is seen.
    static constexpr Range cameraPosBoundsX{-22.5f, 22.5f}, cameraPosBoundsY{1.5f, 12.5f},
        cameraPosBoundsZ{-20, 20}, cameraZoomBounds{1.0001f, 10.5f};
    // As far as usual, or until the whole home is seen. Who is farther away already may stay there.
    static Range Zooms(Range usual = cameraZoomBounds);
    static engine::Matrix4 MatrixLerp(const engine::Matrix4& from, const engine::Matrix4& to, float time);

    void Zoom(float zoom) override { CameraZooming(zoom); }
    void Pinch(engine::Vector2 place, float spread) override;
    void CameraZooming(float scroll);  // nearer when positive; not under a popup
    // To this size; what lies at that point of the screen stays there.
    void ZoomAbout(engine::Vector2 place, float size);

    static engine::Bounds Drawing();  // the home and the picture that it is drawn on
    static PlanView WholeHome(
        const engine::Rect& free = FreeView::AroundAxis(),  // in that part of the screen
        const engine::Bounds& drawing = Drawing());
    void ResetCameraToTopView() { ShowWholeHome(); }  // also where people have gone away from it
    CameraView OfWholeHome() const override { return {GetTransform(), WholeHome().size}; }
    CameraView Beside(const CameraView& view, const engine::Rect& before, const engine::Rect& now,
                      float widening) const override;

    void AwakeCamera() override;
    void StartCamera() override;
    void UpdateCamera() override;
    void LateUpdateCamera() override;
    void EndCamera() override;
    void CancelInputCamera() override { isPanning = false; }
    void EndSmoothTransition() override;
    void Restart() override { ResetCameraToTopView(); }
    void NotifyZoomValueHasChanged() override;
    CameraPositionAndRotation GetTransform() const override;  // above the middle of the rooms
    void SetTransform(CameraPositionAndRotation) override {}  // the plan is seen from nowhere else

    // Also after the mode has ended: the picture goes flat, or gets its depth back, by this share of the way.
    void BlendProjection(float step);

private:
    float Percentage() const override;
    void ShowPlan(bool plan);
    void ArriveInPlan();
    void LieFlat();
    void MoveBy(engine::Vector2 way);  // to the right and upward, in metres, as far as the plan reaches

    float flatness = 1;  // 0: seen through a lens
    bool isCurrent = true;
    bool isPanning = false;
    engine::Vector2 cursorOrigin;  // where the pointer was in the last frame
};

}  // namespace app
