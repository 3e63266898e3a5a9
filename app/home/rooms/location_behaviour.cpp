/*
 * Answers questions about one room's outline and passes changes on to its walls, floor and
 * ceiling. It keeps no copy of the outline: each answer is worked out from the room's
 * LocationGraph at the time of the call. Loops over WallList do work for which the order is of no
 * matter; loops in sequence follow the chain from the first wall and throw when the room has no
 * walls. Changes of state go through RebuildAfterStateChange, so that walls, floor, ceiling and
 * plan lines are brought up to date together.
 */
#include "app/home/rooms/location_behaviour.h"

#include <algorithm>

#include "app/core/extensions.h"
#include "app/core/utils.h"
#include "app/home/plan/wall_measures_and_line_renderer.h"
#include "app/home/records/wall_data.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_state.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/tree/scene_picks.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Material;
using engine::Ref;
using engine::Shared;
using engine::Vector3;

LocationGraph& ILocationBehaviour::Graph() const {
    return _location.GetLocationGraph();
}

const std::shared_ptr<SceneNode>& ILocationBehaviour::GetEntityNode() const {
    return _location.GetEntityNode();
}

// --- The outline ---

const std::vector<Ref<WallEntity>>& ILocationBehaviour::GetWallList() const {
    return Graph().WallList;
}

std::vector<Ref<VertexEntity>> ILocationBehaviour::GetVerticesInSequence() const {
    return Graph().GetVertexInSequence();
}

std::vector<Vector3> ILocationBehaviour::GetVerticesPositionInSequence() const {
    return Graph().GetVerticesPositionInSequence();
}

// Counts RoomVertexList itself. GetVerticesInSequence leaves out corners without an entity node,
// so its size can differ from this number.
int ILocationBehaviour::GetVerticesCount() const {
    return static_cast<int>(Graph().RoomVertexList.size());
}

// For an outline with a notch the mean can lie outside the room: the corners (0,0), (0,10),
// (1,10), (1,1), (10,1), (10,0) give about (3.7, 3.7), which is beyond both arms.
Vector3 ILocationBehaviour::GetLocationCenter() const {
    return Extensions::Centroid(Graph().GetVerticesPositionInSequence());
}

// Gives the other wall at the corner, whichever side currentWall is on, so it may also be the one
// before it in the outline. Null when no other wall of this room ends there.
WallEntity* ILocationBehaviour::GetFollowingWall(const VertexEntity& joinVertex,
                                                 const WallEntity& currentWall) const {
    for (const auto& wall : Graph().WallList) {
        if (wall != &currentWall && wall->IsVertexBelongToWall(joinVertex)) return wall.Get();
    }
    return nullptr;
}

bool ILocationBehaviour::CheckPositionInOutsideRoomBounds(Vector3 px) const {
    std::vector<Vector3> outline;
    for (const auto& vertex : Graph().GetVertexInSequence()) {
        outline.push_back(vertex->GetRoomOutsideVertexPosition());
    }
    return Utils::InsidePolygon(outline, px);
}

// BuildLocation takes the first record as the room's first wall and the last one as the wall that
// closes it, so the records must keep the order of the outline.
std::vector<std::shared_ptr<WallData>> ILocationBehaviour::GetWallData() {
    std::vector<std::shared_ptr<WallData>> data;
    for (const auto& wall : Graph().GetWallsInSequence()) {
        data.push_back(std::static_pointer_cast<WallData>(wall->GetData(false)));
    }
    return data;
}

// --- All walls ---

void ILocationBehaviour::ExecuteActionOnWall(const std::function<void(WallEntity&)>& action) {
    const auto walls = Graph().WallList;  // the action may change the room
    for (const auto& wall : walls) {
        // The face is chosen right before the action, which can then work on the active one.
        // Nothing here puts the earlier face back afterwards.
        wall->GetWallFaces().SetActiveFaceByRoom();
        action(*wall);
    }
}

void ILocationBehaviour::ExecuteActionOnSameFaceAsWall(const std::function<void(WallEntity&)>& action,
                                                       bool isFrontface) {
    const auto walls = Graph().WallList;  // the action may change the room
    for (const auto& wall : walls) {
        isFrontface ? wall->GetWallFaces().SetFrontFaceActive() : wall->GetWallFaces().SetBackFaceActive();
        action(*wall);
    }
}

bool ILocationBehaviour::HasHiddenWall() const {
    const auto& walls = Graph().WallList;
    return std::any_of(walls.begin(), walls.end(),
                       [](const Ref<WallEntity>& wall) { return wall->GetWallVisibility().GetIsHideWall(); });
}

// Asking can change the walls: when the selected wall's faces have no room, each wall looked at is
// switched to its exterior face and stays so. The loop ends at the first wall with another
// material, so walls behind that one are not switched. A wall without a renderer counts as
// matching.
bool ILocationBehaviour::HasWallDefaultMaterial(const WallEntity& selectedWall,
                                                const Shared<Material>& defaultWallMaterial) {
    for (const auto& wall : Graph().WallList) {
        if (!selectedWall.GetWallFaces().HasRoom()) wall->GetWallFaces().SetExteriorActiveFaceByRoom();
        const auto* renderer = wall->GetWallFaces().GetRenderer();
        if (renderer && !Utils::CompareMaterials(defaultWallMaterial, renderer->SharedMaterial()))
            return false;
    }
    return true;
}

void ILocationBehaviour::GenerateWallMoldingsAndMaterials() {
    for (const auto& wall : Graph().GetWallsInSequence()) wall->GenerateMoldingsAndMaterials();
}

void ILocationBehaviour::UpdateWallMoldings() {
    for (const auto& wall : Graph().GetWallsInSequence()) {
        // A hidden wall is passed over and has to be updated again once it is shown.
        if (!wall->GetWallVisibility().GetIsHideWall()) wall->UpdateWallMoldings();
    }
}

// Works in two passes: the moldings of all visible walls are updated before the first wall has its
// material reallocated.
void ILocationBehaviour::ReallocateMaterials() {
    UpdateWallMoldings();
    for (const auto& wall : Graph().GetWallsInSequence()) {
        if (!wall->GetWallVisibility().GetIsHideWall()) wall->ReallocateMaterial();
    }
}

// --- As a whole ---

void ILocationBehaviour::ReBuildLocationMesh() {
    _location.ReBuildLocationMesh();
}

void ILocationBehaviour::HideLocation() {
    _location.HideRoom();
}

// Uses the outline as it stands, so the walls must have their new shape before this is called. A
// caller that wants the room hidden has to hide it again afterwards.
void ILocationBehaviour::ReBuild() {
    _location.RebuildHolesInParentNode();
    _location.ReBuildLocationMesh();
    _location.ShowRoom();
    SetReflections();
}

LeftEntities ILocationBehaviour::ChangeLocationState(const LocationState& state) {
    // The state has to be in place before the rebuild, which goes over the walls the room has by
    // then.
    const LeftEntities left = state.ChangeLocationState(_location);
    RebuildAfterStateChange();
    return left;
}

LeftEntities ILocationBehaviour::RollbackLocationState(const LocationState& baseState, bool cleanVertexList) {
    const LeftEntities left = baseState.RollBackState(_location, cleanVertexList);
    RebuildAfterStateChange();
    return left;
}

void ILocationBehaviour::RebuildAfterStateChange() {
    // Rebuilds each wall of the room, whether or not the state has touched it.
    for (const auto& wall : Graph().WallList) wall->ReBuildWall();
    ReBuild();
    RecalculateWallUI();  // lengths stand beside the floor
}

// --- In the plan ---

void ILocationBehaviour::ShowMeasurements() {
    for (const auto& wall : Graph().GetWallsInSequence()) {
        // The lines are moved first, so that the measurements do not appear at places from before
        // the last change.
        wall->GetWallMeasuresAndLineRenderer().UpdateLineRenderPositions();
        wall->GetWallMeasuresAndLineRenderer().ShowMeasurements();
    }
    _location.ShowLocationAreaText();
}

void ILocationBehaviour::HideMeasurements() {
    // Goes over WallList and not along the chain, so hiding does not throw for a room without
    // walls, as showing does.
    for (const auto& wall : Graph().WallList) wall->GetWallMeasuresAndLineRenderer().HideMeasurements();
    _location.HideLocationAreaText();
}

void ILocationBehaviour::RecalculateWallUI() {
    for (const auto& wall : Graph().WallList)
        wall->GetWallMeasuresAndLineRenderer().UpdateLineRenderPositions();
}

// --- What stands in it ---

std::vector<Ref<ObjectEntity>> ILocationBehaviour::GetAllFloorObjects() const {
    // Objects are found through the room's scene node; the LocationGraph knows only walls and
    // corners.
    return _location._sceneLocationNode->AllTypesOfFloorObjects().ToList();
}

std::vector<Ref<ObjectEntity>> ILocationBehaviour::GetAllWallObjects() const {
    return _location._sceneLocationNode->AllTypesOfWallObjects().ToList();
}

void ILocationBehaviour::AddObject3dNode(const std::shared_ptr<SceneNode>& object) {
    _location._sceneLocationNode->AddObjectNodeToFloor(object);
}

void ILocationBehaviour::AddWallObject3dNode(const std::shared_ptr<SceneNode>& object) {
    _location._sceneLocationNode->AddObjectNodeToWall(object);
}

void ILocationBehaviour::AddNestedLocationNode(const std::shared_ptr<SceneNode>& room) {
    _location._sceneLocationNode->AddNestedLocation(room);
}

}  // namespace app
