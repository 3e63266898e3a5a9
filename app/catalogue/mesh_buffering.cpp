#include "app/catalogue/mesh_buffering.h"

#include "app/catalogue/model_reader.h"
#include "engine/object/scene.h"

namespace app {

engine::Ref<engine::SceneObject> MeshSlot::GetMeshObject() {
    MarkAsUsed();
    if (!_meshObject) return _meshObject = ReadModel(_meshData, modelId);
    engine::SceneObject& copy = engine::Scene::Copy(*_meshObject);
    copy.pose.SetLocalPosition({});
    copy.pose.SetLocalRotation({});
    return copy;
}

void MeshSlot::Clear() {
    _meshData = {};
    engine::Scene::Destroy(_meshObject.Get());
}

}  // namespace app
