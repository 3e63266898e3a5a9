// An object on a wall.
#pragma once

#include "app/rooms/wall_asset_types.h"
#include "app/scene/object_entity.h"

namespace app {

class WallObjectEntity : public ObjectEntity {
public:
    bool isInFrontFaceOfWall = false;
    WallAssetTypes m_wallAssetTypeSelected = WallAssetTypes::pared;
};

}  // namespace app
