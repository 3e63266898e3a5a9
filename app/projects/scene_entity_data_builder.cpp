/*
 * Turns a loaded project into a scene in two steps. BuildSceneEntity gives up any earlier build,
 * registers the records as unbuilt, sets up materials and light and starts a routine;
 * BuildLocation then waits for the materials and builds the rooms and the objects outside them.
 * Records that can't be built stay with the hierarchy as unbuilt, from where saving picks them up
 * again. When everything has had its turn the promise resolves, and the user is told how much is
 * missing.
 */
#include "app/projects/scene_entity_data_builder.h"

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/commands/location_installation_job_command.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/objects/object_3d_entity_builder.h"
#include "app/home/objects/object_vexa_3d_entity_builder.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/ui/events/popup_events.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"

namespace app {

// --- What can't be opened ---

// Objects that the catalogue no longer has.
static int CountUnknownProducts(const SceneEntityData& sceneData) {
    // Counts places, not products: an asset the catalogue lacks that stands in three rooms adds
    // three.
    int unknown = 0;
    const auto look = [&](const engine::OptionalText& id) {
        unknown += AssetResourceHandler::GetObjectJson(id) == nullptr;
    };
    for (const auto& object : sceneData.object3dDataDetached) look(object->assetId);
    for (const auto& room : sceneData.locationData) {
        for (const auto& object : room->Object3dData) look(object->assetId);
        for (const auto& lamp : room->LightObjectData) look(lamp->assetId);
        for (const auto& wall : room->WallData) {
            for (const auto& object : wall->inWallLightObjects) look(object->objectId);
            for (const auto& object : wall->inWallObjects) {
                // A VexaWallDataObject isn't looked up in the catalogue, so it can't count as
                // unknown; neither the rooms' VexaObject3dData nor the detached boxes are looked
                // up either.
                if (!dynamic_cast<const VexaWallDataObject*>(object.get())) look(object->objectId);
            }
        }
    }
    return unknown;
}

// Writes up to two paragraphs, one for what is kept in the project and one for what is damaged.
// With 2 rooms, 0 unknown and 1 damaged object, the first ends in the line for 2 rooms, a blank
// line follows, and the second ends in the line for 1 object. With three zeros no popup opens.
static void TellWhatIsMissing(int rooms, int unknownObjects, int damagedObjects) {
    std::string message;
    const auto tell = [&](const char* textId, const char* builtIn) {
        if (!message.empty()) message += "\n\n";
        message += Localized(textId, builtIn);
    };
    const auto count = [&](const char* textId, const char* builtIn, int number) {
        if (!number) return;
        message += "\n" + Localized(textId, builtIn) + ": " + std::to_string(number);
    };
    if (rooms || unknownObjects) {
        tell("POP_86",
             "Una parte del proyecto no se puede mostrar ahora. No se pierde: sigue guardada en él y volverá "
             "a verse en cuanto sea posible.");
        count("POP_87", "Habitaciones", rooms);
        count("POP_88", "Objetos", unknownObjects);
    }
    if (damagedObjects) {
        tell("POP_89",
             "Hay objetos dañados que no se pueden recuperar. Para conservar el original, guarda este "
             "proyecto con otro nombre.");
        count("POP_88", "Objetos", damagedObjects);
    }
    if (message.empty()) return;
    UIEvents::Trigger_PopupOpen(PopupType::ALERT, Localized("POP_15", "Atención"), message, {});
}

// --- Building ---

engine::Promise<> SceneEntityDataBuilder::BuildSceneEntity(std::shared_ptr<SceneEntityData> sceneData) {
    // This has to come first: a routine left over from an earlier project would go on building
    // into the same scene.
    CleanEvents();
    const SceneHierarchy& scene = SceneHierarchyBuilder::Instance().GetHierarchy();
    // Everything counts as unbuilt until it stands. Were this done after building, a record that
    // fails would be known nowhere and would be missing from the next save.
    scene.LocationsRootNode->AddUnbuilt(sceneData->locationData);
    scene.LocationsRootNode->AddUnbuilt(sceneData->damagedRooms);
    scene.DetachedObjectRootNode->AddUnbuilt(sceneData->object3dDataDetached);
    scene.DetachedObjectRootNode->AddUnbuilt(sceneData->vexaCubeDataDetached);

    _loadManagement.ResetAssetLoading();
    AssetLoadManagement::ResetMemorySlots();
    _loadManagement.SetAssetMaterialData(sceneData->locationData);
    _loadManagement.SetAssetMaterialData(sceneData->object3dDataDetached);
    Scenery::Instance().m_dirLightController->ConfigureDirectionalLight(sceneData->directionalLightData);
    const engine::Promise<> stands;
    // The routine gets its own copy of the promise, which shares its state with the one returned.
    // The record is moved away here, so anything that reads sceneData has to stand above this
    // line.
    building = engine::Routines::Start(BuildLocation(std::move(sceneData), stands));
    return stands;
}

void SceneEntityDataBuilder::CleanEvents() {
    _loadManagement.CleanCallbacks();
    building.Stop();
    // This routine is started by the other one but runs on its own, so stopping the first wouldn't
    // end it.
    decorating.Stop();
}

engine::Routine SceneEntityDataBuilder::BuildLocation(std::shared_ptr<SceneEntityData> sceneData,
                                                      engine::Promise<> stands) {
    co_await _loadManagement.LoadMaterialData();
    _loadManagement.ResetAssetLoading();
    // Has to happen before the rooms are installed below, which build from these same wall lists.
    sceneData->CleanLocationData();
    const SceneHierarchy& scene = SceneHierarchyBuilder::Instance().GetHierarchy();
    // Runs beside the installation of the rooms; its handle is kept so that CleanEvents can stop
    // it and the wait below can see its end.
    decorating = engine::Routines::Start(Object3dEntityBuilder::InstantiateOverFrames(
        sceneData->object3dDataDetached, scene.DetachedObjectRootNode, nullptr));
    for (const auto& box : sceneData->vexaCubeDataDetached) {
        // A box that can't be made isn't marked as built and so stays in the list that is saved.
        if (ObjectVexa3dEntityBuilder().InstantiateFromData(box)) scene.DetachedObjectRootNode->SetBuilt(box);
    }
    co_await LocationInstallationJobCommand::Execute(sceneData->locationData);
    // The rooms may be ready before the detached objects are, and the promise must not resolve
    // until both are done.
    co_await engine::Until([this] { return !decorating.IsRunning(); });
    if (SceneCameraManager::mainCamera)
        SceneCameraManager::mainCamera->Get<SceneCameraManager>()->ResetCamera();
    // A build that was stopped doesn't get here, and nothing else in this class settles its
    // promise.
    stands.Resolve();
    // Counted last, since until the rooms are installed good ones are among the unbuilt too.
    // Damaged rooms were added to the same node and so are part of this number.
    TellWhatIsMissing(static_cast<int>(scene.LocationsRootNode->GetUnbuilt().size()),
                      CountUnknownProducts(*sceneData), sceneData->damagedObjects);
}

}  // namespace app
