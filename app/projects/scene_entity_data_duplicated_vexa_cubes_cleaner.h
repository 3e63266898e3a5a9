// Some projects hold a box of the user's own size several times in the same place.
#pragma once

#include "app/home/records/records_fwd.h"

namespace app {

class SceneEntityData_DuplicatedVexaCubes_Cleaner {
public:
    static void CleanDuplicatedSceneEntityData(SceneEntityData& sceneData);  // keeps the first of each
};

}  // namespace app
