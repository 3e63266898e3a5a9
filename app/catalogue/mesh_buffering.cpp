/*
 * Makes a model's mesh from its file at the first use, and gives each scene object made of it that
 * same mesh.
 */
#include "app/catalogue/mesh_buffering.h"

#include "app/catalogue/model_reader.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/object/scene.h"
#include "engine/physics/mesh_collider.h"

namespace app {

engine::SceneObject* MeshSlot::GetMeshObject() {
    MarkAsUsed();
    // The file's bytes are given up here, so they are read once.
    if (!mesh) mesh = ReadModel(std::exchange(_meshData, {}));
    if (!mesh) return nullptr;
    engine::SceneObject& model = engine::Scene::Create(modelId);
    model.Add<engine::MeshRenderer>(mesh);
    model.Add<engine::MeshCollider>(mesh);
    return &model;
}

void MeshSlot::Clear() {
    _meshData = {};
    mesh = nullptr;
}

}  // namespace app
