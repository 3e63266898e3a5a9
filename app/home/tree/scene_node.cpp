/*
 * Ties a node to its entity and scene object and undoes this in a fixed order: listeners are
 * warned, the entity is destroyed, then the node leaves its group.
 */
#include "app/home/tree/scene_node.h"

#include "app/core/broker_event_manager.h"
#include "app/home/entity.h"
#include "app/home/tree/scene_group_node.h"
#include "engine/object/scene.h"

namespace app {

void SceneNode::SetEntity(Entity& entity) {
    _entity = entity;
    gameObject = entity.Owner();
}

void SceneNode::InstantiateNode() {
    gameObject = engine::Scene::Create(name);
}

void SceneNode::SetVisibility(bool visible) {
    gameObject->SetActive(visible);
}

void SceneNode::DeleteNodeFromHierarchy() {
    if (!group) return;
    const auto self = shared_from_this();  // the group may have been the last to hold it
    std::erase(group->_children, self);
    group = nullptr;
}

void SceneNode::CleanNode() {
    if (!_entity) return;
    BrokerEventManager::preventDestroyEvent.Raise();
    _entity->OnDestroyNodeEntity();
    // Where the entity's end has already taken the node out, group is null and this leaves the
    // tree as it is.
    DeleteNodeFromHierarchy();
}

}  // namespace app
