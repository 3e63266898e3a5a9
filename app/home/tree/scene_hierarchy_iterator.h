// Asks the scene tree: every room, and what all rooms have, nested rooms included. What is parked for undo is
// in no answer but its own.
#pragma once

#include "app/home/tree/scene_location_node.h"

namespace app {

struct SceneHierarchy;

class SceneHierarchyIterator {
public:
    explicit SceneHierarchyIterator(const SceneHierarchy& hierarchy) : _sceneHierarchy(hierarchy) {}

    // Each room comes before the rooms inside it; other entities come room by room in this order.
    EntityWalk<Location> GetLocations() const;
    int GetLocationCount() const { return GetLocations().Count(); }
    // The room itself, then every room inside it.
    std::vector<engine::Ref<Location>> GetNestedLocations(Location& room) const;

    EntityWalk<WallEntity> GetWalls() const;
    int GetWallsCount() const { return GetWalls().Count(); }
    EntityWalk<VertexEntity> GetVertices() const;

    EntityWalk<Object3dEntity> GetAssets() const;                  // catalogue objects on floors
    EntityWalk<ObjectEntity> GetAllFloorAssets() const;            // and boxes of the user's own size
    EntityWalk<WallObject3dEntity> GetWallObject3dAssets() const;  // catalogue objects on walls
    EntityWalk<ObjectEntity> GetAllWallAssets() const;             // and boxes there

    EntityWalk<ObjectEntity> GetAllFloorAssetsWithoutLocation() const;  // on no room's floor
    EntityWalk<Entity> GetUndoObjectEntities() const;                   // parked, in that order

    void CleanSceneHierarchy();  // destroys everything; the tree is ready for the next project

private:
    const SceneHierarchy& _sceneHierarchy;
};

}  // namespace app
