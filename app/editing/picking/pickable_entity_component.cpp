/*
 * The default answer to a selection: the whole entity is outlined, whichever part of it was hit,
 * and in the plan its buttons are shown first.
 */
#include "app/editing/picking/pickable_entity_component.h"

#include "app/editing/actions/entity_popup_scene_buttons_controller.h"
#include "app/editing/picking/high_light_controller.h"

namespace app {

void DefaultPickableEntityComponent::Pick2D(engine::SceneObject& picked) {
    EntityPopupSceneButtonsController::Instance()->ShowEntityPopup(*_entity);
    PickFunctionalities(picked);
}

void DefaultPickableEntityComponent::PickFunctionalities(engine::SceneObject&) {
    HightLightController::Instance()->ActiveHightLight(_entity->Owner());
}

}  // namespace app
