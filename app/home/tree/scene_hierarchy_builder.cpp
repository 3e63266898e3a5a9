/*
 * Creates the tree's root with its three branches and files nodes under them. Build() has to run
 * first, since the other methods use the branches it makes. Adding a node also takes it out of its
 * former group.
 */
#include "app/home/tree/scene_hierarchy_builder.h"

#include "app/home/world_manager.h"

namespace app {

const SceneHierarchy& SceneHierarchyBuilder::Build() {
    auto& root = _sceneHierarchy.rootGroupNode;
    root = std::make_shared<SceneGroupNode>("RootNode", SceneNodeType::Root);
    root->InstantiateNode();
    // The root is in no group, so its object is attached by hand; AddGroup() does this for the
    // branches.
    root->GetGameObject()->SetParent(&WorldManager::Instance()->GetRoot());
    _sceneHierarchy.LocationsRootNode = root->AddGroup<SceneLocationGroupNode>("LocationRootNode");
    _sceneHierarchy.DetachedObjectRootNode = root->AddGroup("SceneObject3dRootNode");
    _sceneHierarchy.UndoCommandsRootNode = root->AddGroup("UndoCommandsRootNode");
    return _sceneHierarchy;
}

void SceneHierarchyBuilder::AddLocationNode(const std::shared_ptr<SceneNode>& room) {
    _sceneHierarchy.LocationsRootNode->AddSceneNode(room);
}

void SceneHierarchyBuilder::AddObject3DNode(const std::shared_ptr<SceneNode>& object) {
    _sceneHierarchy.DetachedObjectRootNode->AddSceneNode(object);
}

void SceneHierarchyBuilder::AddUndoCommandNode(const std::shared_ptr<SceneNode>& node) {
    _sceneHierarchy.UndoCommandsRootNode->AddSceneNode(node);
}

}  // namespace app
