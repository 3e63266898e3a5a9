// The node of a room: its content in seven groups, the rooms inside it being the last. Placed objects have
// such a node too, without the groups.
#pragma once

#include "app/home/tree/entity_walk.h"

namespace app {

class Location;
class Object3dEntity;
class ObjectEntity;
class VertexEntity;
class VexaCubeEntity;
class WallEntity;
class WallObject3dEntity;

class SceneLocationNode : public SceneGroupNode {
public:
    using SceneGroupNode::SceneGroupNode;

    void CreateLocationStructure();  // once, for a room

    // Each moves the node to the end of its group.
    void CreateWallNode(const std::shared_ptr<SceneNode>& wall) { wallGroupNode->AddSceneNode(wall); }
    void CreateVertexNode(const std::shared_ptr<SceneNode>& vertex) { vertexGroupNode->AddSceneNode(vertex); }
    void CreateFloorNode(const std::shared_ptr<SceneNode>& floor) { floorGroupNode->AddSceneNode(floor); }
    void CreateCeilingNode(const std::shared_ptr<SceneNode>& ceiling) {
        ceilingGroupNode->AddSceneNode(ceiling);
    }
    void AddObjectNodeToFloor(const std::shared_ptr<SceneNode>& object) {
        floorObjectGroupNode->AddSceneNode(object);
    }
    void AddObjectNodeToWall(const std::shared_ptr<SceneNode>& object) {
        wallObjectGroupNode->AddSceneNode(object);
    }
    void AddNestedLocation(const std::shared_ptr<SceneNode>& room) {
        _nestedLocationGroup->AddSceneNode(room);
    }

    // The room around this one; null when there is none. Set it after the room has taken this node.
    void AddParentLocationNode(const std::shared_ptr<SceneLocationNode>& room) { _locationParentNode = room; }
    std::shared_ptr<SceneLocationNode> GetParentLocationNode() const { return _locationParentNode.lock(); }
    void DeleteNodeFromHierarchy() override;

    // Destroys the rooms inside this one, then its content, then the room itself.
    void RemoveSceneLocationNode();

    // --- What this room has itself ---
    EntityWalk<WallEntity> Walls() const;
    EntityWalk<VertexEntity> Vertices() const;
    EntityWalk<Object3dEntity> Objects3D() const;                // catalogue objects on the floor
    EntityWalk<VexaCubeEntity> GetOnlyVexaFloorObjects() const;  // boxes of the user's own size there
    EntityWalk<ObjectEntity> AllTypesOfFloorObjects() const;     // both
    EntityWalk<WallObject3dEntity> WallObjects3D() const;        // catalogue objects on walls
    EntityWalk<ObjectEntity> AllTypesOfWallObjects() const;      // and boxes there

    EntityWalk<Location> NestedLocations() const;  // each before the rooms inside it
    EntityWalk<Location> NestedLocationsOnlySons() const;

private:
    std::shared_ptr<SceneGroupNode> wallGroupNode, vertexGroupNode, floorGroupNode, ceilingGroupNode,
        floorObjectGroupNode, wallObjectGroupNode, _nestedLocationGroup;
    std::weak_ptr<SceneLocationNode> _locationParentNode;
};

}  // namespace app
