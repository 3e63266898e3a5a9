#include "app/view/cameras/pinch_camera_zoom.h"

#include <algorithm>

#include "app/ui/events/camera_events.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/input/input.h"

namespace app {

// Between the fingers, as they stood in the last frame: they may also carry the plan along. Or the mouse.
static engine::Vector2 Middle() {
    const auto touches = engine::Input::Touches();
    if (touches.size() != 2) return InputUtils::position();
    return (touches[0].position + touches[1].position) / 2 - InputUtils::movement();
}

void PinchCameraZoom::OnCreated() {
    UIEvents::OnShowHideZoomPanel.Add(this, &PinchCameraZoom::EnableZoom);
}

void PinchCameraZoom::OnFrame() {
    const auto touches = engine::Input::Touches();
    const bool isForInterface =
        std::any_of(touches.begin(), touches.end(), [](const auto& one) { return one.onInterface; });
    const float spread = engine::Input::Pinch() - 1;
    const auto& manager = *Get<SceneCameraManager>();
    const bool isMine = zoomEnabled && !isForInterface && !manager.cameraInTransition &&
                        !ScenePointer::Instance()->IsDragging();
    if (isMine && spread != 0) manager.ShownMode()->Pinch(Middle(), spread);
}

}  // namespace app
