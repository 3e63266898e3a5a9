// Makes the catalogue's objects on floors and at ceilings. Their models and materials arrive later.
#pragma once

#include <memory>

#include "app/projects/records_fwd.h"
#include "engine/math/quaternion.h"

namespace app {

class Object3dEntity;
struct ObjectJson;

class Object3dEntityBuilder {
public:
    Object3dEntity& InstantiateAsset3dEntity(const std::shared_ptr<ObjectJson>& objectJson,
                                             engine::Vector3 position, engine::Quaternion rotation);
    // Null when the catalogue no longer has the product.
    Object3dEntity* InstantiateObject3dFromData(const std::shared_ptr<Object3dData>& data);

private:
    Object3dEntity& Make(const std::shared_ptr<ObjectJson>& objectJson, engine::Vector3 position,
                         engine::Quaternion rotation, const std::shared_ptr<Object3dData>& data);
};

}  // namespace app
