// Keeps the models of catalogue objects: their files until they are first used, then their shapes.
#pragma once

#include "app/catalogue/asset_buffering.h"
#include "engine/graphics/mesh.h"
#include "engine/host.h"
#include "engine/object/scene_object.h"

namespace app {

class MeshSlot {
public:
    MeshSlot(std::string modelId, engine::Bytes file)
        : modelId(std::move(modelId)), _meshData(std::move(file)) {}

    // Makes an object that shows the model and collides with it, at the world's origin. Null when the file
    // holds no model.
    engine::SceneObject* GetMeshObject();

    void MarkAsUsed() { _isUsed = true; }
    void MarkAsUnused() { _isUsed = false; }
    bool IsUsed() const { return _isUsed; }
    bool IsGone() const { return false; }
    void Clear();  // whoever shows it keeps its shape alive

private:
    std::string modelId;
    engine::Bytes _meshData;
    engine::Shared<engine::Mesh> mesh;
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
