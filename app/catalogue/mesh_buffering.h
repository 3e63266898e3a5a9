// Keeps the models of catalogue objects: their files, and what was read from them.
#pragma once

#include "app/catalogue/asset_buffering.h"
#include "engine/host.h"
#include "engine/object/scene_object.h"

namespace app {

class MeshSlot {
public:
    MeshSlot(std::string modelId, engine::Bytes file)
        : modelId(std::move(modelId)), _meshData(std::move(file)) {}

    // Reads the model at first and hands out that very object; later users get a copy of it, as it is then,
    // at the world's origin. Null when the file holds no model.
    engine::Ref<engine::SceneObject> GetMeshObject();

    void MarkAsUsed() { _isUsed = true; }
    void MarkAsUnused() { _isUsed = false; }
    bool IsUsed() const { return _isUsed; }
    bool IsGone() const { return false; }
    void Clear();

private:
    std::string modelId;
    engine::Bytes _meshData;
    engine::Ref<engine::SceneObject> _meshObject;
    bool _isUsed = true;
};

class MeshBuffering : public Service<MeshBuffering>, public AssetBuffering<MeshSlot> {
public:
    void AddMesh(const std::string& objectId, engine::Bytes objectData) {
        Add(objectId, MeshSlot(objectId, std::move(objectData)));
    }
    // Null when there is none. Asking doesn't mark it as used; taking the model does.
    std::shared_ptr<MeshSlot> GetMeshObjectFromBuffer(const std::string& id) const { return FindSlot(id); }
};

}  // namespace app
