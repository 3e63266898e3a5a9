// Shapes a wall's faces, with the openings of its doors and windows.
#pragma once

#include "engine/math/vector.h"

namespace app {

class WallEntity;

class WallBuilder {
public:
    explicit WallBuilder(WallEntity& wall) : _wallEntity(wall) {}

    // From the wall's corners, thickness and height as they are now.
    void Create3DWall();

private:
    WallEntity& _wallEntity;
};

}  // namespace app
