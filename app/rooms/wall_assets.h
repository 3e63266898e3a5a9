// The objects on a wall, and the openings that they cut.
#pragma once

#include <vector>

#include "engine/object/object.h"

namespace app {

class WallEntity;
class WallObject3dEntity;
class WallObjectEntity;

class WallAssets {
public:
    explicit WallAssets(WallEntity& wall) : _wallEntity(wall) {}

    std::vector<engine::Ref<WallObject3dEntity>> m_InWallObjectsAttached;  // doors and windows
    std::vector<engine::Ref<WallObjectEntity>> m_WallObjectsAttached;      // what hangs on a face
    std::vector<engine::Ref<WallObjectEntity>> GetAllAttachedWallObjects() const;

    void ReBuildWallObjectsHeight();  // after the wall's height has changed

private:
    WallEntity& _wallEntity;
};

}  // namespace app
