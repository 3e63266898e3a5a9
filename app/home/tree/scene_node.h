// A node of the scene tree: stands for one entity, or groups others. Its scene object lies below that of its
// group, so hiding a node hides all below it.
#pragma once

#include <memory>
#include <string>

#include "app/home/tree/scene_node_type.h"
#include "engine/object/object.h"

namespace engine {
class SceneObject;
}

namespace app {

class Entity;
class SceneGroupNode;

// Always made with std::make_shared: groups and entities share their nodes.
class SceneNode : public engine::Object, public std::enable_shared_from_this<SceneNode> {
public:
    SceneNode(std::string name, SceneNodeType type) : name(std::move(name)), type(type) {}

    const std::string& GetName() const { return name; }
    SceneNodeType GetNodeType() const { return type; }

    const engine::Ref<Entity>& GetEntity() const { return _entity; }
    const engine::Ref<engine::SceneObject>& GetGameObject() const { return gameObject; }
    const engine::Ref<SceneGroupNode>& GetGroup() const { return group; }  // that holds it
    void SetEntity(Entity& entity);                                        // and its scene object
    void InstantiateNode();  // an empty scene object of its own, for nodes that only group others
    void SetVisibility(bool visible);

    // Takes it out of its group. Its scene object stays until another group adopts the node.
    virtual void DeleteNodeFromHierarchy();
    // Destroys the entity, and everything below it first. Nodes without an entity stay, empty.
    virtual void CleanNode();

private:
    friend class SceneGroupNode;

    std::string name;
    SceneNodeType type;
    engine::Ref<engine::SceneObject> gameObject;
    engine::Ref<Entity> _entity;
    engine::Ref<SceneGroupNode> group;
};

}  // namespace app
