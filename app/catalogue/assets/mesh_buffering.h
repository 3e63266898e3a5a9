// Keeps the models of catalogue objects: their files until they are first used, then their shapes.
#pragma once

#include "app/catalogue/assets/asset_buffering.h"
#include "engine/graphics/mesh.h"
#include "engine/host.h"

namespace app {

class MeshSlot {
public:
    explicit MeshSlot(engine::Bytes file) : _meshData(std::move(file)) {}

    engine::Shared<engine::Mesh> GetMesh();  // null when the file holds no model

    void MarkAsUsed() { _isUsed = true; }
    void MarkAsUnused() { _isUsed = false; }
    bool IsUsed() const { return _isUsed; }
    bool IsGone() const { return false; }
    void Clear();  // whoever shows it keeps its shape alive

private:
    engine::Bytes _meshData;
    engine::Shared<engine::Mesh> mesh;
    bool _isUsed = true;
};

class MeshBuffering : public Service<MeshBuffering>, public AssetBuffering<MeshSlot> {
public:
    void AddMesh(const std::string& objectId, engine::Bytes objectData) {
        Add(objectId, MeshSlot(std::move(objectData)));
    }
    // Null when there is none. Asking doesn't mark it as used; taking the model does.
    std::shared_ptr<MeshSlot> GetMeshObjectFromBuffer(const std::string& id) const { return FindSlot(id); }
};

}  // namespace app
