// Puts a product onto a wall; a door or window opens it.
#pragma once

#include "app/commands/objects/entity_installation_job_command.h"
#include "app/commands/objects/wall_object_3d_transformation_job_command.h"

namespace app {

// What hangs on the wall has its place on the face, the others in the wall's middle.
class WallObject3dInstallationJobCommand final : public ProductInstallationJobCommand {
public:
    WallObject3dInstallationJobCommand(WallPlace place, std::shared_ptr<ObjectJson> selectedObjectJson)
        : ProductInstallationJobCommand(std::move(selectedObjectJson)), _place(std::move(place)) {}

private:
    Entity& InstantiateAndPlaceEntity() override;

    WallPlace _place;
};

}  // namespace app
