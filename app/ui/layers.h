// The interface's layers over the scene, the higher ones in front.
#pragma once

#include "app/core/settings/view_settings.h"

namespace app {

struct Layers {
    static constexpr int RULERS = 2;  // lie on the plan
    static constexpr int CURSOR = 3;  // what the mouse carries; never over the bars
    static constexpr int FRAME = 4;   // of a picture of the home
    static constexpr int PANELS = 5;  // slide out from behind the bars
    static constexpr int UNSEEN = 9;  // over a home that isn't drawn yet, and what could change it
    static constexpr int BARS = 10;
    static constexpr int MENU = 15;
    static constexpr int VIEWS = 18;  // pages over the whole editor
    static constexpr int POPUPS = 20;
    static constexpr int HINT = 25;  // also tells that a popup's code was copied
    static constexpr int LOADING = 30;
};

// Of the bar at the top, over the home and on pages.
constexpr ViewSettings<float> TOP_BAR_HEIGHT{.Tablet = 72, .Mobile = 56, .Desktop = 72};

// An inset with which bars and panels end beyond the screen: they go on below its notch and home bar.
constexpr float BEYOND_SCREEN = -100;

}  // namespace app
