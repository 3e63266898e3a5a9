// Deletes a stored project for good.
#pragma once

#include "app/projects/project_scene_loader.h"

namespace app {

// Its picture goes first. Rejected when the project is still there, with a reason for the user.
engine::Promise<> DeleteStoredProject(const SceneRecord& project);

}  // namespace app
