// The panels that a container can show.
#pragma once

namespace app {

// Numbers each panel explicitly, so inserting an entry doesn't shift the others; NONE is 7, and a
// zero-initialised value means ASSETS.
enum class PanelType {
    ASSETS = 0,
    BUILD = 1,
    ENVIRONMENT = 2,
    INSPECTOR = 3,
    BUY_CART = 4,
    HAMBURGER = 5,
    CONSTRUCTIVE_ELEMENTS = 6,
    NONE = 7,
    WALL = 8,
    MATERIAL_WALL = 9,
    BASEBOARD_WALL = 10,
    CEILING_CORNICES_WALL = 11,
    MATERIAL_FLOOR = 12,
    RULER = 13,
    MATERIAL_PAINT = 14,
    RENDER = 15,
    WALL_TYPE = 16,
    BUILD_ROOM = 17,
    SCALABLEINSPECTOR = 18,
};

}  // namespace app
