/*
 * Builds a box with its record's dimensions at the stored position. A type with "techo" anywhere
 * in it makes a ceiling box; "cubo suelo" doesn't.
 */
#include "app/commands/objects/object_3d_vexa_installation_job_command.h"

#include "app/catalogue/records/object_vexa.h"
#include "app/home/objects/vexa_cube_entity.h"

namespace app {

Entity& Object3dVexaInstallationJobCommand::InstantiateAndPlaceEntity() {
    return GenerateCubeAction{.dimensions = _vexaData->info.dimensions,
                              .startPosition = _position,
                              .vexaData = _vexaData,
                              .isCeilingCube = _vexaData->type.find("techo") != std::string::npos}
        .GenerateShape();
}

}  // namespace app
