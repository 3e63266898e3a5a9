// Puts a product onto a floor, under a ceiling or onto other furniture.
#pragma once

#include "app/commands/objects/entity_installation_job_command.h"
#include "engine/math/vector.h"

namespace app {

class Object3dInstallationJobCommand final : public ProductInstallationJobCommand {
public:
    Object3dInstallationJobCommand(engine::Vector3 position, std::shared_ptr<ObjectJson> selectedObjectJson)
        : ProductInstallationJobCommand(std::move(selectedObjectJson)), _position(position) {}

private:
    Entity& InstantiateAndPlaceEntity() override;

    engine::Vector3 _position;
};

}  // namespace app
