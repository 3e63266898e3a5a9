#include "app/projects/scene_entity_data_builder.h"

#include "app/catalogue/asset_resource_handler.h"
#include "app/commands/location_installation_job_command.h"
#include "app/core/localization_helper.h"
#include "app/core/location_keys.h"
#include "app/core/ui_events.h"
#include "app/core/world_manager.h"
#include "app/projects/scene_entity_data.h"
#include "app/scene/object_3d_entity_builder.h"
#include "app/scene/object_vexa_3d_entity_builder.h"
#include "app/view/directional_light_controller.h"
#include "app/view/scene_camera_manager.h"

namespace app {

static constexpr size_t OBJECTS_PER_FRAME = 10;

// --- What can't be opened ---

// Objects that the catalogue no longer has.
static int CountUnknownProducts(const SceneEntityData& sceneData) {
    int unknown = 0;
    const auto look = [&](const engine::Text& id) {
        unknown += AssetResourceHandler::GetObjectJson(id) == nullptr;
    };
    for (const auto& object : sceneData.object3dDataDetached) look(object->assetId);
    for (const auto& room : sceneData.locationData) {
        for (const auto& object : room->Object3dData) look(object->assetId);
        for (const auto& lamp : room->LightObjectData) look(lamp->assetId);
        for (const auto& wall : room->WallData) {
            for (const auto& object : wall->inWallLightObjects) look(object->objectId);
            for (const auto& object : wall->inWallObjects) {
                if (!dynamic_cast<const VexaWallDataObject*>(object.get())) look(object->objectId);
            }
        }
    }
    return unknown;
}

static void TellWhatIsMissing(int rooms, int objects) {
    if (rooms + objects == 0) return;
    std::string message = "No se ha podido abrir todo el proyecto. Faltan:\n";
    if (rooms) message += "Habitaciones: " + std::to_string(rooms) + "\n";
    if (objects) message += "Objetos: " + std::to_string(objects) + "\n";
    message +=
        "Sus datos están dañados o ya no están en el catálogo. Para conservar el original, guarda este "
        "proyecto con "
        "otro nombre.";
    UIEvents::Trigger_PopupOpen(PopupType::ALERT,
                                LocalizationHelper::TextOr(LocationKeys::WARNING_LOCATION_KEY, "Advertencia"),
                                message, {});
}

// --- Building ---

void SceneEntityDataBuilder::BuildSceneEntity(std::shared_ptr<SceneEntityData> sceneData) {
    CleanEvents();
    _loadManagement.ResetAssetLoading();
    AssetLoadManagement::ResetMemorySlots();
    _loadManagement.SetAssetMaterialData(sceneData->locationData);
    _loadManagement.SetAssetMaterialData(sceneData->object3dDataDetached);
    WorldManager::Instance()->m_dirLightController->ConfigureDirectionalLight(
        sceneData->directionalLightData);
    building = engine::Routines::Start(BuildLocation(std::move(sceneData)));
}

void SceneEntityDataBuilder::CleanEvents() {
    _loadManagement.CleanCallbacks();
    building.Stop();
    decorating.Stop();
}

engine::Routine SceneEntityDataBuilder::BuildLocation(std::shared_ptr<SceneEntityData> sceneData) {
    co_await _loadManagement.LoadMaterialData();
    _loadManagement.ResetAssetLoading();
    sceneData->CleanLocationData();
    decorating = engine::Routines::Start(Decorate(sceneData->object3dDataDetached));
    for (const auto& box : sceneData->vexaCubeDataDetached)
        ObjectVexa3dEntityBuilder().InstantiateFromData(box);
    int damagedRooms = 0;
    co_await LocationInstallationJobCommand::Execute(sceneData->locationData, damagedRooms);
    if (SceneCameraManager::mainCamera)
        SceneCameraManager::mainCamera->Get<SceneCameraManager>()->ResetCamera();
    TellWhatIsMissing(damagedRooms, sceneData->damagedObjects + CountUnknownProducts(*sceneData));
}

engine::Routine SceneEntityDataBuilder::Decorate(std::vector<std::shared_ptr<Object3dData>> objects) {
    for (size_t i = 0; i < objects.size(); ++i) {
        if (i % OBJECTS_PER_FRAME == 0) co_await engine::NextFrame();
        Object3dEntityBuilder().InstantiateObject3dFromData(objects[i]);
    }
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
