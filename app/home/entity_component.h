// The base of what an entity can do: be merged, dragged, picked, offer buttons. Lives on the entity's object.
#pragma once

#include "app/home/entity.h"

namespace app {

class EntityComponent : public engine::Component {
public:
    // Classes that override this call it first.
    void OnCreated() override;
    const engine::Ref<Entity>& GetEntityAttached() const { return _entity; }

protected:
    engine::Ref<Entity> _entity;  // named by the template, or else the one on the same object
};

}  // namespace app
