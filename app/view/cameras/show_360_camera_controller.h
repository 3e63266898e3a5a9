// The presentation: the camera goes round the home by itself, like a turntable.
#pragma once

#include "app/view/cameras/camera_base_state.h"
#include "app/view/cameras/zoom_value.h"

namespace app {

class Show360CameraController final : public CameraBaseState {
public:
    using CameraBaseState::CameraBaseState;

    static constexpr Range speedBounds{3, 50};  // degrees a second

    bool IsTour() const override { return true; }
    CameraButtonAction Button() const override { return CameraButtonAction::show360; }

    bool IsAutomaticOrbiting() const { return isAutomaticOrbiting; }
    void PauseAutomaticOrbiting() { isAutomaticOrbiting = false; }
    void ResumeAutomaticOrbiting() { isAutomaticOrbiting = true; }
    void SetSpeed(float share) { speed = GetOrbitingSpeedByPercentage(share); }  // of the range above
    static float GetOrbitingSpeedByPercentage(float share);

    void StartCamera() override;
    void LateUpdateCamera() override;
    void EndCamera() override;
    CameraPositionAndRotation GetTransform() const override;  // so far away that the whole home is seen
    void SetTransform(CameraPositionAndRotation) override {}

private:
    void CheckMaterialTransparency() override;

    engine::Vector3 pivot;
    float speed = speedBounds.min;
    bool isAutomaticOrbiting = false;
};

}  // namespace app
