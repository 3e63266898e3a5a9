#include "app/view/cameras/pinch_camera_zoom.h"

#include <algorithm>
#include <cmath>

#include "app/ui/events/camera_events.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/input/input.h"
#include "engine/math/mathf.h"

namespace app {

// Between the fingers, as they stood in the last frame: they may also carry the plan along. Or the mouse.
static engine::Vector2 Middle() {
    const auto touches = engine::Input::Touches();
    if (touches.size() != 2) return InputUtils::position();
    return (touches[0].position + touches[1].position) / 2 - InputUtils::movement();
}

// Views zoom by what fingers do in a quick frame, and would leap at all that they have done in a slow one.
static int StepsOf(float pinch) {
    constexpr float SMALL = 0.1f;
    return std::clamp(engine::RoundToInt(std::fabs(std::log(pinch)) / SMALL), 1, engine::Input::Steps());
}

void PinchCameraZoom::OnCreated() {
    UIEvents::OnShowHideZoomPanel.Add(this, &PinchCameraZoom::EnableZoom);
}

void PinchCameraZoom::OnFrame() {
    const auto touches = engine::Input::Touches();
    const bool isForInterface =
        std::any_of(touches.begin(), touches.end(), [](const auto& one) { return one.onInterface; });
    const float pinch = engine::Input::Pinch();
    const auto& manager = *Get<SceneCameraManager>();
    const bool isMine = zoomEnabled && !isForInterface && !manager.cameraInTransition &&
                        !ScenePointer::Instance()->IsDragging();
    if (!isMine || pinch == 1) return;
    const int steps = StepsOf(pinch);
    for (int i = 0; i < steps; ++i) manager.ShownMode()->Pinch(Middle(), std::pow(pinch, 1.0f / steps) - 1);
}

}  // namespace app
