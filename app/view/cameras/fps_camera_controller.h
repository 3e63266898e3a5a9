// The walk through the home at eye height: dragging looks around, keys and joystick move until something
// stands in the way.
#pragma once

#include "app/view/cameras/camera_base_state.h"
#include "app/view/cameras/zoom_value.h"

namespace app {

class FpsCameraController final : public CameraBaseState {
public:
    using CameraBaseState::CameraBaseState;

    static constexpr float walkSpeed = 3;  // metres a second
    static bool IsWalking();               // and so only looks at things

    bool IsWalk() const override { return true; }
    CameraButtonAction Button() const override { return CameraButtonAction::WalkMode; }

    // Where the next walk begins: where the last one through this home ended, at the same height.
    CameraPositionAndRotation Start() const;
    void StartWalk(const CameraPositionAndRotation& from);
    void SetPreviousCameraState();  // ends it: back to the view from before
    void SetEyeHeight(float height);

    void AwakeCamera() override;
    void StartCamera() override;
    void LateUpdateCamera() override;
    void EndCamera() override;
    void EndSmoothTransition() override;
    CameraPositionAndRotation GetTransform() const override { return start; }
    void SetTransform(CameraPositionAndRotation newTransform) override;

private:
    void Walk();
    void Step(engine::Vector3 way);

    CameraBaseState* previousCameraMode = nullptr;
    CameraPositionAndRotation start{{0, 1.7f, 0}, {}};
    bool isNewHome = true;  // nobody has walked through it yet
    Range clipping;         // of the views from outside
    engine::Vector2 joystick;
};

}  // namespace app
