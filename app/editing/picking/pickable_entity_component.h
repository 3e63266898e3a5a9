// What selecting an entity means in each view. PickerMode calls it with the part of the entity that was hit.
#pragma once

#include "app/home/entity_component.h"

namespace app {

class PickableEntityComponent : public EntityComponent {
public:
    // In the plan, in the view around and in the walk.
    virtual void Pick2D(engine::SceneObject& picked) = 0;
    virtual void UnPick2D(engine::SceneObject&) {}
    virtual void Pick3D(engine::SceneObject& picked) = 0;
    virtual void UnPick3D(engine::SceneObject&) {}
    virtual void PickWalkMode(engine::SceneObject&) {}
    virtual void UnPickWalkMode(engine::SceneObject&) {}
};

// The same in every view, with the buttons beside it in the plan.
class DefaultPickableEntityComponent : public PickableEntityComponent {
public:
    void Pick2D(engine::SceneObject& picked) override;
    void Pick3D(engine::SceneObject& picked) override { PickFunctionalities(picked); }
    void PickWalkMode(engine::SceneObject& picked) override { PickFunctionalities(picked); }

protected:
    virtual void PickFunctionalities(engine::SceneObject& picked);
};

}  // namespace app
