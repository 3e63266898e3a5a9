// Shows what its object's camera looks at to two eyes, side by side, for glasses that a phone or a screen
// sits in: key 2 does, key 1 ends it.
#pragma once

#include <array>

#include "engine/graphics/camera.h"

namespace app {

class StereoCameraController final : public engine::Component {
public:
    float NearClipPlane = 0.01f, FarClipPlane = 100;  // in metres
    float FieldOfView = 60;                           // of an eye, in degrees

    void OnFrame() override;
    void OnDisabled() override { Show(false); }

private:
    void Show(bool inStereo);
    void MakeEyes();
    void FitToScreen();

    std::array<engine::Ref<engine::Camera>, 2> eyes;  // left, right
    bool isStereo = false;
    float aspect = 0;
};

}  // namespace app
