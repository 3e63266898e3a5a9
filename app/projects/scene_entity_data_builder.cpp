#include "app/projects/scene_entity_data_builder.h"

#include "app/commands/location_installation_job_command.h"
#include "app/core/ui_events.h"
#include "app/core/world_manager.h"
#include "app/projects/scene_entity_data.h"
#include "app/scene/object_3d_entity_builder.h"
#include "app/scene/object_vexa_3d_entity_builder.h"
#include "app/view/directional_light_controller.h"

namespace app {

static constexpr size_t OBJECTS_PER_FRAME = 10;

void SceneEntityDataBuilder::BuildSceneEntity(std::shared_ptr<SceneEntityData> sceneData) {
    CleanEvents();
    _loadManagement.ResetAssetLoading();
    AssetLoadManagement::ResetMemorySlots();
    _loadManagement.SetAssetMaterialData(sceneData->locationData);
    _loadManagement.SetAssetMaterialData(sceneData->object3dDataDetached);
    WorldManager::Instance()->m_dirLightController->ConfigureDirectionalLight(sceneData->directionalLightData);
    building = engine::Routines::Start(BuildLocation(std::move(sceneData)));
}

void SceneEntityDataBuilder::CleanEvents() {
    _loadManagement.CleanCallbacks();
    building.Stop();
}

engine::Routine SceneEntityDataBuilder::BuildLocation(std::shared_ptr<SceneEntityData> sceneData) {
    co_await _loadManagement.LoadMaterialData();
    _loadManagement.ResetAssetLoading();
    sceneData->CleanLocationData();
    LocationInstallationJobCommand::Execute(sceneData->locationData);
    for (const auto& box : sceneData->vexaCubeDataDetached) ObjectVexa3dEntityBuilder().InstantiateFromData(box);
    co_await Decorate(sceneData->object3dDataDetached);
}

engine::Routine SceneEntityDataBuilder::Decorate(std::vector<std::shared_ptr<Object3dData>> objects) {
    for (size_t i = 0; i < objects.size(); ++i) {
        if (i % OBJECTS_PER_FRAME == 0) co_await engine::NextFrame();
        Object3dEntityBuilder().InstantiateObject3dFromData(objects[i]);
    }
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
