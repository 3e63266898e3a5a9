// Owns the scene tree and puts nodes into it. WorldManager's hierarchyIterator answers what is there.
#pragma once

#include "app/core/service.h"
#include "app/home/tree/scene_location_node.h"

namespace app {

// The tree's root and its branches. They live for the whole run.
struct SceneHierarchy {
    std::shared_ptr<SceneGroupNode> rootGroupNode;
    std::shared_ptr<SceneLocationGroupNode> LocationsRootNode;  // the rooms that lie in no other room
    std::shared_ptr<SceneGroupNode> DetachedObjectRootNode;     // placed objects on no room's floor
    std::shared_ptr<SceneGroupNode> UndoCommandsRootNode;       // what undo may bring back
};

class SceneHierarchyBuilder : public Service<SceneHierarchyBuilder> {
public:
    // Makes the tree below the world root, before anything is inserted.
    const SceneHierarchy& Build();
    const SceneHierarchy& GetHierarchy() const { return _sceneHierarchy; }

    void AddLocationNode(const std::shared_ptr<SceneNode>& room);
    void AddObject3DNode(const std::shared_ptr<SceneNode>& object);
    // Parks the node, with all below it. The caller hides the entity; its RelocateNode() brings it back.
    void AddUndoCommandNode(const std::shared_ptr<SceneNode>& node);

private:
    SceneHierarchy _sceneHierarchy;
};

}  // namespace app
