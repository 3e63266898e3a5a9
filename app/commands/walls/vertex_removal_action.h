// Whether a corner can go, and how it goes. One of several rooms goes in all of them or in none.
#pragma once

#include "app/home/rooms/location_behaviour.h"

namespace app {

class VertexRemovalAction {
public:
    explicit VertexRemovalAction(VertexEntity& vertex) : _vertexEntity(vertex) {}

    // The walls that meet there look alike, are shown and as high as the rooms, and four corners remain.
    bool CheckVisibility() const;
    bool CheckVertexPosition() const;  // the walls are in line
    bool KeepsRoomsSound() const;      // the new wall crosses and covers no other, and no rooms overlap
    void RemoveEntity();               // as an edit
    void RemoveEntitiesImmediate();    // not as an edit

    // --- Of its own room alone ---
    bool IsRemovableVertexWithoutRestrictions() const;  // four corners remain
    void RemoveEntityImmediate();                       // not as an edit

    // The corner, then those of other rooms at its place.
    static std::vector<engine::Ref<VertexEntity>> WithMerged(VertexEntity& vertex);
    static bool AreInLine(const VertexEntity& vertex);  // the walls that meet there

private:
    engine::Ref<VertexEntity> _vertexEntity;
};

bool HasLinearWalls(const ILocationBehaviour& room);  // that can be joined
// Removes a room's corners between walls in line, but none of the pivot wall, if there is one. Not an edit.
void JoinLocationLinearWalls(const ILocationBehaviour& room, WallEntity* pivotWall = nullptr);

}  // namespace app
