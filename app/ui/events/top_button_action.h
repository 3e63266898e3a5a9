// The buttons of the top bar.
#pragma once

namespace app {

enum class TopButtonAction {
    FullScreen = 0,
    ScreenShot = 1,
    OpenBuyCartPanel = 2,
    OpenHamburgerPanel = 3,
    Undo = 4,
    Redo = 5,
    Share = 6,
};

}  // namespace app
