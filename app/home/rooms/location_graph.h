// The outline of a room: its walls and corners, and how they follow one another.
#pragma once

#include <vector>

#include "engine/math/vector.h"
#include "engine/object/object.h"

namespace app {

class VertexEntity;
class WallEntity;

// A closed outline runs clockwise seen from above. Each wall knows the next one; the last knows none and ends
// where the first begins.
class LocationGraph {
public:
    // In the order in which they came, which division and removal of walls make another than the outline's.
    // The first wall is the outline's first.
    std::vector<engine::Ref<WallEntity>> WallList;
    std::vector<engine::Ref<VertexEntity>> RoomVertexList;
    engine::Ref<WallEntity> CurrentWall;  // the next wall follows this one; none: the outline is complete

    void AddVertex(VertexEntity& vertex);
    void RemoveVertex(const VertexEntity& vertex);
    void AddEdge(WallEntity& wall);           // behind the current wall, and makes it the current one
    void RemoveEdge(const WallEntity& wall);  // its neighbours stay as they are
    void SetRootEdge(WallEntity& wall);

    // Throws when there is none, as all questions for sequences do.
    WallEntity& RootWall() const;
    std::vector<engine::Ref<WallEntity>> GetWallsInSequence() const;
    std::vector<engine::Ref<VertexEntity>> GetVertexInSequence() const;
    std::vector<engine::Vector3> GetVerticesPositionInSequence() const;
    std::vector<engine::Vector3> GetVerticesFromInsideInSequence() const;  // where the inner faces meet
};

}  // namespace app
