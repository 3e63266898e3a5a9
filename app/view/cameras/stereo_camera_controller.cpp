/*
 * Switches between the single picture and two half-width ones when their keys are pressed. The eye
 * cameras are made at the first switch and kept, and the object's own camera stops drawing while
 * they do. Their lens is checked against the shape of the screen in each frame.
 */
#include "app/view/cameras/stereo_camera_controller.h"

#include "app/core/keys.h"
#include "engine/object/scene.h"

namespace app {

using engine::Camera;

static constexpr float FROM_NOSE = 0.04f;  // to each eye, in metres

void StereoCameraController::MakeEyes() {
    for (const size_t side : {0, 1}) {
        auto& eye = engine::Scene::Make<Camera>(side ? "rightEyeCamera" : "leftEyeCamera", &Owner());
        eye.Pose().SetLocalPosition({side ? FROM_NOSE : -FROM_NOSE, 0, 0});
        eye.SetViewport({side * 0.5f, 0, 0.5f, 1});
        eyes[side] = eye;
    }
}

void StereoCameraController::OnFrame() {
    if (keys::ONE_PICTURE.Take()) Show(false);
    if (keys::TWO_PICTURES.Take()) Show(true);
    if (isStereo) FitToScreen();
}

void StereoCameraController::Show(bool inStereo) {
    if (std::exchange(isStereo, inStereo) == inStereo) return;
    if (!eyes[0]) MakeEyes();
    auto& mono = *Get<Camera>();
    mono.SetDrawing(!isStereo);
    // Copied at each switch, so later changes to the single camera's layers or background wait for
    // the next one.
    for (const auto& eye : eyes) {
        eye->SetLayers(mono.Layers());
        eye->SetBackground(mono.Background());
        eye->Owner().SetActive(isStereo);
    }
}

// Each eye has the whole width of the picture in its half of the screen.
void StereoCameraController::FitToScreen() {
    if (std::exchange(aspect, Get<Camera>()->Aspect()) == Get<Camera>()->Aspect()) return;
    for (const auto& eye : eyes) {
        eye->SetProjection(engine::Matrix4::Perspective(FieldOfView, aspect, NearClipPlane, FarClipPlane));
    }
}

}  // namespace app
