/*
 * Judges whether a corner may go and takes it out of every room that has one at its place. Both
 * checks and the removal start from WithMerged, and one unfit corner among those is enough for a
 * no. The checks are independent of each other, and RemoveEntitiesImmediate makes neither, so a
 * caller has to ask both beforehand. The removal runs the commands directly and then merges the
 * walls that are left with their peers.
 */
#include "app/commands/vertex_removal_action.h"

#include <algorithm>

#include "app/commands/vertex_removal_job_command.h"
#include "app/core/utils.h"
#include "app/editing/wall_build_mode.h"
#include "app/rooms/merged_entity_component.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/rooms/utils_walls.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/shell/wall_visibility.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Ref;

// The room must have more than this: one of five corners may lose one, one of four may not.
static constexpr size_t FEWEST_VERTICES = 4;
// About 0.77 degrees.
static constexpr float SAME_DIRECTION = 0.99991f;  // the least cosine

// The corner, then those of other rooms at its place.
static std::vector<Ref<VertexEntity>> WithMerged(VertexEntity& vertex) {
    // The cast isn't checked at run time, so corners must be merged with nothing but corners.
    std::vector<Ref<VertexEntity>> vertices{vertex};
    for (const auto& peer : vertex.GetEntityComponent<MergedEntityComponent>()->GetEntities()) {
        if (peer) vertices.push_back(static_cast<VertexEntity&>(*peer->GetEntityAttached()));
    }
    return vertices;
}

// Mouldings come first, then the renderers. The order matters, as IsRemovable compares two walls
// position by position.
static std::vector<WallMoldings::Material> MaterialsOf(const WallEntity& wall) {
    auto materials = wall.GetWallMoldings()->GetMoldingMaterial();
    for (const engine::MeshRenderer* renderer : wall.GetRenderers())
        materials.push_back(renderer->SharedMaterial());
    return materials;
}

static bool IsRemovable(VertexEntity& vertex) {
    if (vertex.GetLocationBehaviour()->GetVerticesInSequence().size() <= FEWEST_VERTICES) return false;
    const auto& walls = vertex.GetAttachedWalls();
    const auto looksLikeFirst = [&](const Ref<WallEntity>& wall) {
        // Lists of different length count as different too, since both ends are given to
        // std::equal.
        const auto first = MaterialsOf(*walls.front()), own = MaterialsOf(*wall);
        return std::equal(first.begin(), first.end(), own.begin(), own.end(), Utils::CompareMaterials);
    };
    return std::all_of(walls.begin(), walls.end(), [&](const Ref<WallEntity>& wall) {
        return !wall->GetWallVisibility().GetIsHideWall() && wall->height >= WallBuildMode::buildHeight &&
               looksLikeFirst(wall);
    });
}

bool VertexRemovalAction::CheckVisibility() const {
    const auto vertices = WithMerged(*_vertexEntity);
    return std::all_of(vertices.begin(), vertices.end(),
                       [](const auto& vertex) { return IsRemovable(*vertex); });
}

bool VertexRemovalAction::CheckVertexPosition() const {
    const auto isStraight = [](const Ref<VertexEntity>& vertex) {
        const auto& walls = vertex->GetAttachedWalls();
        return std::all_of(walls.begin(), walls.end(), [&](const Ref<WallEntity>& wall) {
            return Utils::AreWallsInSameDirection(*walls.front(), *wall, SAME_DIRECTION);
        });
    };
    const auto vertices = WithMerged(*_vertexEntity);
    return std::all_of(vertices.begin(), vertices.end(), isStraight);
}

void VertexRemovalAction::RemoveEntitiesImmediate() {
    // A copy, so that it still names the walls after the corner is gone. One of them may be hidden
    // by then, hence the test for active ones before merging.
    const auto walls = _vertexEntity->GetAttachedWalls();
    // All are made before any of them changes a room.
    std::vector<VertexRemovalJobCommand> removals;
    for (const auto& vertex : WithMerged(*_vertexEntity)) removals.emplace_back(*vertex);
    for (auto& removal : removals) removal.Execute();
    for (const auto& wall : walls) {
        if (wall && wall->Owner().IsActive()) wall->GetEntityComponent<MergedEntityComponent>()->Merge();
    }
}

}  // namespace app
