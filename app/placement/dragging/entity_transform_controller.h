// Drags the selected parts of the building: walls, corners and rooms.
#pragma once

#include "app/editing/scene_pointer.h"
#include "engine/object/singleton.h"

namespace app {

class Entity;
class MovableEntityComponent;

class EntityTransformController final : public engine::Singleton<EntityTransformController>, PointerUser {
public:
    // What can't be dragged is ignored.
    void AddEntitySelected(Entity&) {}
    void ClearEntitySelected(Entity&) {}  // what is being dragged goes back
    void ClearEntitiesSelected() {}
    bool ContainMovableEntity(const MovableEntityComponent*) const { return false; }

private:
    bool TakesPress() override { return false; }
};

}  // namespace app
