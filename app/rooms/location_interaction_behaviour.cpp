/*
 * Answers questions about a room and carries out what concerns its walls, floor and ceiling
 * together, with the help of its graph of walls, the room itself and the mesh builder. Where order
 * doesn't matter the methods walk through WallList, otherwise along the outline. Some calls on a
 * wall act on its active face, so that face is chosen just before them. Both ways back to an
 * earlier state end in RebuildAfterStateChange, which brings what is shown in line with the graph.
 */
#include "app/rooms/location_interaction_behaviour.h"

#include <algorithm>

#include "app/core/extensions.h"
#include "app/core/utils.h"
#include "app/editing/wall_build_mode.h"
#include "app/placement/wall_measures_and_line_renderer.h"
#include "app/projects/wall_data.h"
#include "app/rooms/joining/wall_merged_entity_component.h"
#include "app/rooms/location_state.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/rooms/room_holes_builder.h"
#include "app/scene/reference_list.h"
#include "app/scene/shell/ceiling_entity.h"
#include "app/scene/shell/floor_entity.h"
#include "app/scene/tree/scene_picks.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/reflection_probe.h"
#include "engine/graphics/scene_label.h"

namespace app {

using engine::Material;
using engine::Mesh;
using engine::Ref;
using engine::Shared;
using engine::Vector3;

static constexpr float PROBE_HEIGHT = 1.25f;  // above the floor, in metres

// --- The outline ---

Vector3 LocationInteractionBehaviour::GetLocationCenter() const {
    return Extensions::Centroid(Graph().GetVerticesPositionInSequence());
}

WallEntity* LocationInteractionBehaviour::GetFollowingWall(const VertexEntity& joinVertex,
                                                           const WallEntity& currentWall) const {
    // Walls are told apart by address. Of the two that meet in a corner, leaving out the current
    // one leaves its neighbour; at a vertex that no other wall shares the answer is null.
    for (const auto& wall : Graph().WallList) {
        if (wall != &currentWall && wall->IsVertexBelongToWall(joinVertex)) return wall.Get();
    }
    return nullptr;
}

bool LocationInteractionBehaviour::CheckPositionInOutsideRoomBounds(Vector3 px) const {
    std::vector<Vector3> outline;
    for (const auto& vertex : Graph().GetVertexInSequence()) {
        // The outer corners are used, so a point within the thickness of a wall still lies inside
        // the polygon.
        outline.push_back(vertex->GetRoomOutsideVertexPosition());
    }
    return Utils::InsidePolygon(outline, px);
}

std::vector<std::shared_ptr<WallData>> LocationInteractionBehaviour::GetWallData() {
    std::vector<std::shared_ptr<WallData>> data;
    for (const auto& wall : Graph().GetWallsInSequence()) {
        // The cast is unchecked and relies on a wall's GetData making a WallData.
        data.push_back(std::static_pointer_cast<WallData>(wall->GetData(false)));
    }
    return data;
}

// --- All walls ---

void LocationInteractionBehaviour::ExecuteActionOnWall(const std::function<void(WallEntity&)>& action) {
    const auto walls = Graph().WallList;  // the action may change the room
    for (const auto& wall : walls) {
        // The face is chosen anew for each wall right before its action, and it stays chosen
        // afterwards. Walls that the action adds are not visited, as the copied list doesn't know
        // them.
        wall->SetActiveFaceByRoom(true);
        action(*wall);
    }
}

void LocationInteractionBehaviour::ExecuteActionOnSameFaceAsWall(
    const std::function<void(WallEntity&)>& action, bool isFrontface) {
    const auto walls = Graph().WallList;  // the action may change the room
    for (const auto& wall : walls) {
        isFrontface ? wall->SetFrontFaceActive() : wall->SetBackFaceActive();
        action(*wall);
    }
}

bool LocationInteractionBehaviour::IsVisibleAllWalls() const {
    const auto& walls = Graph().WallList;
    // One hidden wall is enough for true, so callers have to read the answer against the name. A
    // room without walls gives false.
    return std::any_of(walls.begin(), walls.end(), [](const Ref<WallEntity>& wall) { return wall->isHide; });
}

bool LocationInteractionBehaviour::HasWallDefaultMaterial(const WallEntity& selectedWall,
                                                          const Shared<Material>& defaultWallMaterial) {
    for (const auto& wall : Graph().WallList) {
        // Asking has a side effect: for a selected wall without a room, the walls are turned to
        // their exterior face before their renderer is read. The first wall with another material
        // ends the search, and those after it keep the face they had. A wall without a renderer
        // doesn't count against the default.
        if (!selectedWall.HasRoom()) wall->SetExteriorActiveFaceByRoom();
        const auto* renderer = wall->GetRenderer();
        if (renderer && !Utils::CompareMaterials(defaultWallMaterial, renderer->SharedMaterial()))
            return false;
    }
    return true;
}

void LocationInteractionBehaviour::GenerateWallMoldingsAndMaterials() {
    for (const auto& wall : Graph().GetWallsInSequence()) wall->GenerateMoldingsAndMaterials();
}

void LocationInteractionBehaviour::UpdateWallMoldings() {
    for (const auto& wall : Graph().GetWallsInSequence()) {
        if (!wall->GetIsHideWall()) wall->UpdateWallMoldings();
    }
}

void LocationInteractionBehaviour::ReallocateMaterials() {
    UpdateWallMoldings();
    for (const auto& wall : Graph().GetWallsInSequence()) {
        if (!wall->GetIsHideWall()) wall->ReallocateMaterial();
    }
}

// --- Floor and ceiling ---

Shared<Material> LocationInteractionBehaviour::GetFloorMaterial() const {
    return _location.GetFloor().GetMaterial();
}

Shared<Material> LocationInteractionBehaviour::GetCeilingMaterial() const {
    const CeilingEntity* ceiling = _location.GetCeiling();
    // A room can be without a ceiling, so callers must expect null.
    return ceiling ? ceiling->GetMaterial() : nullptr;
}

void LocationInteractionBehaviour::SetFloorMaterial(const Shared<Material>& material) {
    _location.GetFloor().SetNewFloorMaterial(material);
    for (const auto& wall : Graph().GetWallsInSequence()) {
        // Baseboards between two rooms don't follow either floor.
        if (wall->SetActiveFaceByRoom(true)) {
            wall->GetWallMoldings()->SetMaterialInActiveFaceToBaseboardAutomatic(material);
        }
    }
}

// A low wall doesn't open the room if it is back to back with a high one or with that of an unrelated room.
bool LocationInteractionBehaviour::CheckLocationType() const {
    const auto isLow = [](const WallEntity& wall) { return wall.height < WallBuildMode::buildHeight; };
    std::vector<Ref<Location>> family;  // found when the first merged low wall asks for it
    for (const auto& wall : Graph().WallList) {
        if (!isLow(*wall)) continue;
        const auto merged = WallMergedEntityComponent::GetMergedWalls(*wall);
        // The family is the same for all walls of the room, so it is looked up once at most as
        // long as it isn't empty, and not at all for rooms whose low walls are unmerged.
        if (!merged.empty() && family.empty()) family = _location.GetParentAndNestedLocations();
        const bool opensRoom = std::all_of(merged.begin(), merged.end(), [&](const Ref<WallEntity>& other) {
            const Location& room = other->GetLocationBehaviour()->GetLocation();
            return isLow(*other) && Contains(family, &room);
        });
        if (opensRoom) return true;
    }
    return false;
}

void LocationInteractionBehaviour::SetCeilingDependingOnWallHeight() {
    // CheckLocationType answers true for an open room, hence the negation. The cornices get the
    // same value as the ceiling, so none is left hanging under the open sky.
    const bool hasCeiling = !CheckLocationType();
    _location.EnableCeiling(hasCeiling);
    SetCeilingCorniceDependingOnCeilingVisibility(hasCeiling);
}

void LocationInteractionBehaviour::SetCeilingCorniceDependingOnCeilingVisibility(bool ceilingVisibility) {
    for (const auto& wall : Graph().WallList) {
        WallMoldings& moldings = *wall->GetWallMoldings();
        // Both faces are treated, including the one towards a neighbouring room. A face for which
        // no cornice has been chosen is hidden even under a ceiling.
        for (const bool isFrontFace : {true, false}) {
            const bool hasCornice =
                moldings.GetCeilingCorniceMoldingData(isFrontFace).moldingId != MoldingsId::none;
            if (ceilingVisibility && hasCornice) {
                moldings.ShowCeilingCornice(isFrontFace);
            } else {
                moldings.HideCeilingCornice(isFrontFace);
            }
        }
    }
}

void LocationInteractionBehaviour::BuildFloorMeshWithHoles(Mesh& floor) {
    // The bounds must be read before the mesh changes, because they serve as those of the earlier
    // floor.
    originalBounds = _location.GetFloorColliderBounds();
    RoomHolesBuilder::BuildFloorWithHoles(Graph().GetVerticesPositionInSequence(), _location.GetFloorHoles(),
                                          floor);
    // The mesh follows the vertices of the graph, but the area is taken from the inner corners, so
    // the thickness of the walls isn't counted as floor.
    _location.SetRoomArea(RoomHolesBuilder::CalculateRoomArea(Graph().GetVerticesFromInsideInSequence()));
}

void LocationInteractionBehaviour::BuildCeilingMeshWithHoles(Mesh& interior, Mesh& exterior,
                                                             Mesh& exteriorCollider, Mesh& frame) {
    RoomHolesBuilder::BuildCeilingWithHoles(Graph().GetVerticesPositionInSequence(), _location.Height,
                                            2 * Location::ThicknessHalf,
                                            {interior, exterior, exteriorCollider, frame});
}

void LocationInteractionBehaviour::SetReflections() {
    const engine::Bounds floor = _location.GetFloorColliderBounds();
    engine::SceneObject& probe = *_location.m_ReflectionProbe;
    probe.pose.SetPosition(floor.Center() + Vector3::Up() * PROBE_HEIGHT);
    // The probe may still be switched off, and a search among active objects alone would then miss
    // it. It is switched on at the end, when place and size are right.
    auto& light = *probe.GetBelow<engine::ReflectionProbe>(engine::Inactive::Include);
    light.SetSize({floor.Size().x, _location.Height, floor.Size().z});
    // The box is placed relative to the probe, which stands 1.25 above the floor. For a height of
    // 3 the offset is 1.5 - 1.25 = 0.25, which puts the middle at 1.5 and lets the box reach from
    // floor to ceiling.
    light.SetMiddle(Vector3::Up() * (_location.Height / 2 - PROBE_HEIGHT));
    probe.SetActive(true);
}

// --- As a whole ---

void LocationInteractionBehaviour::ReBuild() {
    // The room around this one has its holes renewed as well, because a changed outline no longer
    // fits the old hole.
    _location.RebuildHolesInParentNode();
    _location.ReBuildLocationMesh();
    _location.ShowRoom();
}

LeftEntities LocationInteractionBehaviour::ChangeLocationState(const LocationState& state) {
    const LeftEntities left = state.ChangeLocationState(_location);
    // WallList now holds the walls of the restored state. Those that have left are not rebuilt but
    // handed to the caller.
    RebuildAfterStateChange();
    return left;
}

LeftEntities LocationInteractionBehaviour::RollbackLocationState(const LocationState& baseState,
                                                                 bool cleanVertexList) {
    const LeftEntities left = baseState.RollBackState(_location, cleanVertexList);
    RebuildAfterStateChange();
    return left;
}

void LocationInteractionBehaviour::RebuildAfterStateChange() {
    // The walls come first, since the measuring lines are placed along them. Floor and ceiling
    // follow in ReBuild, which also shows the room, so a hidden room becomes visible by a change
    // of state.
    for (const auto& wall : Graph().WallList) wall->ReBuildWall();
    RecalculateWallUI();
    ReBuild();
}

// --- In the plan ---

engine::SceneLabel& LocationInteractionBehaviour::RoomAreaText() const {
    // The label is found even while the area text is hidden, so it can be written to before it is
    // shown.
    return *_location.m_RoomArea->GetBelow<engine::SceneLabel>(engine::Inactive::Include);
}

void LocationInteractionBehaviour::ShowMeasurements() {
    for (const auto& wall : Graph().GetWallsInSequence()) {
        // The lines are moved before they appear, otherwise they would show where the wall was
        // when they were last updated.
        wall->GetWallMeasuresAndLineRenderer().UpdateLineRenderPositions();
        wall->GetWallMeasuresAndLineRenderer().ShowMeasurements();
    }
    _location.ShowLocationAreaText();
}

void LocationInteractionBehaviour::HideMeasurements() {
    for (const auto& wall : Graph().WallList) wall->GetWallMeasuresAndLineRenderer().HideMeasurements();
    _location.HideLocationAreaText();
}

void LocationInteractionBehaviour::RecalculateWallUI() {
    // This moves the lines without showing or hiding them, so it can be called whether or not the
    // measurements are on view.
    for (const auto& wall : Graph().WallList)
        wall->GetWallMeasuresAndLineRenderer().UpdateLineRenderPositions();
}

// --- What stands in it ---

std::vector<Ref<ObjectEntity>> LocationInteractionBehaviour::GetAllFloorObjects() const {
    // The scene tree is asked each time and nothing is kept here, so the answer reflects the
    // objects that hang under the room's node now.
    return _location._sceneLocationNode->AllTypesOfFloorObjects().ToList();
}

std::vector<Ref<ObjectEntity>> LocationInteractionBehaviour::GetAllWallObjects() const {
    return _location._sceneLocationNode->AllTypesOfWallObjects().ToList();
}

}  // namespace app
