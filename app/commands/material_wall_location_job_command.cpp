#include "app/commands/material_wall_location_job_command.h"

#include "app/scene/shell/wall_entity.h"
#include "app/scene/shell/wall_faces.h"

namespace app {

MaterialWallLocationJobCommand::MaterialWallLocationJobCommand(Material originalMat, Material newMaterial,
                                                               WallEntity& entity)
    : _originalMaterial(std::move(originalMat)),
      _newMaterial(std::move(newMaterial)),
      _wallEntity(entity),
      _activeFace(entity.GetWallFaces().activeFace) {}

void MaterialWallLocationJobCommand::ChangeWallMaterial(const Material& mat) {
    if (_activeFace == 0) {
        _wallEntity->SetNewFrontMaterial(mat);
    } else {
        _wallEntity->SetNewBackMaterial(mat);
    }
}

}  // namespace app
