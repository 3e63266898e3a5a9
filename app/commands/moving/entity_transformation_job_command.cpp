#include "app/commands/moving/entity_transformation_job_command.h"

#include "app/commands/walls/vertex_removal_action.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/home/objects/object_entity.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

using engine::Ref;

static constexpr int FEWEST_CORNERS = 4;

EntityTransformationJobCommand::EntityTransformationJobCommand(BuildingState before, BuildingSite site,
                                                               std::vector<Ref<VertexEntity>> movedCorners)
    : _before(std::move(before)), _site(std::move(site)), _corners(std::move(movedCorners)) {}

// A corner has been dragged onto the next one. The wall before such a wall takes its place.
void EntityTransformationJobCommand::RemoveLostWalls(Location& room) const {
    const auto walls = room.GetLocationGraph().GetWallsInSequence();
    for (const auto& wall : walls) {
        VertexEntity &start = *wall->m_startVertex, &end = *wall->m_endVertex;
        if (!Utils::IsSameVertexPosition(start.GetPosition(), end.GetPosition())) continue;
        if (room.GetLocationBehaviour()->GetVerticesCount() <= FEWEST_CORNERS) return;
        if (Contains(_corners, &start)) end.MoveVertex(start.GetPosition());
        VertexRemovalAction(start).RemoveEntityImmediate();
    }
}

// In line with its wall, a corner may have passed a door. Then the door goes to the next wall of its room, or
// to that of the neighbour, who still has one there.
void EntityTransformationJobCommand::HandOverObjects() const {
    std::vector<Ref<WallEntity>> changed;
    for (const auto& corner : _corners) {
        const auto walls = corner->GetAttachedWalls();
        for (const auto& wall : walls) {
            AddOnce(changed, wall);
            wall->GetLocationBehaviour()->RecalculateAttachedWallObjects(*wall, walls);
        }
    }
    for (const auto& wall : changed) wall->GetWallAssets().HandOverLost(changed);
}

// Where whole rooms have gone, they and their neighbours have straight walls again. Walls and corners take
// along all that they meet.
void EntityTransformationJobCommand::RemoveTraces() const {
    const auto hasMoved = [&](const auto& corner) { return Contains(_corners, corner); };
    BuildingSite::Rooms gone;
    for (const auto& room : _site.GetRooms()) {
        const auto corners = room->GetLocationGraph().GetVertexInSequence();
        if (std::all_of(corners.begin(), corners.end(), hasMoved)) gone.push_back(room);
    }
    if (gone.empty()) return;
    for (const auto& rooms : {gone, _site.GetNeighbours()}) {
        for (const auto& room : rooms) JoinLocationLinearWalls(*room->GetLocationBehaviour());
    }
}

void EntityTransformationJobCommand::Execute() {
    HandOverObjects();
    for (const auto& room : _site.GetRooms()) RemoveLostWalls(*room);
    const BuildingSite::Rooms touched = _site.PutTogether();
    RemoveTraces();
    BuildingSite::Close(touched);
    BuildingSite::SortObjects(touched);
    _after.emplace();
    _isDone = true;
}

void EntityTransformationJobCommand::Undo() {
    _before.Restore();
    _isDone = false;
}

void EntityTransformationJobCommand::Redo() {
    _after->Restore();
    _isDone = true;
}

void EntityTransformationJobCommand::Destroy() {
    if (!_after) return;
    _isDone ? _before.Forget(*_after) : _after->Forget(_before);
}

std::string EntityTransformationJobCommand::Summary() const {
    return Localized("JOB_08", "Paredes movidas");
}

}  // namespace app
