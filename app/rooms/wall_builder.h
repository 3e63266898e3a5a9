// Shapes a wall's faces, with the openings of its doors and windows.
#pragma once

#include "app/rooms/joining/wall_map.h"

namespace app {

class WallEntity;

class WallBuilder {
public:
    explicit WallBuilder(WallEntity& wall) : _wallEntity(wall) {}

    // From the wall's corners, thickness and height as they are now.
    void Create3DWall();

private:
    WallEntity& _wallEntity;
    WallMap::Area place;
};

}  // namespace app
