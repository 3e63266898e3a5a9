#include "app/commands/objects/entity_removal_job_command.h"

#include "app/rooms/location_state.h"
#include "app/scene/entity.h"
#include "app/ui/bars/bar_events.h"

namespace app {

void EntityRemovalJobCommand::Execute() {
    LocationState::HideEntityNode(*_entity);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

void EntityRemovalJobCommand::Undo() {
    LocationState::ShowEntityNode(*_entity);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
