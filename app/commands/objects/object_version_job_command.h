// Makes an object in the room another version of the same product.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/commands/job_command.h"
#include "engine/object/object.h"

namespace app {

class ObjectEntity;

class ObjectVersionJobCommand final : public IJobCommand {
public:
    ObjectVersionJobCommand(ObjectEntity& object, std::shared_ptr<ObjectJson> version);

    void Execute() override { Become(_version); }
    void Undo() override { Become(_original); }
    void Redo() override { Become(_version); }
    void Destroy() override {}
    std::string Summary() const override;

private:
    void Become(const std::shared_ptr<ObjectJson>& version);

    engine::Ref<ObjectEntity> _object;
    std::shared_ptr<ObjectJson> _original, _version;
};

}  // namespace app
