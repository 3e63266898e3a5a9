// The size of a thing for walls, and how it stands on them: a product or a box of the user's own size.
#pragma once

#include <functional>

#include "app/home/rooms/wall_asset_types.h"
#include "engine/physics/physics.h"

namespace app {

class WallEntity;
class WallObjectEntity;
struct ObjectJson;
struct ObjectVexa;

struct WallObjectShape {
    WallObjectShape(const ObjectJson& product);
    WallObjectShape(const ObjectVexa& box);
    WallObjectShape(const WallObjectEntity& object);

    WallAssetTypes type = WallAssetTypes::otros;
    engine::Vector3 size;  // along the wall, upwards and out of it, in metres
    // From the wall's middle to the origin: doors have it in the wall, boxes at their back.
    float originBeforeWall = 0;

    engine::OrientedBox BoxAt(engine::Vector3 origin, engine::Quaternion rotation) const;
    // Doors, windows and wardrobes must not run into one another, nor into those of walls back to back.
    bool RunsIntoOthers(const WallEntity& wall, engine::Vector3 origin, engine::Quaternion rotation,
                        const WallObjectEntity* self = nullptr) const;
    // Or is hidden by them: that may be, but nobody wants it. Curtains belong before windows.
    bool HidesOthers(const WallEntity& wall, engine::Vector3 origin, engine::Quaternion rotation) const;

private:
    bool Meets(const WallEntity& wall, engine::Vector3 origin, engine::Quaternion rotation,
               const std::function<bool(const WallObjectEntity&)>& counts) const;
};

}  // namespace app
