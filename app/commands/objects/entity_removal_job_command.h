// Takes an object out of the scene.
#pragma once

#include "app/commands/job_command.h"
#include "engine/object/object.h"

namespace app {

class Entity;

// An object on a wall closes its opening, and opens it again when it comes back.
class EntityRemovalJobCommand : public IJobCommand {
public:
    explicit EntityRemovalJobCommand(Entity& entity) : _entity(entity) {}

    void Execute() override;
    void Undo() override;
    void Redo() override { Execute(); }
    void Destroy() override {}  // it stays parked until the scene is cleared

private:
    engine::Ref<Entity> _entity;
};

}  // namespace app
