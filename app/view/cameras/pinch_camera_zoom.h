// Zooms by fingers or wheel, whichever mode the camera is in.
#pragma once

#include "engine/object/component.h"

namespace app {

// Stands beside SceneCameraManager.
class PinchCameraZoom final : public engine::Component {
public:
    bool zoomEnabled = true;
    void EnableZoom(bool enabled) { zoomEnabled = enabled; }

    void OnCreated() override;
    void OnFrame() override;
};

}  // namespace app
