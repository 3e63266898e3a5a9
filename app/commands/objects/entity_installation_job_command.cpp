/*
 * Makes an object once, then hides and shows that same one, so that references to it outlast undo
 * and redo. Undo notes the group before it hides the object, and Redo uses this to put it back
 * into the same room. For products, a check of the memory comes before and events come after.
 */
#include "app/commands/objects/entity_installation_job_command.h"

#include "app/catalogue/assets/memory_usage.h"
#include "app/catalogue/records/object_json.h"
#include "app/commands/objects/object_name.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/objects/object_entity.h"
#include "app/home/rooms/location_state.h"
#include "app/home/scene_events.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/ui/events/bar_events.h"

namespace app {

// --- Any object ---

void EntityInstallationJobCommand::Execute() {
    _entity = InstantiateAndPlaceEntity();
}

void EntityInstallationJobCommand::Undo() {
    // Set even if the object is gone, since Destroy and Summary go by it.
    isUndone = true;
    if (!_entity) return;
    _group = _entity->GetEntityNode()->GetGroup();
    LocationState::HideEntityNode(*_entity);
}

void EntityInstallationJobCommand::Redo() {
    isUndone = false;
    if (!_entity) return;
    LocationState::ShowEntityNode(*_entity);
    // Right within a wall, it would find either room.
    if (_group) _group->AddSceneNode(_entity->GetEntityNode());
}

void EntityInstallationJobCommand::Destroy() {
    // An object that isn't undone belongs to the home and outlives its command.
    if (isUndone && _entity) _entity->DestroyMe();
}

std::string EntityInstallationJobCommand::Summary() const {
    const auto* object = dynamic_cast<const ObjectEntity*>(_entity.Get());
    if (!object) return "";
    const auto& outside = SceneHierarchyBuilder::Instance().GetHierarchy().DetachedObjectRootNode;
    // Hidden, the object is judged by the group noted in Undo, so that its text stays the same
    // before and after undoing.
    const engine::Ref<SceneGroupNode> group = isUndone ? _group : _entity->GetEntityNode()->GetGroup();
    const std::string added = group.Get() == outside.get()  // where neither cart nor budget count it
                                  ? Localized("JOB_17", "Añadido fuera de las habitaciones")
                                  : Localized("JOB_04", "Añadido");
    return added + ": " + NameOf(*object);
}

// --- Products ---

bool ProductInstallationJobCommand::MayBegin() {
    const bool isThereMemory = MemoryUsage::Instance().IsThereAvailableMemory();
    if (!isThereMemory) MemoryUsage::Instance().ShowMemoryUsagePopup({}, false);
    return isThereMemory;
}

void ProductInstallationJobCommand::Execute() {
    EntityInstallationJobCommand::Execute();
    // Sent once the object is placed, so that listeners can already find it in the scene.
    SceneEvents::Trigger_ProductAdded(*_selectedObjectJson);
    if (_selectedObjectJson->IsForSale()) UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
