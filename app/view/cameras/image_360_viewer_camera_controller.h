// Looks at a picture of all directions from inside: only the sphere that it is on is drawn, not the home.
#pragma once

#include <optional>

#include "app/view/cameras/camera_base_state.h"
#include "engine/math/color.h"

namespace app {

// The picture belongs on the sphere's material, StaticResources::sphere360ImageViewer. Enter and leave at
// once:
//     camera.SetMode(camera.image360ViewerCameraController.get(), false, false);
//     camera.SetPreviousModeOpened(false, false);
class Image360ViewerCameraController final : public CameraBaseState {
public:
    using CameraBaseState::CameraBaseState;

    bool IsPicture() const override { return true; }

    void StartCamera() override;
    void LateUpdateCamera() override;
    void EndCamera() override;
    void EndSmoothTransition() override;
    CameraPositionAndRotation GetTransform() const override { return {{0, 1.7f, 0}, {}}; }
    void SetTransform(CameraPositionAndRotation) override {}  // always begins in the middle, looking ahead

private:
    // Of the view before.
    uint32_t previousCameraCullingMask = 0;
    std::optional<engine::Color> previousBackground;
};

}  // namespace app
