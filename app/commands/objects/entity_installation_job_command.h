// Puts a new object into the scene. The kinds of objects only say how theirs is made.
#pragma once

#include <memory>

#include "app/commands/job_command.h"
#include "engine/object/object.h"

namespace app {

class Entity;
class SceneGroupNode;
struct ObjectJson;

// Undone, the object is parked, also when its model is still on its way: other edits may know it.
class EntityInstallationJobCommand : public IJobCommand {
public:
    void Execute() override;
    void Undo() override;
    void Redo() override;
    void Destroy() override;
    std::string Summary() const override;
    Entity* Placed() const { return _entity.Get(); }  // null until it has been executed

protected:
    virtual Entity& InstantiateAndPlaceEntity() = 0;

private:
    engine::Ref<Entity> _entity;
    engine::Ref<SceneGroupNode> _group;  // that it was in when it was undone
    bool isUndone = false;
};

// The same for products of the catalogue, which take memory.
class ProductInstallationJobCommand : public EntityInstallationJobCommand {
public:
    bool MayBegin() override;  // while there is some left
    void Execute() override;

protected:
    explicit ProductInstallationJobCommand(std::shared_ptr<ObjectJson> selectedObjectJson)
        : _selectedObjectJson(std::move(selectedObjectJson)) {}

    std::shared_ptr<ObjectJson> _selectedObjectJson;
};

}  // namespace app
