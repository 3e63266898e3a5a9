/*
 * Builds a box with its record's dimensions on a wall, with position, rotation and wall taken from
 * the stored place. The wall is passed by reference, so the place must hold one.
 */
#include "app/commands/objects/wall_object_3d_vexa_installation_job_command.h"

#include "app/catalogue/records/object_vexa.h"
#include "app/home/objects/vexa_wall_cube_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

Entity& WallObject3dVexaInstallationJobCommand::InstantiateAndPlaceEntity() {
    return GenerateWallCubeAction{.dimensions = _vexaData->info.dimensions,
                                  .positionInWall = _place.position,
                                  .finalRotation = _place.rotation,
                                  .wallToBeAttached = *_place.wall,
                                  .vexaData = _vexaData}
        .GenerateShape();
}

}  // namespace app
