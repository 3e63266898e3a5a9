/*
 * Keeps the outline as a chain: each wall points to the next through adjacentWall, and the
 * sequences are read by following it from the first entry of WallList. The lists only tell what
 * belongs to the room, so adding or removing there does not by itself repair the chain.
 */
#include "app/home/rooms/location_graph.h"

#include "app/home/reference_list.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

using engine::Ref;
using engine::Vector3;

void LocationGraph::AddVertex(VertexEntity& vertex) {
    RoomVertexList.push_back(vertex);
}

void LocationGraph::RemoveVertex(const VertexEntity& vertex) {
    std::erase(RoomVertexList, &vertex);
}

void LocationGraph::AddEdge(WallEntity& wall) {
    AddOnce(WallList, wall);
    wall.SetWallLenght();
    // Adding A, B and C in turn links A to B and B to C; C stays without a next wall.
    if (CurrentWall) CurrentWall->adjacentWall = wall;
    CurrentWall = wall;
}

void LocationGraph::RemoveEdge(const WallEntity& wall) {
    std::erase(WallList, &wall);
}

void LocationGraph::SetRootEdge(WallEntity& wall) {
    // Taken out first, so that the wall moves to the front and is not listed twice. The links
    // stay, and sequences now begin at this wall.
    RemoveEdge(wall);
    WallList.insert(WallList.begin(), wall);
}

WallEntity& LocationGraph::RootWall() const {
    return *WallList.at(0);
}

std::vector<Ref<WallEntity>> LocationGraph::GetWallsInSequence() const {
    std::vector<Ref<WallEntity>> walls;
    // Ends only at a wall without a next one; linking the last wall back to the first would make
    // this loop endless.
    for (WallEntity* wall = &RootWall(); wall; wall = wall->adjacentWall.Get()) walls.push_back(*wall);
    return walls;
}

std::vector<Ref<VertexEntity>> LocationGraph::GetVertexInSequence() const {
    std::vector<Ref<VertexEntity>> vertices;
    const auto take = [&](const Ref<VertexEntity>& vertex) {
        if (vertex && vertex->GetEntityNode()) AddOnce(vertices, vertex);
    };
    take(RootWall().m_startVertex);
    // In a closed room the last wall ends at the first corner, which AddOnce does not take again:
    // four walls give four corners.
    for (const auto& wall : GetWallsInSequence()) take(wall->m_endVertex);
    return vertices;
}

std::vector<Vector3> LocationGraph::GetVerticesPositionInSequence() const {
    std::vector<Vector3> positions;
    for (const auto& vertex : GetVertexInSequence()) positions.push_back(vertex->GetPosition());
    return positions;
}

std::vector<Vector3> LocationGraph::GetVerticesFromInsideInSequence() const {
    std::vector<Vector3> positions;
    for (const auto& vertex : GetVertexInSequence())
        positions.push_back(vertex->GetRoomInsideVertexPosition());
    return positions;
}

}  // namespace app
