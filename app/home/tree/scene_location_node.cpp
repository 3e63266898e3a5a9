/*
 * Builds the groups of a room's node, lists what lies in them and takes the room down again.
 * CreateLocationStructure() makes the groups into which the header's add methods file their nodes.
 * Each walk reads one of these groups: the group says where to look, Pick which kind of entity
 * counts. A box on the floor is therefore found both by the walk for boxes and by the one for all
 * floor objects.
 */
#include "app/home/tree/scene_location_node.h"

#include "app/home/tree/scene_picks.h"

namespace app {

void SceneLocationNode::CreateLocationStructure() {
    wallGroupNode = AddGroup<SceneWallGroupNode>("Wall Group Node");
    vertexGroupNode = AddGroup<SceneVertexGroupNode>("Vertex Group Node");
    floorGroupNode = AddGroup("Floor Group Node");
    ceilingGroupNode = AddGroup("Ceiling Group Node");
    floorObjectGroupNode = AddGroup<SceneFloorObject3dGroupNode>("FloorObject Group Node");
    wallObjectGroupNode = AddGroup<SceneWallObject3dGroupNode>("WallObject Group Node");
    _nestedLocationGroup = AddGroup<SceneLocationGroupNode>("Nested Location Group");
}

// Leaving the group also ends the tie to the room around it, so GetParentLocationNode() gives null
// until a new one is set.
void SceneLocationNode::DeleteNodeFromHierarchy() {
    SceneGroupNode::DeleteNodeFromHierarchy();
    _locationParentNode.reset();
}

void SceneLocationNode::RemoveSceneLocationNode() {
    // The group may hold the last reference; without this one the node could be gone before
    // CleanNode() runs.
    const auto self = shared_from_this();
    // Null for placed objects, whose nodes have no groups.
    if (_nestedLocationGroup) _nestedLocationGroup->CleanNode();
    DeleteNodeFromHierarchy();
    CleanNode();
}

EntityWalk<WallEntity> SceneLocationNode::Walls() const {
    return {wallGroupNode, nullptr, Pick<WallEntity>};
}
EntityWalk<VertexEntity> SceneLocationNode::Vertices() const {
    return {vertexGroupNode, nullptr, Pick<VertexEntity>};
}
EntityWalk<Object3dEntity> SceneLocationNode::Objects3D() const {
    return {floorObjectGroupNode, nullptr, Pick<Object3dEntity>};
}
EntityWalk<VexaCubeEntity> SceneLocationNode::GetOnlyVexaFloorObjects() const {
    return {floorObjectGroupNode, nullptr, Pick<VexaCubeEntity>};
}
EntityWalk<ObjectEntity> SceneLocationNode::AllTypesOfFloorObjects() const {
    return {floorObjectGroupNode, nullptr, Pick<ObjectEntity>};
}
EntityWalk<WallObject3dEntity> SceneLocationNode::WallObjects3D() const {
    return {wallObjectGroupNode, nullptr, Pick<WallObject3dEntity>};
}
EntityWalk<ObjectEntity> SceneLocationNode::AllTypesOfWallObjects() const {
    return {wallObjectGroupNode, nullptr, Pick<ObjectEntity>};
}
EntityWalk<Location> SceneLocationNode::NestedLocations() const {
    // Going through rooms and their nested groups finds rooms at any depth; the method below stops
    // at the first level.
    return {_nestedLocationGroup, EntersRooms, Pick<Location>};
}
EntityWalk<Location> SceneLocationNode::NestedLocationsOnlySons() const {
    return {_nestedLocationGroup, nullptr, Pick<Location>};
}

}  // namespace app
