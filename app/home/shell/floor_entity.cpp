/*
 * Keeps a floor's mesh, collider and material, and finds the floor below a point by casting a ray
 * at the colliders. The room's behaviour builds the shape, and the collider follows with the first
 * mesh. The record holds the chosen material from the moment of choice, while currentFloorMaterial
 * holds it only once it has arrived; the gap between the two is what GetAwaited reports. When a
 * material arrives, the record, the renderer and the room's mouldings are updated together, so the
 * floor must belong to a room by then.
 */
#include "app/home/shell/floor_entity.h"

#include "app/core/utils.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/records/location_data.h"
#include "app/home/render_nodes/render_node.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/surface_material.h"
#include "app/home/world_manager.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/mesh_collider.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Material;
using engine::Mesh;
using engine::Shared;
using engine::Vector3;

FloorEntity::FloorEntity() : _floorData(FloorData::Make()) {}

FloorEntity* FloorEntity::Below(Vector3 point, float reach) {
    static const engine::LayerMask FLOORS = engine::Layers::Mask({"Floor"});
    // The mask lets the ray pass through everything that isn't on the floor layer, such as
    // furniture in between. A floor whose collider is switched off, or not yet made, isn't found.
    const auto hit = engine::Physics::Raycast({point, Vector3::Down()}, reach, FLOORS);
    return hit ? hit->object->Get<FloorEntity>() : nullptr;
}

FloorEntity& FloorEntityBuilder::InstantiateFloorEntity() {
    auto& object = engine::Scene::Create("Floor");
    object.SetLayer(engine::Layers::Index("Floor"));
    auto material = Shared<Material>::Make();
    material->name = InstalledDefaultMaterials()->floorMaterialId;
    // The renderer has to be on the object before the entity is added, since OnCreated looks it up
    // there.
    object.Add<engine::MeshRenderer>(Shared<Mesh>::Make(), std::move(material));
    return object.Add<FloorEntity>();
}

void FloorEntity::OnCreated() {
    FloorMeshRenderer = Get<engine::MeshRenderer>();
}

void FloorEntity::SetupEntity() {
    Owner().name = "Floor_" +
                   std::to_string(WorldManager::Instance()->hierarchyIterator->GetLocationCount()) + "_" +
                   Utils::RandomString(3);
}

// --- Shape ---

void FloorEntity::CreateMesh() {
    _locationBehaviour->BuildFloorMeshWithHoles(*FloorMeshRenderer->GetMesh());
    // Added once, after the mesh has its shape; later calls only rebuild the mesh.
    if (!floorCollider) floorCollider = Owner().Add<engine::MeshCollider>();
}

void FloorEntity::CleanMeshes() {
    FloorMeshRenderer->GetMesh()->Clear();
}

void FloorEntity::HideFloorCollider(bool status) {
    // CreateMesh must have run before this, as it makes the collider.
    floorCollider->SetEnabled(status);
}

engine::Bounds FloorEntity::GetBounds() {
    return floorCollider ? floorCollider->WorldBounds() : engine::Bounds{};
}

// --- Material ---

void FloorEntity::RequestMaterial() {
    LoadSurfaceMaterial(
        _floorData->_floorMaterial, _floorData->_defaultMaterials->floorMaterialId,
        materialRequest.Ask(*this, [this](const auto& arrived) { SetNewFloorMaterial(arrived); }));
}

void FloorEntity::SetNewFloorMaterial(const Shared<Material>& floorMaterial) {
    // A material set directly ends the wait for an earlier one, which would otherwise replace it
    // on arrival.
    materialRequest.Forget();
    currentFloorMaterial = floorMaterial;
    _floorData->_floorMaterial->SetData(*floorMaterial);
    FloorMeshRenderer->SetMaterial(floorMaterial);

    WallMoldings::UpdateIn(_locationBehaviour->GetLocation(), &WallMoldings::UpdateMoldingMaterials);
}

std::shared_ptr<MaterialData> FloorEntity::GetAwaited() const {
    // No current material means that the record is still only a wish. The caller gets a clone,
    // which later changes to the floor's record don't touch.
    return currentFloorMaterial ? nullptr : _floorData->_floorMaterial->DeepClone();
}

void FloorEntity::Await(const MaterialData& choice) {
    // Clearing this marks the choice as awaited: GetAwaited then reports it, and
    // ReallocateMaterial asks for it again instead of putting the old material back. The renderer
    // goes on showing the old one until the new one arrives.
    currentFloorMaterial = nullptr;
    _floorData->_floorMaterial->CopyMaterialData(&choice);
    RequestMaterial();
}

void FloorEntity::SetDefaultMaterial() {
    // Starts a new record, so that no setting of the former material stays with the default.
    _floorData->_floorMaterial = MaterialData::Make(_floorData->_defaultMaterials->floorMaterialId);
    RequestMaterial();
}

void FloorEntity::ReallocateMaterial() {
    if (currentFloorMaterial) {
        SetNewFloorMaterial(currentFloorMaterial);
    } else {
        RequestMaterial();
    }
}

Shared<Material> FloorEntity::GetMaterial() const {
    return FloorMeshRenderer->SharedMaterial();
}

// --- Record, visibility and life ---

std::shared_ptr<Data> FloorEntity::GetData(bool) {
    return _floorData;
}

void FloorEntity::SetData(const std::shared_ptr<Data>& data) {
    // Taken over at once: the home may be saved before the material has arrived.
    if (const auto stored = std::dynamic_pointer_cast<FloorData>(data)) {
        // Copied into the floor's own record, which stays separate from the one passed in. With
        // null or another kind of data the present choice is simply requested again.
        _floorData->_floorMaterial->CopyMaterialData(stored->_floorMaterial.get());
    }
    RequestMaterial();
}

void FloorEntity::HideMe() {
    FloorMeshRenderer->SetEnabled(false);
}

void FloorEntity::ShowMe() {
    FloorMeshRenderer->SetEnabled(true);
}

void FloorEntity::OnDestroyNodeEntity() {
    engine::Scene::DestroyNow(&Owner());
}

void FloorEntity::AddObject3dNode(const std::shared_ptr<SceneNode>& object) {
    _locationBehaviour->AddObject3dNode(object);
}

std::shared_ptr<RenderGeometryNode> FloorEntity::GetRenderData() const {
    auto floor = std::make_shared<RenderGeometryNode>(Owner().name, Owner());
    floor->material = GetRenderMaterial();
    return floor;
}

std::shared_ptr<RenderMaterial> FloorEntity::GetRenderMaterial() const {
    // Read from the record, so a render can already use a choice whose material hasn't reached the
    // renderer.
    return RenderMaterial::Of(*_floorData->_floorMaterial, _floorData->_defaultMaterials->floorMaterialId);
}

}  // namespace app
