// Puts a box of the user's own size onto a wall.
#pragma once

#include "app/commands/objects/entity_installation_job_command.h"
#include "app/commands/objects/wall_object_3d_transformation_job_command.h"

namespace app {

struct ObjectVexa;

class WallObject3dVexaInstallationJobCommand final : public EntityInstallationJobCommand {
public:
    WallObject3dVexaInstallationJobCommand(WallPlace place, std::shared_ptr<ObjectVexa> vexaData)
        : _place(std::move(place)), _vexaData(std::move(vexaData)) {}

private:
    Entity& InstantiateAndPlaceEntity() override;

    WallPlace _place;
    std::shared_ptr<ObjectVexa> _vexaData;
};

}  // namespace app
