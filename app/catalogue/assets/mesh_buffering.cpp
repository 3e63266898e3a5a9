#include "app/catalogue/assets/mesh_buffering.h"

#include "app/catalogue/assets/model_reader.h"

namespace app {

engine::Shared<engine::Mesh> MeshSlot::GetMesh() {
    MarkAsUsed();
    if (!mesh) mesh = ReadModel(std::exchange(_meshData, {}));
    return mesh;
}

void MeshSlot::Clear() {
    _meshData = {};
    mesh = nullptr;
}

}  // namespace app
