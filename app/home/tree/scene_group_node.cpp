#include "app/home/tree/scene_group_node.h"

#include "engine/object/scene_object.h"

namespace app {

void SceneGroupNode::AddSceneNode(const std::shared_ptr<SceneNode>& node) {
    const auto adopted = node;  // it may be the reference that its former group held
    adopted->DeleteNodeFromHierarchy();
    adopted->group = this;
    _children.push_back(adopted);
    adopted->GetGameObject()->SetParent(GetGameObject().Get());
}

void SceneGroupNode::CleanNode() {
    // Entities take other nodes out while they are destroyed.
    const auto cleaned = _children;
    for (const auto& child : cleaned) child->CleanNode();
    _children.clear();
    _unbuilt.clear();
    SceneNode::CleanNode();
}

}  // namespace app
