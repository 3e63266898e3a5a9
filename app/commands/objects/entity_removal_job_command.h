// Takes an object out of the scene.
#pragma once

#include <optional>

#include "app/commands/job_command.h"
#include "app/commands/objects/carried_objects.h"

namespace app {

class SceneGroupNode;

// What stood on it comes down. An object on a wall closes its opening, and opens it again when it comes back.
class EntityRemovalJobCommand : public IJobCommand {
public:
    explicit EntityRemovalJobCommand(ObjectEntity& entity) : _entity(entity) {}

    void Execute() override;
    void Undo() override;
    void Redo() override;
    void Destroy() override {}  // it stays parked until the scene is cleared
    std::string Summary() const override;

private:
    engine::Ref<ObjectEntity> _entity;
    engine::Ref<SceneGroupNode> _group;  // which a stored home may have given it
    std::optional<CarriedObjects> _carried;
};

}  // namespace app
