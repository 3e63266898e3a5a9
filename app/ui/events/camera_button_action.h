// The actions of the camera bar.
#pragma once

namespace app {

enum class CameraButtonAction {
    TwoDimensions = 0,
    ThreeDimensions = 1,
    WalkMode = 2,
    Recenter = 3,
    show360 = 4,
    ScreenShot = 5,
    ShowHidePlaneHiderToggle = 6,
};

}  // namespace app
