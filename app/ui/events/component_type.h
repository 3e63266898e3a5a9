// The components that panels are put together from.
#pragma once

namespace app {

enum class ComponentType {
    HEADER = 0,
    BUILD = 1,
    SEARCH = 2,
    BREADCRUB = 3,
    ASSET_LIST = 4,
    BROWSER = 5,
    INFO = 6,
    HDR = 7,
    LIGHTING = 8,
    INSPECTOR_OPTIONS = 9,
    ASSET_FILTER = 10,
    INFO_BUTTON = 11,
    BUY_CART = 12,
    CHECK_OUT = 13,
    HAMBURGER = 14,
    INFO_OPTIONS = 15,
    MEASURES = 16,
    PAINT_OPTIONS = 17,
    RENDER = 18,
    RENDER_QUEUE = 19,
    RENDER_OPTIONS = 20,
};

}  // namespace app
