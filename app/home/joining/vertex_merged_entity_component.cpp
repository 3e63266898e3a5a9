/*
 * Joins a corner with corners of other walls at the same position, and divides walls where a
 * corner of another room lies along them. Join finds nearby walls through WallMap, joins the
 * matching ends and then has DivideWalls look both ways: at foreign corners on the walls that end
 * here, and at this corner on foreign walls. Each cut goes through Divide, which merges the new
 * piece at once and then settles whether it may stay hidden.
 */
#include "app/home/joining/vertex_merged_entity_component.h"

#include <algorithm>

#include "app/core/utils.h"
#include "app/home/joining/wall_map.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

using engine::Ref;
using engine::Vector3;

static constexpr float NEAR = 0.1f;  // metres; farther away, corners have nothing to do with walls

void VertexMergedEntityComponent::OnCreated() {
    MergedEntityComponent::OnCreated();
    _vertex = Get<VertexEntity>();
}

void VertexMergedEntityComponent::JoinSurroundings() {
    MergeEntity();
    // Kept as a list of its own, since merging a wall may divide walls and so change which ones
    // are attached here.
    const auto walls = _vertex->GetAttachedWalls();
    for (const auto& wall : walls) wall->GetEntityComponent<MergedEntityComponent>()->MergeEntity();
}

void VertexMergedEntityComponent::LeaveSurroundings() {
    UnmergeEntity();
    const auto walls = _vertex->GetAttachedWalls();
    for (const auto& wall : walls) wall->GetEntityComponent<MergedEntityComponent>()->UnmergeEntity();
}

void VertexMergedEntityComponent::Join() {
    const Vector3 position = _vertex->GetPosition();
    for (const WallEntity* wall : WallMap::Instance().Near(position, position, NEAR)) {
        for (const auto& end : {wall->m_startVertex, wall->m_endVertex}) {
            // Near only narrows the search down to cells of the map, so a wall it returns may end
            // metres away. The exact test is still needed, as is leaving out this corner itself.
            if (end != _vertex && end->Owner().IsActive() && Utils::IsSameVertexPosition(*end, *_vertex)) {
                JoinWith(*end->GetEntityComponent<MergedEntityComponent>());
            }
        }
    }
    DivideWalls();
}

// Corners at a wall's end don't divide it, nor do those of its own room, which may come close in a pointed
// corner.
static bool Divides(const VertexEntity& corner, const WallEntity& wall) {
    return corner.GetLocationBehaviour() != wall.GetLocationBehaviour() &&
           Utils::IsVertexCollidingWithWall(corner, wall) &&
           !Utils::IsSameVertexPosition(corner, *wall.m_startVertex) &&
           !Utils::IsSameVertexPosition(corner, *wall.m_endVertex);
}

void VertexMergedEntityComponent::DivideWalls() {
    // Corners of other rooms on the walls that end here.
    const auto walls = _vertex->GetAttachedWalls();
    for (const auto& wall : walls) {
        const Vector3 start = wall->m_startVertex->GetPosition(), end = wall->m_endVertex->GetPosition();
        for (const WallEntity* other : WallMap::Instance().Near(start, end, NEAR)) {
            for (const auto& corner : {other->m_startVertex, other->m_endVertex}) {
                // The ends are read afresh for each corner. Once a wall from 0 to 6 metres is cut
                // at 4, a second corner at 4 lies at its end and doesn't cut it again.
                if (Divides(*corner, *wall)) Divide(*wall, *corner);
            }
        }
    }
    // This corner on walls that end elsewhere.
    const Vector3 position = _vertex->GetPosition();
    for (WallEntity* wall : WallMap::Instance().Near(position, position, NEAR)) {
        if (Divides(*_vertex, *wall)) Divide(*wall, *_vertex);
    }
}

void VertexMergedEntityComponent::Divide(WallEntity& wall, const VertexEntity& corner) {
    // Read before anything else, because merging the new piece below can show walls that were
    // hidden.
    const bool wasHidden = wall.GetWallVisibility().GetIsHideWall();
    ILocationBehaviour& room = *wall.GetLocationBehaviour();
    WallEntity& newWall = *room.AddSuccessiveWallTo(wall, corner.GetPosition()).second;
    newWall.GetEntityComponent<MergedEntityComponent>()->Merge();

    // A hidden one stays hidden only if all that is known to be behind it is hidden, too.
    const auto peers = WallMergedEntityComponent::GetMergedWalls(newWall);
    // Say a hidden wall is cut. The new piece stays hidden if its room is nested, or if it has
    // peers and a room at its back, provided that no peer is visible. Without peers, in a room
    // that isn't nested, it is shown.
    const bool goesWithPeers = !wasHidden || room.GetLocation().isNestedLocation ||
                               (!peers.empty() && newWall.GetWallFaces().GetBackFaceRoom());
    const bool isPeerVisible = std::any_of(peers.begin(), peers.end(), [](const Ref<WallEntity>& peer) {
        return !peer->GetWallVisibility().GetIsHideWall();
    });
    if (newWall.GetWallVisibility().GetIsHideWall() && (isPeerVisible || !goesWithPeers))
        newWall.GetWallVisibility().SetShowWall();
}

}  // namespace app
