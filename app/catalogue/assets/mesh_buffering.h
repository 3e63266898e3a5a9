// Keeps the shapes of catalogue objects, by model.
#pragma once

#include "app/catalogue/assets/asset_buffering.h"
#include "engine/graphics/mesh.h"
#include "engine/host.h"

namespace app {

class MeshSlot : public AssetSlot<engine::Mesh> {
public:
    using AssetSlot::AssetSlot;
    engine::Shared<engine::Mesh> GetMesh() { return Take(); }
};

class MeshBuffering : public Service<MeshBuffering>, public AssetBuffering<MeshSlot> {
public:
    // False when the file holds no model: servers also send error pages.
    bool AddMesh(const std::string& objectId, const engine::Bytes& objectData);
    // Null when there is none. Asking doesn't mark it as used; taking the model does.
    std::shared_ptr<MeshSlot> GetMeshObjectFromBuffer(const std::string& id) const { return FindSlot(id); }
};

}  // namespace app
