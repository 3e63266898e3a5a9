// The base of everything that a design consists of: rooms, walls, corners, floors, ceilings, mouldings and
// placed objects. Others reach an entity's behaviour (dragging, picking, merging) through GetEntityComponent.
#pragma once

#include <memory>
#include <stdexcept>
#include <vector>

#include "app/home/records/records_fwd.h"
#include "app/home/tree/scene_node.h"
#include "engine/math/shapes.h"
#include "engine/object/scene_object.h"

namespace app {

class EntityComponent;
class ILocationBehaviour;

class Entity : public engine::Component {
public:
    // --- The stored record ---
    // What "regenerate" leaves out or makes anew is up to each kind.
    virtual std::shared_ptr<Data> GetData(bool regenerate) = 0;
    virtual void SetData(const std::shared_ptr<Data>& data) = 0;  // a record of another kind counts as none
    virtual std::string GetId() const { return {}; }  // in the catalogue, for what comes from there

    // --- Visibility and life ---
    virtual void HideMe() = 0;  // also takes it off what it is merged with
    virtual void ShowMe() = 0;
    virtual void ShowNoMerge() { ShowMe(); }
    virtual void RelocateNode() {}           // back from being parked: its node goes where it belongs
    virtual void DestroyMe();                // with its node and everything below it
    virtual void OnDestroyNodeEntity() = 0;  // the node is being cleaned: let go of everything

    virtual engine::Bounds GetBounds() = 0;

    // --- Where it belongs ---
    const std::shared_ptr<SceneNode>& GetEntityNode() const { return EntityNode; }
    void SetEntityNode(std::shared_ptr<SceneNode> node) { EntityNode = std::move(node); }
    void InjectLocationBehaviour(const engine::Ref<ILocationBehaviour>& room) { _locationBehaviour = room; }
    const engine::Ref<ILocationBehaviour>& GetLocationBehaviour() const { return _locationBehaviour; }

    // --- Behaviour ---
    // The component of this family, or null. Two of one family are a fault of the template and throw.
    template <class Family>
    Family* GetEntityComponent() const {
        Family* found = nullptr;
        for (const auto& component : _entityComponents) {
            auto* member = dynamic_cast<Family*>(component.Get());
            if (!member) continue;
            if (found) throw std::logic_error("Two components of one family on " + Owner().name);
            found = member;
        }
        return found;
    }
    void SetEntityComponent(EntityComponent& component);  // the first of a class counts

protected:
    Entity() = default;
    Entity(const Entity& original) : Component(original) {}  // a copied template begins anew

    virtual void SetupEntity() = 0;

    std::shared_ptr<Data> m_Data;
    std::shared_ptr<SceneNode> EntityNode;
    engine::Ref<ILocationBehaviour> _locationBehaviour;

private:
    std::vector<engine::Ref<EntityComponent>> _entityComponents;
};

}  // namespace app
