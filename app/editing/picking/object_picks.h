// What selecting a placed object shows and opens: its inspector, its distances, its lamp.
#pragma once

#include "app/editing/picking/pickable_entity_component.h"

namespace app {

class LightController;

class ObjectPickableEntityComponent final : public DefaultPickableEntityComponent {
public:
    void Pick2D(engine::SceneObject& picked) override;
    void Pick3D(engine::SceneObject& picked) override;

protected:
    void PickFunctionalities(engine::SceneObject& picked) override;
};

class WallObjectPickableEntityComponent final : public DefaultPickableEntityComponent {
public:
    void Pick2D(engine::SceneObject& picked) override;
    void Pick3D(engine::SceneObject& picked) override;

protected:
    void PickFunctionalities(engine::SceneObject& picked) override;
};

// The options of a lamp wait for its light. Those of another object aren't disturbed.
void OfferLampIfSelected(engine::Ref<LightController> light);

}  // namespace app
