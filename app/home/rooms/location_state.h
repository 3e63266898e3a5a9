// What the outline of a room was at one moment, to bring it back. It refers to the walls and corners
// themselves: those that an edit removes are parked, not destroyed.
#pragma once

#include "app/home/rooms/location_behaviour.h"
#include "engine/math/vector.h"

namespace app {

class Entity;
class LocationGraph;

class LocationState {
public:
    explicit LocationState(const Location& location);
    explicit LocationState(const ILocationBehaviour& locationBehaviour);
    bool operator==(const LocationState&) const = default;

    // What it has and the other one hasn't.
    LeftEntities Beyond(const LocationState& other) const;

    // Both answer what belonged to the room and no longer does. Neither rebuilds any shape.
    // Only how things hang together and where corners are:
    LeftEntities ChangeLocationState(Location& location) const;
    // Also shows what comes back, parks what leaves, and hands over the objects on walls. Without
    // `needsToRedoVertexList` the room's list of corners stays as it is.
    LeftEntities RollBackState(Location& location, bool needsToRedoVertexList) const;

    static void ShowEntityNode(Entity& entity);
    static void HideEntityNode(Entity& entity);

private:
    struct Entry {
        engine::Ref<WallEntity> wall;
        engine::Ref<VertexEntity> start, end;
        engine::Vector3 startPosition, endPosition;
        bool operator==(const Entry&) const = default;
    };
    void Unlink(LocationGraph& graph) const;
    static void ReAssignValues(const Entry& entry, LocationGraph& graph, bool needsToRedoVertexList);
    void ReAssignAllWallObjects(WallEntity& wall) const;

    std::vector<Entry> _wallsState;  // in sequence
};

}  // namespace app
