/*
 * Answers questions about the tree with walks that start at one of its three branches. One
 * function decides which groups a walk enters, another which entities it yields. Walks are
 * evaluated while they are iterated; only GetNestedLocations() returns a finished list.
 */
#include "app/home/tree/scene_hierarchy_iterator.h"

#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/home/tree/scene_picks.h"

namespace app {

EntityWalk<Location> SceneHierarchyIterator::GetLocations() const {
    return {_sceneHierarchy.LocationsRootNode, EntersRooms, Pick<Location>};
}

std::vector<engine::Ref<Location>> SceneHierarchyIterator::GetNestedLocations(Location& room) const {
    // The walk below covers only what lies inside the room, so the room itself is put in first.
    std::vector<engine::Ref<Location>> rooms{room};
    for (Location& nested : room._sceneLocationNode->NestedLocations()) rooms.push_back(nested);
    return rooms;
}

EntityWalk<WallEntity> SceneHierarchyIterator::GetWalls() const {
    return {_sceneHierarchy.LocationsRootNode, EntersRoomsAnd<SceneWallGroupNode>, Pick<WallEntity>};
}

EntityWalk<VertexEntity> SceneHierarchyIterator::GetVertices() const {
    return {_sceneHierarchy.LocationsRootNode, EntersRoomsAnd<SceneVertexGroupNode>, Pick<VertexEntity>};
}

EntityWalk<Object3dEntity> SceneHierarchyIterator::GetAssets() const {
    return {_sceneHierarchy.LocationsRootNode, EntersRoomsAnd<SceneFloorObject3dGroupNode>,
            Pick<Object3dEntity>};
}

EntityWalk<ObjectEntity> SceneHierarchyIterator::GetAllFloorAssets() const {
    // Enters the same groups as GetAssets(), but picks the more general type, so it yields more.
    return {_sceneHierarchy.LocationsRootNode, EntersRoomsAnd<SceneFloorObject3dGroupNode>,
            Pick<ObjectEntity>};
}

EntityWalk<WallObject3dEntity> SceneHierarchyIterator::GetWallObject3dAssets() const {
    return {_sceneHierarchy.LocationsRootNode, EntersRoomsAnd<SceneWallObject3dGroupNode>,
            Pick<WallObject3dEntity>};
}

EntityWalk<ObjectEntity> SceneHierarchyIterator::GetAllWallAssets() const {
    return {_sceneHierarchy.LocationsRootNode, EntersRoomsAnd<SceneWallObject3dGroupNode>,
            Pick<ObjectEntity>};
}

EntityWalk<ObjectEntity> SceneHierarchyIterator::GetAllFloorAssetsWithoutLocation() const {
    return {_sceneHierarchy.DetachedObjectRootNode, nullptr, Pick<ObjectEntity>};
}

EntityWalk<Entity> SceneHierarchyIterator::GetUndoObjectEntities() const {
    // With no function for entering groups, the walk stays on the first level: a parked room is
    // reported once, without its walls.
    return {_sceneHierarchy.UndoCommandsRootNode, nullptr, Pick<Entity>};
}

void SceneHierarchyIterator::CleanSceneHierarchy() {
    // The branches are emptied one by one and the root is left alone, so the hierarchy's pointers
    // remain usable.
    _sceneHierarchy.LocationsRootNode->CleanNode();
    _sceneHierarchy.DetachedObjectRootNode->CleanNode();
    _sceneHierarchy.UndoCommandsRootNode->CleanNode();
}

}  // namespace app
