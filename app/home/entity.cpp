#include "app/home/entity.h"

#include "app/home/entity_component.h"

namespace app {

void Entity::DestroyMe() {
    if (EntityNode) {
        EntityNode->CleanNode();
    } else {
        OnDestroyNodeEntity();
    }
}

void Entity::SetEntityComponent(EntityComponent& component) {
    for (const auto& known : _entityComponents) {
        if (known && known->ClassName() == component.ClassName()) return;
    }
    _entityComponents.push_back(component);
}

void EntityComponent::OnCreated() {
    if (!_entity) _entity = Get<Entity>();
    _entity->SetEntityComponent(*this);
}

}  // namespace app
