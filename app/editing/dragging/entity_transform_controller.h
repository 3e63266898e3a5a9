// Drags the selected parts of the building in the plan: walls, corners and rooms.
#pragma once

#include "app/ui/pointer/scene_pointer.h"
#include "engine/object/singleton.h"

namespace app {

class Entity;
class MovableEntityComponent;

class EntityTransformController final : public engine::Singleton<EntityTransformController>, PointerUser {
public:
    // What can't be dragged is ignored.
    void AddEntitySelected(Entity& entity);
    void ClearEntitySelected(Entity& entity);  // what is being dragged goes back
    void ClearEntitiesSelected();
    bool HasDragged() const { return hasDragged; }  // so nobody has to tell the user how
    bool ContainMovableEntity(const MovableEntityComponent* component) const;

    void OnCreated() override;

private:
    bool TakesPress() override;
    void StartDrag() override;
    void Drag() override;
    void EndDrag() override;
    void CancelDrag() override;
    void ShowSelectionAgain();

    std::vector<engine::Ref<MovableEntityComponent>> _entities;  // in the order in which they were selected
    engine::Ref<MovableEntityComponent> _pressed;  // the first under the finger: its peers come along with it
    engine::Ref<MovableEntityComponent> _dragged;
    engine::Vector3 _originalPressDownPosition;
    bool hasDragged = false;
};

}  // namespace app
