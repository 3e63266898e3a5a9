#include "app/commands/objects/entity_installation_job_command.h"

#include "app/catalogue/assets/memory_usage.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/entity.h"
#include "app/home/rooms/location_state.h"
#include "app/home/scene_events.h"
#include "app/ui/events/bar_events.h"

namespace app {

// --- Any object ---

void EntityInstallationJobCommand::Place() {
    _entity = InstantiateAndPlaceEntity();
}

void EntityInstallationJobCommand::Undo() {
    isUndone = true;
    if (_entity) LocationState::HideEntityNode(*_entity);
}

void EntityInstallationJobCommand::Redo() {
    isUndone = false;
    _entity ? LocationState::ShowEntityNode(*_entity) : Place();
}

void EntityInstallationJobCommand::Destroy() {
    if (isUndone && _entity) _entity->DestroyMe();
}

// --- Products ---

void ProductInstallationJobCommand::Place() {
    if (!MemoryUsage::Instance().IsThereAvailableMemory())
        return MemoryUsage::Instance().ShowMemoryUsagePopup({}, false);
    EntityInstallationJobCommand::Place();
    SceneEvents::Trigger_ProductAdded(*_selectedObjectJson);
    if (_selectedObjectJson->IsForSale()) UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
