// Puts a box of the user's own size onto a floor or under a ceiling.
#pragma once

#include "app/commands/objects/entity_installation_job_command.h"
#include "engine/math/vector.h"

namespace app {

struct ObjectVexa;

class Object3dVexaInstallationJobCommand final : public EntityInstallationJobCommand {
public:
    Object3dVexaInstallationJobCommand(engine::Vector3 position, std::shared_ptr<ObjectVexa> vexaData)
        : _position(position), _vexaData(std::move(vexaData)) {}

private:
    Entity& InstantiateAndPlaceEntity() override;

    engine::Vector3 _position;
    std::shared_ptr<ObjectVexa> _vexaData;
};

}  // namespace app
