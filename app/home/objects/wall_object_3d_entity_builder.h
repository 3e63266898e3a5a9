// Makes the catalogue's objects on walls, and whatever a stored wall has on it.
#pragma once

#include <memory>

#include "app/home/records/records_fwd.h"
#include "engine/math/quaternion.h"

namespace app {

class WallEntity;
class WallObject3dEntity;
struct ObjectJson;

class WallObject3dEntityBuilder {
public:
    // The wall takes it with WallAssets::AddObjectToWall().
    WallObject3dEntity& InstantiateAsset3dEntity(const std::shared_ptr<ObjectJson>& objectJson,
                                                 engine::Vector3 position, engine::Quaternion rotation,
                                                 WallEntity& wall);
    // Makes a stored object again, on its wall. False when the catalogue no longer has the product.
    bool InstantiateWallAsset3dById(WallEntity& wall, const std::shared_ptr<wallDataObject>& data);

private:
    WallObject3dEntity& Make(const std::shared_ptr<ObjectJson>& objectJson, engine::Vector3 position,
                             engine::Quaternion rotation, WallEntity& wall,
                             const std::shared_ptr<wallDataObject>& data);
};

}  // namespace app
