// The view around the home: one finger turns, two fingers slide, zooming goes along the line of sight.
#pragma once

#include "app/view/cameras/camera_base_state.h"
#include "app/view/cameras/zoom_value.h"
#include "engine/math/shapes.h"

namespace app {

class OrbitCameraController final : public CameraBaseState, public ZoomValue {
public:
    using CameraBaseState::CameraBaseState;

    static constexpr float PIVOT_HEIGHT = 1;
    static constexpr float FINGERS_THRESHOLD = 100;  // in interface units: more is a pinch, not a slide
    static constexpr Range cameraPosBoundsX{-20, 20}, cameraPosBoundsY{1, 25}, cameraPosBoundsZ{-20, 20},
        cameraRotBoundsX{1.5f, 85};                          // metres, and degrees downward
    static constexpr float maxZoomDistanceToTarget = 2.01f;  // never nearer to the pivot
    static constexpr float maxZoomTotalDistance = 25;        // never farther from the middle of the world

    bool IsEditing() const override { return true; }

    void Zoom(float zoom) override { CameraZooming(-zoom); }
    void Pinch(engine::Vector2 place, float spread) override;
    void CameraZooming(float scroll);           // farther when positive; not under a popup
    void NotifyZoomValueHasChanged() override;  // also fades the walls that stand in the way now

    // --- The point that the camera turns about ---
    engine::Vector3 Pivot() const { return pivot; }
    void SetPivotPosition(engine::Vector3 newPivotPosition, float height);
    void UpdatePivot();  // to where the camera looks now

    void CheckMaterialTransparency() override;
    // Steep views look into the rooms over their walls. In the part above a phone's panel they are less
    // steep.
    static bool LooksOverWalls(engine::Quaternion rotation, const engine::Rect& part);
    void ResetCameraToOrbitView();
    CameraView OfWholeHome() const override;
    void StepBack(float times) override;
    CameraView Beside(const CameraView& view, const engine::Rect& before, const engine::Rect& now,
                      float widening) const override;
    // Metres from the pivot; never nearer than from where the whole home is seen.
    float Farthest(float usual) const;

    void AwakeCamera() override;
    void StartCamera() override;
    void UpdateCamera() override;
    void LateUpdateCamera() override;
    void EndCamera() override;
    void CancelInputCamera() override { isOrbiting = isPanning = false; }
    void EndSmoothTransition() override;
    void Restart() override { ResetCameraToOrbitView(); }
    CameraPositionAndRotation GetTransform() const override;
    void SetTransform(
        CameraPositionAndRotation newTransform) override;  // people have looked at it from there
    void SetTransform();                                   // the camera's present pose

private:
    float Percentage() const override;
    static CameraPositionAndRotation WholeHome(engine::Quaternion rotation);  // beside all bars
    void PutLensOn();
    void Remember(const CameraPositionAndRotation& pose);
    void Turn(engine::Vector2 movement);
    void Slide(engine::Vector2 movement);

    CameraPositionAndRotation orbitCameraTransform;
    engine::Rect madeFor;  // as BesidePanels tells
    float aspect = 1;      // of the screen then
    bool showedHome = false;
    engine::Vector3 pivot{0, PIVOT_HEIGHT, 0};
    float currentTwoFingerDistance = 0;
    bool isOrbiting = false, isPanning = false;
    bool isNewHome = true;  // nobody has looked at it from here yet
    bool paningEnd = true;  // the next two fingers may slide
};

}  // namespace app
