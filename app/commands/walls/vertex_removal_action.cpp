#include "app/commands/walls/vertex_removal_action.h"

#include <algorithm>

#include "app/commands/job_manager.h"
#include "app/commands/walls/vertex_removal_job_command.h"
#include "app/core/utils.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/merged_entity_component.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/world_manager.h"
#include "app/placement/home_plan.h"
#include "app/placement/movement_validation.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Ref;

static constexpr size_t FEWEST_VERTICES = 4;
static constexpr float SAME_DIRECTION = 0.99991f;  // the least cosine

std::vector<Ref<VertexEntity>> VertexRemovalAction::WithMerged(VertexEntity& vertex) {
    std::vector<Ref<VertexEntity>> vertices{vertex};
    for (const auto& peer : vertex.GetEntityComponent<MergedEntityComponent>()->GetEntities()) {
        if (peer) vertices.push_back(static_cast<VertexEntity&>(*peer->GetEntityAttached()));
    }
    return vertices;
}

static std::vector<WallMoldings::Material> MaterialsOf(const WallEntity& wall) {
    auto materials = wall.GetWallMoldings()->GetMoldingMaterial();
    for (const engine::MeshRenderer* renderer : wall.GetRenderers())
        materials.push_back(renderer->SharedMaterial());
    return materials;
}

bool VertexRemovalAction::IsRemovableVertexWithoutRestrictions() const {
    return _vertexEntity->GetLocationBehaviour()->GetVerticesInSequence().size() > FEWEST_VERTICES;
}

static bool IsRemovable(VertexEntity& vertex) {
    if (!VertexRemovalAction(vertex).IsRemovableVertexWithoutRestrictions()) return false;
    const auto& walls = vertex.GetAttachedWalls();
    const auto looksLikeFirst = [&](const Ref<WallEntity>& wall) {
        const auto first = MaterialsOf(*walls.front()), own = MaterialsOf(*wall);
        return std::equal(first.begin(), first.end(), own.begin(), own.end(), Utils::CompareMaterials);
    };
    return std::all_of(walls.begin(), walls.end(), [&](const Ref<WallEntity>& wall) {
        return !wall->GetWallVisibility().GetIsHideWall() && wall->ReachesCeiling() && looksLikeFirst(wall);
    });
}

bool VertexRemovalAction::CheckVisibility() const {
    const auto vertices = WithMerged(*_vertexEntity);
    return std::all_of(vertices.begin(), vertices.end(),
                       [](const auto& vertex) { return IsRemovable(*vertex); });
}

bool VertexRemovalAction::AreInLine(const VertexEntity& vertex) {
    const auto walls = vertex.GetAttachedWalls();
    return std::all_of(walls.begin(), walls.end(), [&](const Ref<WallEntity>& wall) {
        return Utils::AreWallsInSameDirection(*walls.front(), *wall, SAME_DIRECTION);
    });
}

bool VertexRemovalAction::CheckVertexPosition() const {
    const auto vertices = WithMerged(*_vertexEntity);
    return std::all_of(vertices.begin(), vertices.end(),
                       [](const auto& vertex) { return AreInLine(*vertex); });
}

bool VertexRemovalAction::KeepsRoomsSound() const {
    const HomePlan home(*WorldManager::Instance()->hierarchyIterator);
    std::vector<PlanPlace> gone;
    for (const auto& corner : WithMerged(*_vertexEntity)) gone.push_back(home.PlaceOf(*corner));
    FloorPlan without;
    for (int room = 0; room < home.outlines.Count(); ++room) {
        std::vector<engine::Vector3> corners = home.outlines.Room(room).Corners();
        for (const PlanPlace place : gone) {
            if (place.room == room) corners.erase(corners.begin() + place.corner);
        }
        without.Add(RoomOutline(std::move(corners)));
    }
    return std::all_of(gone.begin(), gone.end(), [&](PlanPlace place) {
        const RoomOutline& room = without.Room(place.room);
        return ConstructionRules::RoomTooSmall(room).empty() &&
               ConstructionRules::WallFoldedOntoNeighbour(room, room.Previous(place.corner)).empty() &&
               MovementValidation::RoomDrag(without, place.room).empty();
    });
}

void VertexRemovalAction::RemoveEntity() {
    JobManager::Instance()->AddJob(std::make_shared<VertexRemovalJobCommand>(*_vertexEntity));
}

void VertexRemovalAction::RemoveEntityImmediate() {
    const auto wall = _vertexEntity->GetLocationBehaviour()->RemoveVertex(*_vertexEntity);
    if (!wall) return;
    LocationState::HideEntityNode(*wall);
    LocationState::HideEntityNode(*_vertexEntity);
}

void VertexRemovalAction::RemoveEntitiesImmediate() {
    const auto corners = WithMerged(*_vertexEntity);
    std::vector<Ref<WallEntity>> walls;
    for (const auto& corner : corners) {
        for (const auto& wall : corner->GetAttachedWalls()) AddOnce(walls, wall);
    }
    for (const auto& corner : corners) VertexRemovalAction(*corner).RemoveEntityImmediate();
    for (const auto& wall : walls) {
        if (wall && wall->Owner().IsActive()) wall->GetEntityComponent<MergedEntityComponent>()->Merge();
    }
}

static bool IsBetweenLinearWalls(const Ref<VertexEntity>& corner) {
    const VertexRemovalAction removal(*corner);
    return removal.CheckVertexPosition() && removal.CheckVisibility();
}

// The outline begins at the first corner, which stays.
bool HasLinearWalls(const ILocationBehaviour& room) {
    const auto corners = room.GetVerticesInSequence();
    return std::any_of(corners.begin() + 1, corners.end(), IsBetweenLinearWalls);
}

void JoinLocationLinearWalls(const ILocationBehaviour& room, WallEntity* pivotWall) {
    std::vector<Ref<WallEntity>> excluded;
    if (pivotWall) {
        excluded = WallMergedEntityComponent::GetMergedWalls(*pivotWall);
        excluded.push_back(*pivotWall);
    }
    const auto isExcluded = [&](const Ref<WallEntity>& wall) { return Contains(excluded, wall); };
    const auto corners = room.GetVerticesInSequence();
    for (size_t i = 1; i < corners.size(); ++i) {
        const auto walls = corners[i]->GetAttachedWalls();
        const bool isKept = std::any_of(walls.begin(), walls.end(), isExcluded);
        if (!isKept && IsBetweenLinearWalls(corners[i]))
            VertexRemovalAction(*corners[i]).RemoveEntitiesImmediate();
    }
}

}  // namespace app
