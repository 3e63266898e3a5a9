// Makes the catalogue's objects on floors and at ceilings. Their models and materials arrive later.
#pragma once

#include <memory>
#include <vector>

#include "app/home/records/records_fwd.h"
#include "engine/math/quaternion.h"
#include "engine/object/object.h"
#include "engine/time/routine.h"

namespace app {

class ILocationBehaviour;
class Object3dEntity;
class SceneGroupNode;
struct ObjectJson;

class Object3dEntityBuilder {
public:
    Object3dEntity& InstantiateAsset3dEntity(const std::shared_ptr<ObjectJson>& objectJson,
                                             engine::Vector3 position, engine::Quaternion rotation);
    // Null when the catalogue no longer has the product.
    Object3dEntity* InstantiateObject3dFromData(const std::shared_ptr<Object3dData>& data);
    // Ten in each frame: of a room, or of none. What has been built leaves the group's list of what hasn't.
    static engine::Routine InstantiateOverFrames(std::vector<std::shared_ptr<Object3dData>> objects,
                                                 std::shared_ptr<SceneGroupNode> group,
                                                 engine::Ref<ILocationBehaviour> room);

private:
    Object3dEntity& Make(const std::shared_ptr<ObjectJson>& objectJson, engine::Vector3 position,
                         engine::Quaternion rotation, const std::shared_ptr<Object3dData>& data);
};

}  // namespace app
