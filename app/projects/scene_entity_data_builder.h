// Builds the scene of a project from its records.
#pragma once

#include "app/home/records/asset_load_management.h"
#include "app/home/records/records_fwd.h"
#include "engine/time/routine.h"

namespace app {

class SceneEntityDataBuilder {
public:
    // Into an empty scene, over the next frames: first everything it needs is fetched.
    // Resolves when the home stands; then the user hears of what is missing. A project that is still being
    // built is given up.
    engine::Promise<> BuildSceneEntity(std::shared_ptr<SceneEntityData> sceneData);
    void CleanEvents();  // gives it up, such as when memory runs out
    bool IsBuilding() const { return building.IsRunning(); }

private:
    engine::Routine BuildLocation(std::shared_ptr<SceneEntityData> sceneData, engine::Promise<> stands);

    AssetLoadManagement _loadManagement;
    engine::RoutineHandle building, decorating;
};

}  // namespace app
