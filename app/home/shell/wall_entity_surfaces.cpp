// What a wall looks like: its height, its materials and mouldings, and how renders get it.
#include "app/home/moldings/wall_moldings.h"
#include "app/home/plan/wall_measures_and_line_renderer.h"
#include "app/home/records/wall_data.h"
#include "app/home/render_nodes/render_node.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/rooms/wall_builder.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_materials.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/static_resources.h"
#include "engine/graphics/environment.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Material;
using engine::MeshRenderer;
using engine::Shared;

// --- Height ---

static const WallEntity& UsualWall() {
    return *StaticResources::Instance()->m_WallEntityPrefab->Get<WallEntity>();
}

// The mesh is followed by a new choice for the frame: a wall that has just been lowered may no
// longer reach the ceiling, and SetSectionColor then swaps the section material for plaster.
void WallEntity::Build() {
    _wallBuilder->Create3DWall();
    SetSectionColor(UsualWall().m_frameRenderer->SharedMaterial()->GetColor());
}

// Does nothing when the wall is of this type already, even if newHeight differs.
void WallEntity::RebuildWallHeight(float newHeight, WallType wallType) {
    if (WallTypeController::GetWallType(*this) == wallType) return;
    // The new height is in place before objects, cornices and mesh are made again, since none of
    // those calls is given it.
    height = newHeight;
    _wallAssets->ReBuildWallObjectsHeight();
    _wallData->height = height;
    for (const bool isFrontFace : {true, false})
        _wallMoldings->Generate({MoldingKind::CeilingCornice, isFrontFace}, false);
    Build();
}

void WallEntity::SetCeilingByHeight() {
    _locationBehaviour->SetCeilingDependingOnWallHeight();
}

void WallEntity::ChangeLineRendererColorByWallType(engine::Color newColor) {
    _wallMeasuresAndLineRenderer->ChangeLineRendererColor(newColor);
}

// --- Materials and mouldings ---

void WallEntity::LoadMaterials() {
    // On behalf of the object: what belongs to a component ends while the wall is parked for undo.
    const engine::ObjectId owner = Owner().Id();
    // Several loads may run for one face: the first to arrive makes SetMaterial replace the
    // record, and the others then find a pointer that isn't theirs and give up.
    engine::Routines::Start(_wallMaterials->SetFrontWallMaterial(), owner);
    engine::Routines::Start(_wallMaterials->SetBackWallMaterial(), owner);
    // Cut walls keep the colour of sections unless somebody wants another.
    if (_wallData->frameMaterial->ExistData()) {
        engine::Routines::Start(_wallMaterials->SetFrameWallMaterial(), owner);
    }
}

// The three setters below end here. The clone has a new address, which turns away a load that was
// started for the old record, so a late arrival can't cover a newer choice.
void WallEntity::SetMaterial(Surface surface, std::shared_ptr<MaterialData>& record,
                             const Shared<Material>& material) {
    // Copies of the wall have the same record until one of them changes.
    record = record->DeepClone();
    record->SetData(*material);
    GetRenderers()[surface]->SetMaterial(material);
    hasMaterial[surface] = true;
    _wallVisibility->FadeWhatHangsOnIt();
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

// Gives the choice that a face is still waiting for, as a copy, or null once a material has come.
std::shared_ptr<MaterialData> WallEntity::GetAwaited(bool isFrontFace) const {
    if (hasMaterial[isFrontFace ? FRONT : BACK]) return nullptr;
    return (isFrontFace ? _wallData->frontMaterial : _wallData->backMaterial)->DeepClone();
}

// With the flag cleared, GetAwaited reports this choice until it has loaded. The clone's new
// address makes loads for the previous choice drop out. LoadMaterials starts a load for the other
// side, too.
void WallEntity::Await(bool isFrontFace, const MaterialData& choice) {
    hasMaterial[isFrontFace ? FRONT : BACK] = false;
    (isFrontFace ? _wallData->frontMaterial : _wallData->backMaterial) = choice.DeepClone();
    LoadMaterials();
}

// The plan cuts through low walls, too; elsewhere people see their tops.
void WallEntity::SetSectionColor(engine::Color color) {
    if (hasMaterial[FRAME]) return;
    const auto section = UsualWall().m_frameRenderer->SharedMaterial(),
               plaster = UsualWall().m_frontRenderer->SharedMaterial();
    // Whatever isn't the prefab's plaster counts as cut before. For a low wall outside the Plan
    // film isCut is false: if it was cut, it gets plaster, and the colour is ignored. Under the
    // Plan film isCut is true, and the same wall gets the section material back.
    const bool isCut = ReachesCeiling() || engine::Environment::GetFilm() == engine::Film::Plan,
               wasCut = !(m_frameRenderer->SharedMaterial() == plaster);
    if (isCut != wasCut) m_frameRenderer->SetMaterial(isCut ? section : plaster);
    if (!isCut) return;
    const auto& material = m_frameRenderer->SharedMaterial();
    material->SetColor(color.WithAlpha(material->GetColor().a));  // it may be fading
}

void WallEntity::ReallocateMaterial() {
    // The frame isn't asked: it may rightly have no material of its own, as cut walls use that of
    // sections.
    if (!hasMaterial[FRONT] || !hasMaterial[BACK]) LoadMaterials();
}

// SetMaterial uses a Surface as index into this array, so the order here has to match FRONT, BACK
// and FRAME.
std::array<MeshRenderer*, 3> WallEntity::GetRenderers() const {
    return {m_frontRenderer.Get(), m_backRenderer.Get(), m_frameRenderer.Get()};
}

void WallEntity::GenerateMoldingsAndMaterials() {
    // True only when the front alone looks at a room, the wall's own; then the selected moldings
    // are updated and take up the floor and ceiling materials. A wall between two rooms has them
    // all generated instead.
    if (_wallFaces->SetActiveFaceByRoom()) {
        _wallMoldings->UpdateSelectedWallMoldings();
        _wallMoldings->GenerateMoldingMaterialsFromDataInActiveFace(_locationBehaviour->GetFloorMaterial(),
                                                                    _locationBehaviour->GetCeilingMaterial());
    } else {
        _wallMoldings->GenerateAllWallMoldings();
    }
    // Comes after the generation, or new moldings could show on a wall that the user has hidden.
    if (_wallVisibility->GetIsHideWall()) _wallMoldings->HideMoldings();
}

void WallEntity::UpdateWallMoldings() {
    // This is more than a question: for a wall between two rooms it also makes the back face
    // active.
    if (_wallFaces->SetActiveFaceByRoom()) {
        _wallMoldings->UpdateSelectedWallMoldings();
    } else {
        _wallMoldings->GenerateAllWallMoldings();
    }
}

// --- Render ---

static std::shared_ptr<RenderGroupNode> RenderMolding(const MoldingEntity& molding,
                                                      const std::shared_ptr<RenderMaterial>& material) {
    auto group = std::make_shared<RenderGroupNode>(molding.Owner());
    for (const auto& section : molding.GetSections()) {
        const auto& object = section.moldingObject;
        if (!object || !object->IsActive()) continue;
        auto piece = std::make_shared<RenderGroupNode>(*object);
        auto mesh = std::make_shared<RenderGeometryNode>(NameOf(molding.GetMoldingId()), *object);
        mesh->transform.ResetAll();  // the group around it has the object's
        if (material) mesh->material = material;
        piece->AddNode(std::move(mesh));
        group->AddNode(std::move(piece));
    }
    return group;
}

// Takes the faces' materials from the records, not from the renderers, so a face whose material is
// still loading is rendered with the one that was chosen.
std::shared_ptr<RenderGroupNode> WallEntity::GetRenderWallData(bool withCornices) const {
    auto group = std::make_shared<RenderGroupNode>(Owner());
    const auto addFace = [&](const engine::SceneObject& face, const std::string& id,
                             const std::shared_ptr<MaterialData>& choice) {
        if (!face.IsActive()) return;
        auto node = std::make_shared<RenderGeometryNode>(id, face);
        node->material = RenderMaterial::Of(*choice, InstalledDefaultMaterials()->wallMaterialId);
        group->AddNode(std::move(node));
    };
    addFace(*m_frontFace, Owner().name + m_frontFace->name, _wallData->frontMaterial);
    addFace(*m_backFace, Owner().name + m_backFace->name, _wallData->backMaterial);
    addFace(*m_frameFaces, "", _wallData->frameMaterial);  // without one the editor shows it as cut through
    for (const auto place : WallMoldings::ALL) {
        if (place.kind == MoldingKind::CeilingCornice && !withCornices) continue;
        if (const auto* molding = _wallMoldings->GetMolding(place))
            group->AddNode(RenderMolding(*molding, _wallMoldings->GetRenderMaterial(place)));
    }
    return group;
}

}  // namespace app
