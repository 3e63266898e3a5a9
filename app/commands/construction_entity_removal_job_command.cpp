/*
 * Carries out the removal of a part as an edit that can go back and forth. Execute lets the
 * derived class change the outline; Undo and Redo then only switch between two recorded location
 * states and don't call RemoveEntity again.
 */
#include "app/commands/construction_entity_removal_job_command.h"

#include "app/scene/entity.h"
#include "app/ui/bars/bar_events.h"

namespace app {

ConstructionEntityRemovalJobCommand::ConstructionEntityRemovalJobCommand(Entity& entity)
    : _entity(entity),
      _locationBehaviour(entity.GetLocationBehaviour()),
      _originalLocationState(*_locationBehaviour),
      _locationState(_originalLocationState) {}

void ConstructionEntityRemovalJobCommand::HideEntity(Entity& entity) {
    LocationState::HideEntityNode(entity);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

void ConstructionEntityRemovalJobCommand::Execute() {
    RemoveEntity();
    // Recorded after the removal, since Redo returns to exactly this state.
    _locationState = LocationState(*_locationBehaviour);
    HideEntity(*_entity);
}

void ConstructionEntityRemovalJobCommand::Undo() {
    LocationState::ShowEntityNode(*_entity);
    _locationBehaviour->ChangeLocationState(_originalLocationState);
}

void ConstructionEntityRemovalJobCommand::Redo() {
    HideEntity(*_entity);
    _locationBehaviour->ChangeLocationState(_locationState);
}

}  // namespace app
