// The kinds of catalogue item, as panels and events name them.
#pragma once

namespace app {

enum class ObjectType {
    FURNITURE = 0,
    DOOR = 1,
    WINDOW = 2,
    FLOOR = 3,
    WALL = 4,
    CONSTRUCTIVE_ELEMENT = 5,  // doors, windows and whatever else is built in
    NONE = 6,
    WALL_BASEBOARD = 7,
    WALL_CEILING_CORNICE = 8,
    HDRI = 9,  // sky images
    MATERIAL_PAINT = 10,
    VEXA_OBJECT = 11,  // boxes of the user's own size
};

}  // namespace app
