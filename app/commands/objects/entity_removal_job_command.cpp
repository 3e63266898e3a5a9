/*
 * Removes an object by hiding it and letting down what stood on it, and undoes both. Execute
 * announces the removal of a product and leaves the work to Redo, which therefore doesn't announce
 * it again.
 */
#include "app/commands/objects/entity_removal_job_command.h"

#include "app/commands/objects/object_name.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/rooms/location_state.h"
#include "app/home/scene_events.h"
#include "app/home/tree/scene_group_node.h"
#include "app/ui/events/bar_events.h"

namespace app {

void EntityRemovalJobCommand::Execute() {
    if (const auto* product = dynamic_cast<const Object3dEntity*>(_entity.Get()))
        SceneEvents::Trigger_ProductRemoved(*product->m_objectJson);
    Redo();
}

void EntityRemovalJobCommand::Redo() {
    // Noted anew each time, while the object still stands under its load and is in its group.
    // ComeDown follows the hiding, or the load could land on the object again.
    _carried.emplace(*_entity);
    _group = _entity->GetEntityNode()->GetGroup();
    LocationState::HideEntityNode(*_entity);
    _carried->ComeDown();
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

void EntityRemovalJobCommand::Undo() {
    LocationState::ShowEntityNode(*_entity);
    if (_group) _group->AddSceneNode(_entity->GetEntityNode());
    _carried->GoBack();
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

std::string EntityRemovalJobCommand::Summary() const {
    return Localized("JOB_05", "Quitado") + ": " + NameOf(*_entity);
}

}  // namespace app
