// The base of edits that take a part out of a room's outline.
#pragma once

#include "app/commands/job_command.h"
#include "app/rooms/location_state.h"

namespace app {

class ConstructionEntityRemovalJobCommand : public IJobCommand {
public:
    void Execute() override;
    void Undo() override;
    void Redo() override;
    void Destroy() override {}

protected:
    explicit ConstructionEntityRemovalJobCommand(Entity& entity);

    virtual void RemoveEntity() = 0;  // from the outline; hiding the entity comes after it
    static void HideEntity(Entity& entity);

private:
    engine::Ref<Entity> _entity;
    engine::Ref<ILocationBehaviour> _locationBehaviour;
    LocationState _originalLocationState, _locationState;  // before and after
};

}  // namespace app
