/*
 * Keeps three surfaces of a ceiling (interior, exterior and frame) that wear the same material,
 * with a record of that material for saving and rendering. The builder makes the surfaces with
 * empty meshes, and the room's behaviour fills them in CreateMesh. A material is asked for by its
 * record, and when it arrives it goes to the record, the surfaces and the room's cornices in one
 * step. Both the shapes and the arrival of a material use _locationBehaviour, so the ceiling must
 * belong to a room by then. Render nodes take their material from the record, not from the
 * surfaces.
 */
#include "app/home/shell/ceiling_entity.h"

#include "app/core/utils.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/records/location_data.h"
#include "app/home/render_nodes/render_node.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/surface_material.h"
#include "app/home/world_manager.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/mesh_collider.h"

namespace app {

using engine::Material;
using engine::Mesh;
using engine::MeshRenderer;
using engine::ShadowCasting;
using engine::Shared;

static constexpr float EMITTER_DEPTH = 0.001f;  // below the ceiling, in metres
static constexpr float EMITTER_LUMINANCE = 4500;

CeilingEntity::CeilingEntity() : _ceilingData(CeilingData::Make()) {}

CeilingEntity& CeilingEntityBuilder::InstantiateFloorEntity() {
    auto& ceiling = engine::Scene::Make<CeilingEntity>("Ceiling Group");
    // All three surfaces start with this one material, which carries just the default's id as its
    // name until a loaded one replaces it.
    auto material = Shared<Material>::Make();
    material->name = InstalledDefaultMaterials()->ceilingMaterialId;
    const auto makeSurface = [&](const char* name, ShadowCasting shadows,
                                 bool receivesShadows) -> MeshRenderer& {
        auto& object = engine::Scene::Create(name, &ceiling.Owner());
        object.SetLayer(engine::Layers::Index("Ceiling"));
        auto& surface = object.Add<MeshRenderer>(Shared<Mesh>::Make(), material);
        surface.SetCastsShadows(shadows);
        surface.SetReceivesShadows(receivesShadows);
        return surface;
    };
    ceiling.CeilingMeshRenderer = makeSurface("Ceiling Interior", ShadowCasting::On, false);
    ceiling.CeilingFrameMeshRenderer = makeSurface("Ceiling Frame", ShadowCasting::Off, true);
    ceiling.CeilingExteriorMeshRenderer = makeSurface("Ceiling Exterior", ShadowCasting::Off, true);
    return ceiling;
}

void CeilingEntity::SetupEntity() {
    Owner().name = "Ceiling_" +
                   std::to_string(WorldManager::Instance()->hierarchyIterator->GetLocationCount()) + "_" +
                   Utils::RandomString(3);
    // Kept as a copy, so it is empty until setup has run and doesn't follow a later change of the
    // object's name. With 4 rooms and the random letters "abc" it is "Ceiling_4_abc_Ceiling
    // Interior".
    _ceilingObjectId = Owner().name + "_" + CeilingMeshRenderer->Owner().name;
}

// --- Shape ---

void CeilingEntity::CreateMesh() {
    // The exterior collider has a mesh of its own, apart from the one drawn. It is made once and
    // refilled afterwards, since the collider is given this very object.
    if (!ExteriorCeilingColliderMesh) ExteriorCeilingColliderMesh = Shared<Mesh>::Make();
    _locationBehaviour->BuildCeilingMeshWithHoles(
        *CeilingMeshRenderer->GetMesh(), *CeilingExteriorMeshRenderer->GetMesh(),
        *ExteriorCeilingColliderMesh, *CeilingFrameMeshRenderer->GetMesh());
    // Colliders are added after the first build, when there is a shape for them to take. Later
    // calls end here, having refilled the same meshes.
    if (_ceilingCollider) return;
    _ceilingCollider = CeilingMeshRenderer->Owner().Add<engine::MeshCollider>();
    _ceilingExteriorCollider =
        CeilingExteriorMeshRenderer->Owner().Add<engine::MeshCollider>(ExteriorCeilingColliderMesh);
}

void CeilingEntity::CleanMeshes() {
    // The meshes are emptied but not released, so renderers and colliders keep theirs and
    // CreateMesh can fill them again. The collider's mesh is tested because it doesn't exist
    // before the first CreateMesh.
    for (const auto& surface : Surfaces()) surface->GetMesh()->Clear();
    if (ExteriorCeilingColliderMesh) ExteriorCeilingColliderMesh->Clear();
}

// --- Visibility ---

bool CeilingEntity::GetVisibilityStatus() const {
    // The interior answers for the whole ceiling: the frame can be switched by itself and would
    // give a different answer.
    return CeilingMeshRenderer->IsEnabled();
}

void CeilingEntity::HideMe() {
    for (const auto& surface : Surfaces()) surface->SetEnabled(false);
}

void CeilingEntity::ShowMe() {
    for (const auto& surface : Surfaces()) surface->SetEnabled(true);
}

void CeilingEntity::ShowCeilingFrame() {
    CeilingFrameMeshRenderer->SetEnabled(true);
}

void CeilingEntity::HideCeilingFrame() {
    CeilingFrameMeshRenderer->SetEnabled(false);
}

void CeilingEntity::SwitchCeilingShadows(bool shadowsEnabled) {
    // Two-sided, so that the surfaces block light whichever way their faces point.
    const ShadowCasting shadows = shadowsEnabled ? ShadowCasting::TwoSided : ShadowCasting::Off;
    CeilingMeshRenderer->SetCastsShadows(shadows);
    CeilingExteriorMeshRenderer->SetCastsShadows(shadows);
    // The frame is built without shadows, and switching shadows on leaves it that way; only
    // switching off touches it.
    if (!shadowsEnabled) CeilingFrameMeshRenderer->SetCastsShadows(ShadowCasting::Off);
}

// --- Material ---

void CeilingEntity::RequestMaterial() {
    LoadSurfaceMaterial(_ceilingData->_ceilingMaterialData,
                        _ceilingData->_defaultMaterials->ceilingMaterialId,
                        [self = engine::Ref<CeilingEntity>(*this)](const Shared<Material>& material) {
                            // The material may arrive after the ceiling has been destroyed, so the
                            // callback holds a reference it can test instead of a bare this.
                            if (self) self->SetNewCeilingMaterial(material);
                        });
}

void CeilingEntity::SetNewCeilingMaterial(const Shared<Material>& ceilingMaterial) {
    _currentCeilingMaterial = ceilingMaterial;
    // The record changes together with the surfaces; otherwise saved homes and renders, which read
    // the record, would differ from what is on screen.
    _ceilingData->_ceilingMaterialData->SetData(*ceilingMaterial);
    for (const auto& surface : Surfaces()) surface->SetMaterial(ceilingMaterial);
    // Comes last, so that the cornices are updated once the record and the surfaces already have
    // the new material.
    WallMoldings::UpdateIn(_locationBehaviour->GetLocation(), &WallMoldings::UpdateCorniceMaterials);
}

void CeilingEntity::SetDefaultMaterial() {
    // A new record replaces the old one, so nothing set for the former material is carried over to
    // the default.
    _ceilingData->_ceilingMaterialData =
        MaterialData::Make(_ceilingData->_defaultMaterials->ceilingMaterialId);
    RequestMaterial();
}

void CeilingEntity::ReallocateMaterial() {
    // A material that has already arrived is put on again without loading. Without one, the record
    // is all there is, and it is asked for once more.
    if (_currentCeilingMaterial) {
        SetNewCeilingMaterial(_currentCeilingMaterial);
    } else {
        RequestMaterial();
    }
}

Shared<Material> CeilingEntity::GetMaterial() const {
    return CeilingMeshRenderer->SharedMaterial();
}

Shared<Material> CeilingEntity::GetFrameMaterial() const {
    return CeilingFrameMeshRenderer->SharedMaterial();
}

// --- For renders ---

std::shared_ptr<RenderGeometryNode> CeilingEntity::RenderSurface(const std::string& id,
                                                                 const engine::SceneObject& surface) const {
    auto node = std::make_shared<RenderGeometryNode>(id, surface);
    node->material = GetRenderMaterial();
    return node;
}

std::shared_ptr<RenderMaterial> CeilingEntity::GetRenderMaterial() const {
    return RenderMaterial::Of(*_ceilingData->_ceilingMaterialData,
                              _ceilingData->_defaultMaterials->ceilingMaterialId);
}

void CeilingEntity::CreateInteriorCeilingRenderNode(RenderGroupNode& room) const {
    const engine::SceneObject& surface = CeilingMeshRenderer->Owner();
    const auto interior = RenderSurface(_ceilingObjectId, surface);
    // Only the visible surface depends on this test. The emitter below is added in either case, so
    // a room whose ceiling object is inactive is still lit.
    if (surface.IsActive()) room.AddNode(interior);

    auto light = std::make_shared<RenderMaterialLuminanceSettings>();
    light->color = "rgb";
    light->colorRGB = {1, 1, 1};
    light->emitterValues = {"luminance", EMITTER_LUMINANCE};
    // The emitter is a clone because its name, normals, position and material all change below,
    // while the interior's node has to stay as it is.
    const auto emitter = interior->CloneGeometryNode();
    emitter->name = "EmitterCeilingPLane";
    emitter->InvertGeometryNormals(-1);
    // The small drop keeps the two planes from coinciding: with the interior at y = 2.5 the
    // emitter is at y = 2.499.
    emitter->SetPosition(interior->transform.position + engine::Vector3::Down() * EMITTER_DEPTH);
    emitter->SetMaterialData(std::move(light));
    emitter->SetEmitterNodeVisibility();
    room.AddNode(emitter);
}

void CeilingEntity::CreateExteriorCeilingRenderNode(RenderGroupNode& room, const RenderGeometryNode& floor,
                                                    float thicknessHalf) const {
    const engine::SceneObject& surface = CeilingExteriorMeshRenderer->Owner();
    if (!surface.IsActive()) return;
    const auto exterior = RenderSurface(_ceilingObjectId, surface);
    // The height is taken from the floor's node: with the floor at y = 0 and a half thickness of
    // 0.05, the node is placed at y = 0.05.
    exterior->SetPosition(floor.transform.position + engine::Vector3::Up() * thicknessHalf);
    room.AddNode(exterior);
}

void CeilingEntity::CreateFrameCeilingRenderNode(RenderGroupNode& room) const {
    const engine::SceneObject& surface = CeilingFrameMeshRenderer->Owner();
    // The renderer is asked as well as the object, because HideCeilingFrame switches off the
    // renderer alone.
    if (!CeilingFrameMeshRenderer->IsEnabled() || !surface.IsActive()) return;
    const auto frame = RenderSurface("", surface);
    frame->name = "";
    room.AddNode(frame);
}

// --- Record and life ---

std::shared_ptr<Data> CeilingEntity::GetData(bool) {
    // This is the live record, not a copy: whoever holds it sees later changes of material. The
    // flag makes no difference here.
    return _ceilingData;
}

void CeilingEntity::SetData(const std::shared_ptr<Data>& data) {
    // Taken over at once: the home may be saved before the material has arrived.
    if (const auto stored = std::dynamic_pointer_cast<CeilingData>(data)) {
        // The contents are copied, so the ceiling keeps its own record and doesn't share the one
        // passed in. Null or data of another kind skips this, and the present record's material is
        // requested again.
        _ceilingData->_ceilingMaterialData->CopyMaterialData(stored->_ceilingMaterialData.get());
    }
    RequestMaterial();
}

void CeilingEntity::OnDestroyNodeEntity() {
    engine::Scene::DestroyNow(&Owner());
}

}  // namespace app
