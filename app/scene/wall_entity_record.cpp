// How a wall is stored, opened and rendered, and what follows from its height.
#include <algorithm>

#include "app/core/world_manager.h"
#include "app/editing/wall_build_mode.h"
#include "app/placement/wall_measures_and_line_renderer.h"
#include "app/projects/wall_data.h"
#include "app/render/render_node.h"
#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/molding_section.h"
#include "app/rooms/wall_assets.h"
#include "app/rooms/wall_builder.h"
#include "app/rooms/wall_moldings.h"
#include "app/rooms/wall_type_controller.h"
#include "app/scene/molding_entity.h"
#include "app/scene/vertex_entity.h"
#include "app/scene/wall_entity.h"
#include "app/scene/wall_object_3d_entity.h"
#include "app/view/wall_materials.h"
#include "app/view/wall_transparency_controller.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Material;
using engine::MeshRenderer;
using engine::Ref;
using engine::Shared;
using engine::Vector3;

// Room for the colliders of one look: what the wall touches beyond this number is not seen.
static constexpr size_t MOST_COLLISIONS = 20;

// --- Record ---

std::shared_ptr<WallData> WallEntity::CollectData(bool regenerate) {
    auto data = WallData::Make();
    // The new record shares the three material records with the old one. That works because
    // SetMaterial replaces a record by a clone before it writes to it.
    data->frontMaterial = _wallData->frontMaterial;
    data->backMaterial = _wallData->backMaterial;
    data->frameMaterial = _wallData->frameMaterial;
    data->isHideWall = GetIsHideWall();
    data->wallType = WallTypeController::GetWallType(*this);
    if (_wallMoldings) data->_moldingEntityData = _wallMoldings->GetEntityData();
    // Objects are left out on regenerate, which also leaves their saved marks untouched.
    if (!regenerate) SetWallObjectsData(*data);
    return data;
}

static void SaveVertices(const WallEntity& wall, WallData& data) {
    const auto record = [](const Ref<VertexEntity>& vertex) {
        return std::static_pointer_cast<VertData>(vertex->GetData(true));
    };
    // Both corners must exist here, so a wall that is still being drawn can't be stored.
    data.SaveVerticesData(record(wall.m_startVertex), record(wall.m_endVertex));
}

std::shared_ptr<Data> WallEntity::GetData(bool regenerate) {
    // The wall takes the new record as its own. Whoever kept the pointer from an earlier call
    // holds an older state.
    _wallData = CollectData(regenerate);
    SaveVertices(*this, *_wallData);
    return _wallData;
}

std::shared_ptr<WallData> WallEntity::GetDataButNowChangeDataInWall(bool regenerate) {
    SaveVertices(*this, *_wallData);
    auto data = CollectData(regenerate);
    // Without the clone, the copy and this wall could end up changing one moulding record
    // together. Materials need none here, since SetMaterial clones them when they change.
    if (data->_moldingEntityData) data->_moldingEntityData = data->_moldingEntityData->DeepClone();
    return data;
}

// Carries over only the id and the place on the wall. What else a kind of record needs is added by
// the caller.
template <class Record>
static std::shared_ptr<Record> StoredOnWall(const wallDataObject& own) {
    auto record = Data::New<Record>();
    record->objectId = own.objectId;
    record->position = own.position;
    record->rotation = own.rotation;
    return record;
}

void WallEntity::SetWallObjectsData(WallData& data) {
    for (const auto& object : _wallAssets->m_InWallObjectsAttached) {
        // The mark lets an object be stored once, even if it is met again in another list. Nothing
        // here clears it, so it has to be cleared before the next collection, or the object is
        // passed over.
        if (!object || object->GetSavedStatus()) continue;
        const auto own = std::dynamic_pointer_cast<wallDataObject>(object->GetData(false));
        if (!own) continue;
        auto record = StoredOnWall<wallDataObject>(*own);
        record->newDimensions = own->newDimensions;
        object->SetSavedStatus(true);
        data.inWallObjects.push_back(std::move(record));
    }
    for (const auto& object : _wallAssets->m_WallObjectsAttached) {
        if (!object) continue;
        const auto own = object->GetData(true);
        // Asked before the general kind: a box whose record also passes as a wallDataObject would
        // otherwise be rebuilt below and lose its own fields.
        if (const auto box = std::dynamic_pointer_cast<VexaWallDataObject>(own)) {
            data.inWallObjects.push_back(box);
        } else if (const auto hung = std::dynamic_pointer_cast<wallDataObject>(own)) {
            auto record = StoredOnWall<LightWallObject3dData>(*hung);
            // A lamp whose model is still on its way has none yet.
            if (auto* lamp = dynamic_cast<const LightWallObject3dData*>(hung.get()))
                record->lightData = lamp->lightData;
            data.inWallLightObjects.push_back(std::move(record));
        }
    }
}

void WallEntity::SetData(const std::shared_ptr<Data>& data) {
    // Has to exist before the wall type is set and a height can change, because RebuildWallHeight
    // uses the mouldings without a test.
    _wallMoldings = std::make_unique<WallMoldings>(*this);
    _wallMoldings->SetDefaultMoldingData();
    _wallData = std::dynamic_pointer_cast<WallData>(data);
    // No data, or data of another kind, gives a fresh record instead of a failure.
    if (!_wallData) _wallData = WallData::Make();
    for (auto* material : {&_wallData->frontMaterial, &_wallData->backMaterial, &_wallData->frameMaterial}) {
        // LoadMaterials dereferences all three records, so none may stay null.
        if (!*material) *material = MaterialData::Make("");
    }
    LoadMaterials();
    // A stored height of zero or less counts as not set, and the current build height takes its
    // place.
    height = _wallData->height > 0 ? _wallData->height : WallBuildMode::buildHeight;
    WallTypeController::SetWallType(_wallData->wallType, *this);
    _wallMoldings->GenerateAllWallMoldingsData(_wallData->moldingEntityData());
    // Comes last, so that the mouldings generated just above are hidden along with the wall.
    if (_wallData->isHideWall) SetHideWall();
}

// --- Height ---

void WallEntity::Build() {
    _wallBuilder->Create3DWall();
}

void WallEntity::RebuildWallHeight(float newHeight, WallType wallType) {
    // The type decides, not the height: with an unchanged type a new height is ignored. The caller
    // therefore has to call this before the wall gets its new type.
    if (WallTypeController::GetWallType(*this) == wallType) return;
    height = newHeight;
    _wallAssets->ReBuildWallObjectsHeight();
    // Kept in step with the field, as SetData takes the height from the record.
    _wallData->height = height;
    _wallMoldings->GenerateFrontFaceCeilingCornice(false);
    _wallMoldings->GenerateBackFaceCeilingCornice(false);
    // Built last, when the height, the objects and the cornices have all been brought up to date.
    Build();
}

void WallEntity::SetCeilingByHeight() {
    _locationBehaviour->SetCeilingDependingOnWallHeight();
}

void WallEntity::ChangeLineRendererColorByWallType(engine::Color newColor) {
    _wallMeasuresAndLineRenderer->ChangeLineRendererColor(newColor);
}

void WallEntity::SetLocationCollisions(std::vector<Ref<Location>>& locationCollisions) {
    const Vector3 start = m_startVertex->GetPosition(), way = m_endVertex->GetPosition() - start;
    const engine::OrientedBox box{{start.x + way.x / 2, height / 2, start.z + way.z / 2},
                                  {way.Length() / 2, height / 2, halfWidth},
                                  engine::Quaternion::LookRotation(GetWallNormal())};
    std::array<engine::Collider*, MOST_COLLISIONS> buffer;
    const auto& atStart = m_startVertex->GetAttachedWalls();
    const auto& atEnd = m_endVertex->GetAttachedWalls();
    std::vector<const Location*> found;
    for (engine::Collider* collider :
         engine::Physics::OverlapBox(box, buffer, engine::Layers::Mask({"WallFace"}))) {
        // The collider belongs to a face, and the wall is looked for above it in the hierarchy.
        const auto* wall = collider->Owner().GetAbove<WallEntity>();
        const auto isWall = [wall](const Ref<WallEntity>& one) { return one == wall; };
        // Walls that share a corner with this one touch it anyway, and the wall itself is in both
        // lists too. Without this test its own room would turn up each time.
        if (!wall || std::any_of(atStart.begin(), atStart.end(), isWall) ||
            std::any_of(atEnd.begin(), atEnd.end(), isWall)) {
            continue;
        }
        Location& room = wall->GetLocationBehaviour()->GetLocation();
        if (std::find(found.begin(), found.end(), &room) != found.end()) continue;
        found.push_back(&room);
        locationCollisions.push_back(room);
    }
}

// --- Materials and mouldings ---

void WallEntity::LoadMaterials() {
    // On behalf of the object: what belongs to a component ends while the wall is parked for undo.
    const engine::ObjectId owner = Owner().Id();
    engine::Routines::Start(_wallMaterials->SetFrontWallMaterial(*_wallData->frontMaterial), owner);
    engine::Routines::Start(_wallMaterials->SetBackWallMaterial(*_wallData->backMaterial), owner);
    // Cut walls keep the colour of sections unless somebody wants another.
    if (_wallData->frameMaterial->ExistData()) {
        engine::Routines::Start(_wallMaterials->SetFrameWallMaterial(*_wallData->frameMaterial), owner);
    }
}

void WallEntity::SetMaterial(Surface surface, std::shared_ptr<MaterialData>& record,
                             const Shared<Material>& material) {
    // Copies of the wall have the same record until one of them changes.
    record = record->DeepClone();
    // The record changes before the face does, so the wall is stored with the new material even if
    // the transparency controller handles the display.
    record->SetData(*material);
    // Surface doubles as an index: FRONT is 0, BACK is 1 and FRAME is 2, in the order of
    // GetRenderers. Change one and the other has to follow, and hasMaterial with them.
    engine::MeshRenderer& face = *GetRenderers()[surface];
    if (const auto& transparency = WorldManager::Instance()->m_wallTransparencyController) {
        transparency->SetMaterial(*this, face, material);
    } else {
        face.SetMaterial(material);
    }
    // Tells ReallocateMaterial that this surface needs no further request.
    hasMaterial[surface] = true;
}

void WallEntity::SetNewFrontMaterial(const Shared<Material>& material) {
    SetMaterial(FRONT, _wallData->frontMaterial, material);
}

void WallEntity::SetNewBackMaterial(const Shared<Material>& material) {
    SetMaterial(BACK, _wallData->backMaterial, material);
}

void WallEntity::SetNewFrameMaterial(const Shared<Material>& material) {
    SetMaterial(FRAME, _wallData->frameMaterial, material);
}

void WallEntity::ReallocateMaterial() {
    // The frame doesn't count, because LoadMaterials may rightly never ask for its material. If
    // only one face lacks its own, both are asked for again.
    if (!hasMaterial[FRONT] || !hasMaterial[BACK]) LoadMaterials();
}

Shared<Material> WallEntity::GetCeilingMaterial() const {
    return _locationBehaviour->GetCeilingMaterial();
}

MeshRenderer* WallEntity::GetRenderer() const {
    // Picks by activeFace, so after a pick that hit neither face the caller gets null and must
    // expect it.
    return activeFace == 0 ? m_frontRenderer.Get() : activeFace == 1 ? m_backRenderer.Get() : nullptr;
}

std::array<MeshRenderer*, 3> WallEntity::GetRenderers() const {
    return {m_frontRenderer.Get(), m_backRenderer.Get(), m_frameRenderer.Get()};
}

void WallEntity::GenerateMoldingsAndMaterials() {
    // Also moves activeFace. With the wall's own room in front and none behind, the front alone is
    // worked on; with rooms on both sides the back becomes active and all mouldings are generated.
    if (SetActiveFaceByRoom(true)) {
        _wallMoldings->UpdateSelectedWallMoldings();
        _wallMoldings->GenerateMoldingMaterialsFromDataInActiveFace(_locationBehaviour->GetFloorMaterial(),
                                                                    _locationBehaviour->GetCeilingMaterial());
    } else {
        _wallMoldings->GenerateAllWallMoldings();
    }
    // Generating may leave new pieces visible, so a wall that the user has hidden hides them
    // again.
    if (isHide) _wallMoldings->HideMoldings();
}

void WallEntity::UpdateWallMoldings() {
    // The same choice as in GenerateMoldingsAndMaterials, activeFace included, but materials and
    // hiding are left to the caller.
    if (SetActiveFaceByRoom(true)) {
        _wallMoldings->UpdateSelectedWallMoldings();
    } else {
        _wallMoldings->GenerateAllWallMoldings();
    }
}

// --- Render ---

static std::shared_ptr<RenderGroupNode> RenderMolding(const MoldingEntity& molding) {
    auto group = std::make_shared<RenderGroupNode>(molding.Owner());
    for (const auto& section : molding.GetSections()) {
        const auto& object = section.moldingObject;
        // Sections without a piece, or with one switched off, don't reach the render.
        if (!object || !object->IsActive()) continue;
        auto piece = std::make_shared<RenderGroupNode>(*object);
        // Each active piece needs a mesh renderer at or below it, since the result is used without
        // a test.
        piece->AddNode(std::make_shared<RenderGeometryNode>(NameOf(molding.GetMoldingId()),
                                                            object->GetBelow<MeshRenderer>()->Owner()));
        group->AddNode(std::move(piece));
    }
    return group;
}

std::shared_ptr<RenderGroupNode> WallEntity::GetRenderWallData() {
    auto group = std::make_shared<RenderGroupNode>(Owner());
    const auto addFace = [&](const engine::SceneObject& face, const std::string& id) {
        // A face that is switched off is left out of the render, just as in the scene.
        if (face.IsActive()) group->AddNode(std::make_shared<RenderGeometryNode>(id, face));
    };
    // The wall's name comes first, because the name of the face alone would be the same for walls
    // copied from one template.
    addFace(*m_frontFace, Owner().name + m_frontFace->name);
    addFace(*m_backFace, Owner().name + m_backFace->name);
    addFace(*m_frameFaces, "");
    // Relies on SetData having made the mouldings. A single moulding may be missing, and is
    // skipped.
    for (const MoldingEntity* molding :
         {_wallMoldings->GetBaseboard(true), _wallMoldings->GetBaseboard(false),
          _wallMoldings->GetCeilingCornice(true), _wallMoldings->GetCeilingCornice(false)}) {
        if (molding) group->AddNode(RenderMolding(*molding));
    }
    return group;
}

}  // namespace app
