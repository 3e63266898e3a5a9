#include "app/view/cameras/pinch_camera_zoom.h"

#include <algorithm>

#include "app/ui/events/camera_events.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"

namespace app {

using engine::Vector3;

static constexpr Range PLAN_SIZE{1.0001f, 10};
static constexpr Range PIVOT_DISTANCE{1, 25};
static constexpr float METRES = 6;  // for fingers that spread to twice their distance

// Between the fingers, as they stood in the last frame: they may also carry the plan along. Or the mouse.
static engine::Vector2 Middle() {
    const auto touches = engine::Input::Touches();
    if (touches.size() != 2) return InputUtils::position();
    return (touches[0].position + touches[1].position) / 2 - InputUtils::movement();
}

void PinchCameraZoom::OnCreated() {
    UIEvents::OnShowHideZoomPanel.Add(this, &PinchCameraZoom::EnableZoom);
    SceneEvents::OnUpdatePivot.Add(this, &PinchCameraZoom::UpdatePivot);
}

void PinchCameraZoom::OnFrame() {
    const auto touches = engine::Input::Touches();
    const bool isForInterface =
        std::any_of(touches.begin(), touches.end(), [](const auto& one) { return one.onInterface; });
    const float spread = engine::Input::Pinch() - 1;
    const auto& manager = *Get<SceneCameraManager>();
    const bool isMine = zoomEnabled && !isForInterface && !manager.cameraInTransition &&
                        !ScenePointer::Instance()->IsDragging();
    if (!isMine || spread == 0) return;

    auto& camera = *Get<engine::Camera>();
    if (camera.IsOrthographic()) {
        const Range sizes = PanCameraController::Zooms(PLAN_SIZE);
        return manager.panController->ZoomAbout(Middle(),
                                                sizes.Clamp(camera.OrthographicSize() * (1 - spread)));
    }
    Range limits = CameraBaseState::Receded(PIVOT_DISTANCE);
    const float usual = limits.max;
    limits.max = manager.orbitController->Farthest(usual);
    const Vector3 eye = Pose().Position(), ahead = Pose().Forward();
    const float before = Vector3::Distance(eye, pivot), toPivot = Vector3::Dot(pivot - eye, ahead);
    const float aside = Vector3::Distance(eye + ahead * toPivot, pivot);
    const bool isPivotInTheWay = toPivot > 0 && aside < limits.min;
    // In larger steps where large homes are seen from far away, and never through the pivot or the floor.
    const float wanted = METRES * spread * std::max(before / usual, 1.0f);
    const float toFloor = (eye.y - OrbitCameraController::cameraPosBoundsY.min) / std::max(-ahead.y, 1e-3f);
    const float free = isPivotInTheWay ? std::min(toFloor, toPivot - limits.min * 1.01f) : toFloor;
    const float way = std::min(wanted, std::max(free, 0.0f));
    const float after = Vector3::Distance(eye + ahead * way, pivot);
    if (limits.Clamp(after) == after || (after > limits.max && after < before))
        Pose().SetPosition(eye + ahead * way);
    manager.orbitController->NotifyZoomValueHasChanged();
}

}  // namespace app
