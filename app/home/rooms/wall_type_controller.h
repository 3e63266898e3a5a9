// Wall types go with wall heights: rooms have high walls, terraces low ones.
#pragma once

#include "app/home/rooms/wall_type.h"
#include "engine/math/color.h"

namespace app {

class IResizableWall;
class WallEntity;

class WallTypeController {
public:
    static WallType GetWallType(const WallEntity& wall);
    static float GetWallTypeHeight(WallType wallType);
    static void SetWallType(WallType wallType, IResizableWall& wall);  // with height and colour

    // In the plan.
    static engine::Color GetWallTypeLineRendererColor(WallType wallType);
    static engine::Color GetWallTypeLineRendererColor(const WallEntity& wall);
    static void SetWallTypeColor(WallEntity& wall);

    // Every type has baseboards.
    static bool HasWallTypeCeilingMoldings(WallType wallType);
    static bool HasWallTypeCeilingMoldings(const WallEntity& wall) {
        return HasWallTypeCeilingMoldings(GetWallType(wall));
    }
};

}  // namespace app
