/*
 * Keeps a snapshot of a room's walls in sequence, each with its two corners and their positions,
 * and writes it back into the room's graph on demand. Writing back has a fixed order: copy the
 * graph's lists, cut the links of everything in the snapshot, then attach and move it entry by
 * entry. The copies, compared with what the snapshot brought, tell what no longer belongs to the
 * room. Walls and corners are referred to, not cloned, so restoring changes the very entities that
 * others hold.
 */
#include "app/home/rooms/location_state.h"

#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/tree/scene_hierarchy_builder.h"

namespace app {

using engine::Ref;

template <class T>
static std::vector<Ref<T>> Without(std::vector<Ref<T>> list, const std::vector<Ref<T>>& others) {
    std::erase_if(list, [&](const Ref<T>& one) { return Contains(others, one); });
    return list;
}

LocationState::LocationState(const Location& location) {
    for (const auto& wall : location.GetLocationGraph().GetWallsInSequence()) {
        _wallsState.push_back({wall, wall->m_startVertex, wall->m_endVertex,
                               wall->m_startVertex->GetPosition(), wall->m_endVertex->GetPosition()});
    }
}

LocationState::LocationState(const ILocationBehaviour& locationBehaviour)
    : LocationState(locationBehaviour.GetLocation()) {}

// Walls and corners are compared by identity, so a corner that has merely moved isn't answered.
// Start corners are enough, since in a closed outline each corner starts one wall. If an edit
// divides a wall by adding one wall and one corner, the later state has just these two beyond the
// earlier one.
LeftEntities LocationState::Beyond(const LocationState& other) const {
    LeftEntities left;
    for (const Entry& entry : _wallsState) {
        const auto has = [&](const auto& isIt) {
            return std::any_of(other._wallsState.begin(), other._wallsState.end(), isIt);
        };
        if (!has([&](const Entry& one) { return one.wall == entry.wall; })) left.first.push_back(entry.wall);
        if (!has([&](const Entry& one) { return one.start == entry.start; }))
            left.second.push_back(entry.start);
    }
    return left;
}

// Links are made anew from the entries. One that stayed would lead from the last wall back to a removed one.
void LocationState::Unlink(LocationGraph& graph) const {
    graph.WallList.clear();
    graph.CurrentWall = nullptr;
    // Every link is cut before the first is made anew. Neighbouring entries share a corner, so
    // forgetting and attaching in one pass would drop at the second entry what the first had just
    // attached.
    for (const Entry& entry : _wallsState) {
        entry.wall->adjacentWall = nullptr;
        entry.start->ForgetAttachedWalls();
        entry.end->ForgetAttachedWalls();
    }
}

void LocationState::ReAssignValues(const Entry& entry, LocationGraph& graph, bool needsToRedoVertexList) {
    entry.wall->SetStartVertex(*entry.start);
    entry.wall->SetEndVertex(*entry.end);
    entry.start->MoveVertex(entry.startPosition);
    entry.end->MoveVertex(entry.endPosition);
    if (needsToRedoVertexList) graph.AddVertex(*entry.start);
    graph.AddEdge(*entry.wall);
}

LeftEntities LocationState::ChangeLocationState(Location& location) const {
    LocationGraph& graph = location.GetLocationGraph();
    const auto oldWalls = graph.WallList;
    const auto oldVertices = graph.RoomVertexList;
    Unlink(graph);
    graph.RoomVertexList.clear();
    for (const Entry& entry : _wallsState) ReAssignValues(entry, graph, true);
    return {Without(oldWalls, graph.WallList), Without(oldVertices, graph.RoomVertexList)};
}

LeftEntities LocationState::RollBackState(Location& location, bool needsToRedoVertexList) const {
    LocationGraph& graph = location.GetLocationGraph();
    const auto oldWalls = graph.WallList;
    const auto oldVertices = graph.RoomVertexList;
    Unlink(graph);
    if (needsToRedoVertexList) graph.RoomVertexList.clear();

    // Taken from the entries, not from the graph: without the redo its corner list is unchanged,
    // and comparing that with its own copy would find nobody who left.
    std::vector<Ref<VertexEntity>> vertices;
    for (const Entry& entry : _wallsState) {
        vertices.push_back(entry.start);
        if (!Contains(oldVertices, entry.start)) ShowEntityNode(*entry.start);
        if (!Contains(oldWalls, entry.wall)) ShowEntityNode(*entry.wall);
        ReAssignValues(entry, graph, needsToRedoVertexList);
    }

    // Needs a pass of its own, once all entries have their ends and positions back.
    for (const Entry& entry : _wallsState) {
        if (Contains(oldWalls, entry.wall)) ReAssignAllWallObjects(*entry.wall);
    }
    LeftEntities left{Without(oldWalls, graph.WallList), Without(oldVertices, vertices)};
    for (const auto& wall : left.first) {
        ReAssignAllWallObjects(*wall);
        HideEntityNode(*wall);
    }
    for (const auto& vertex : left.second) HideEntityNode(*vertex);
    return left;
}

void LocationState::ReAssignAllWallObjects(WallEntity& wall) const {
    for (const Entry& entry : _wallsState) wall.GetWallAssets().AssignAllWallAssets(*entry.wall);
}

void LocationState::ShowEntityNode(Entity& entity) {
    entity.RelocateNode();
    entity.GetEntityNode()->SetVisibility(true);
    entity.ShowNoMerge();
}

void LocationState::HideEntityNode(Entity& entity) {
    SceneHierarchyBuilder::Instance().AddUndoCommandNode(entity.GetEntityNode());
    entity.GetEntityNode()->SetVisibility(false);
    entity.HideMe();
}

}  // namespace app
