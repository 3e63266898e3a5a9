// Wall types go with wall heights: rooms have high walls, terraces low ones.
#pragma once

#include "app/rooms/wall_type.h"

namespace app {

class IResizableWall;
class WallEntity;

class WallTypeController {
public:
    static WallType GetWallType(const WallEntity& wall);
    static void SetWallType(WallType wallType, IResizableWall& wall);  // with height and colour
    static void SetWallTypeColor(WallEntity& wall);                    // in the plan
};

}  // namespace app
