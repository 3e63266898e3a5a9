/*
 * Reads a model into the pool once per id; a known id keeps its mesh and the new bytes stay
 * unread.
 */
#include "app/catalogue/assets/mesh_buffering.h"

#include "app/catalogue/assets/model_reader.h"

namespace app {

bool MeshBuffering::AddMesh(const std::string& objectId, const engine::Bytes& objectData) {
    if (GetMeshObjectFromBuffer(objectId)) return true;
    auto mesh = ReadModel(objectData);
    if (!mesh) return false;
    Add(objectId, MeshSlot(std::move(mesh)));
    return true;
}

}  // namespace app
