// A wall whose height and type can change.
#pragma once

#include "app/home/rooms/wall_type.h"
#include "engine/math/color.h"

namespace app {

class IResizableWall {
public:
    virtual ~IResizableWall() = default;
    virtual void RebuildWallHeight(float newHeight, WallType wallType) = 0;
    virtual void SetCeilingByHeight() = 0;
    virtual void ChangeLineRendererColorByWallType(engine::Color newColor) = 0;
};

}  // namespace app
