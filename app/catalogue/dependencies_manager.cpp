/*
 * Gets the settings bundles and the catalogue and hands them to the configuration and the store.
 * The settings come one after the other, the style first. The catalogue's parts are asked for
 * together and may arrive in any order; each has a promise, and the caller's callback runs once
 * all seven are resolved. The six lists resolve theirs on failure too, so the editor can open
 * without them.
 */
#include "app/catalogue/dependencies_manager.h"

#include "app/catalogue/data_provider.h"
#include "app/core/settings/addressable_resource_handler.h"
#include "app/core/settings/configuration_installer.h"
#include "app/net/web_api.h"

namespace app {

void DependenciesManager::DownloadSettings(std::function<void()> onDownloadCompleted) {
    auto& bundles = AddressableResourceHandler::Instance();
    // The second download starts inside the first one's callback, so onDownloadCompleted finds
    // both the style and the system data set.
    bundles.GetUIStyleAsset([&bundles, onDownloadCompleted](std::shared_ptr<ApplicationStyle> style) {
        ConfigurationInstaller::Instance().SetAppStyle(std::move(style));
        bundles.DownloadResource<SystemData>(
            [onDownloadCompleted](std::shared_ptr<SystemData> systemData) {
                ConfigurationInstaller::Instance().SetSystemData(std::move(systemData));
                onDownloadCompleted();
            },
            AddressableResourceHandler::SYSTEM_DATA_LABEL);
    });
}

namespace {

using Deserialize = engine::Routine (DataProvider::*)(std::string json);

// Takes its arguments by value because they have to last until the coroutine ends, after the
// callback that started it has returned. The promise is resolved when the store has finished,
// however many frames that takes.
engine::Routine Read(Deserialize deserialize, std::string json, engine::Promise<> done) {
    co_await engine::NextFrame();  // this one has moved millions of letters already
    co_await (DataProvider::Instance().*deserialize)(std::move(json));
    done.Resolve();
}

// One list of the catalogue: done when the store has read it, or when the server doesn't give it.
struct Part {
    engine::Promise<> done;

    WebApi::TextReady ReadBy(Deserialize deserialize) const {
        // Copies the promise and not this: the Part is a local of DownloadDependencies and may be
        // gone when the answer comes. The copy resolves the same promise that All waits for.
        return [done = done, deserialize](const engine::Text& answer) {
            engine::Routines::Start(Read(deserialize, answer, done));
        };
    }
    WebApi::Failed GoOnWithout() const {
        return [done = done](const std::string&) { done.Resolve(); };
    }
};

}  // namespace

void DependenciesManager::DownloadDependencies(std::function<void()> downloadedDependencies) {
    const auto server = WebApi::Instance();
    const Part objects, elements, roomMaterials, skies, materials, models, brands;
    server->GetObjects(0, objects.ReadBy(&DataProvider::DeserializeObjectsJson), objects.GoOnWithout());
    server->GetConstructiveElements(0, elements.ReadBy(&DataProvider::DeserializeConstructiveObjectsJson),
                                    elements.GoOnWithout());
    server->GetMaterialJson(0, "constructiveMaterial",
                            roomMaterials.ReadBy(&DataProvider::DeserializeConstructiveMaterialsJson),
                            roomMaterials.GoOnWithout());
    server->GetHdriMaterials(0, skies.ReadBy(&DataProvider::DeserializeHdrMaterialsJson),
                             skies.GoOnWithout());
    server->GetMaterialJson(0, "material", materials.ReadBy(&DataProvider::DeserializeMaterialsJson),
                            materials.GoOnWithout());
    server->GetAllModels3DJson(0, "model3D", models.ReadBy(&DataProvider::DeserializeModel3dFilesFromJson),
                               models.GoOnWithout());
    // Read in the callback itself, with no frame in between, unlike the lists above.
    server->GetPrivateEndpointCall("appConfig/brandSettings",
                                   [done = brands.done](const engine::Text& answer) {
                                       DataProvider::Instance().DeserializeBrandSettingsJson(answer);
                                       done.Resolve();
                                   });
    engine::All({objects.done, elements.done, roomMaterials.done, skies.done, materials.done, models.done,
                 brands.done})
        .Then(downloadedDependencies);
}

}  // namespace app
