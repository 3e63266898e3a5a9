#include "app/net/dependencies_manager.h"

#include "app/catalogue/data_provider.h"
#include "app/core/settings/addressable_resource_handler.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/net/web_api.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/ask.h"

namespace app {

// Asked for together, installed one after the other.
void DependenciesManager::DownloadSettings(std::function<void()> onDownloadCompleted) {
    auto& bundles = AddressableResourceHandler::Instance();
    const engine::Promise<> hasStyle;
    bundles.GetUIStyleAsset([hasStyle](std::shared_ptr<ApplicationStyle> style) {
        ConfigurationInstaller::Instance().SetAppStyle(std::move(style));
        hasStyle.Resolve();
    });
    bundles.DownloadResource<SystemData>(
        [hasStyle, onDownloadCompleted](std::shared_ptr<SystemData> systemData) {
            hasStyle.Then([systemData, onDownloadCompleted] {
                ConfigurationInstaller::Instance().SetSystemData(systemData);
                onDownloadCompleted();
            });
        },
        AddressableResourceHandler::SYSTEM_DATA_LABEL);
}

// --- The catalogue ---

namespace {

using engine::Promise;

struct List {
    void (*ask)(WebApi& server, WebApi::TextReady ready, WebApi::Failed failed);
    Promise<bool> (DataProvider::*read)(std::string json);
};

constexpr List LISTS[] = {
    {[](WebApi& server, auto ready, auto failed) { server.GetObjects(0, ready, failed); },
     &DataProvider::DeserializeObjectsJson},
    {[](WebApi& server, auto ready, auto failed) { server.GetConstructiveElements(0, ready, failed); },
     &DataProvider::DeserializeConstructiveObjectsJson},
    {[](WebApi& server, auto ready, auto failed) {
         server.GetMaterialJson(0, "constructiveMaterial", ready, failed);
     },
     &DataProvider::DeserializeConstructiveMaterialsJson},
    {[](WebApi& server, auto ready, auto failed) { server.GetHdriMaterials(0, ready, failed); },
     &DataProvider::DeserializeHdrMaterialsJson},
    {[](WebApi& server, auto ready, auto failed) { server.GetMaterialJson(0, "material", ready, failed); },
     &DataProvider::DeserializeMaterialsJson},
    {[](WebApi& server, auto ready, auto failed) { server.GetAllModels3DJson(0, "model3D", ready, failed); },
     &DataProvider::DeserializeModel3dFilesFromJson},
};
static_assert(std::size(LISTS) + 2 == DependenciesManager::PARTS, "and brands and settings");

// Each answers whether it has come as it should.

Promise<bool> FetchList(const List& list) {
    const Promise<bool> hasCome;
    list.ask(
        *WebApi::Instance(),
        [&list, hasCome](engine::OptionalText answer) {
            (DataProvider::Instance().*list.read)(std::move(answer)).PassTo(hasCome);
        },
        [hasCome](const std::string&) { hasCome.Resolve(false); });
    return hasCome;
}

Promise<bool> FetchBrands() {
    const Promise<bool> hasCome;
    WebApi::Instance()->GetPrivateEndpointCall(
        "appConfig/brandSettings", [hasCome](const engine::OptionalText& answer) {
            hasCome.Resolve(DataProvider::Instance().DeserializeBrandSettingsJson(answer));
        });
    return hasCome;
}

Promise<bool> FetchSettings() {
    const Promise<bool> hasCome;
    auto& configuration = ConfigurationInstaller::Instance();
    configuration.DownloadingAppSettings(
        [](const std::string& address, auto onAnswer) {
            WebApi::Instance()->GetPrivateEndpointCall(address, std::move(onAnswer));
        },
        [hasCome, &configuration] { hasCome.Resolve(configuration.HaveSettingsCome()); });
    return hasCome;
}

Promise<Answer> AskToRetry() {
    UIEvents::Trigger_ConnectionPopupOpen();
    const auto answer =
        Ask(Confirm{.title = Localized("CAT_01", "El catálogo no ha llegado completo"),
                    .message = Localized(
                        "CAT_02",
                        "El servicio no ha enviado todos los muebles, materiales y precios. Tus proyectos no "
                        "corren peligro. Vuelve a intentarlo, o sigue sin lo que falta."),
                    .yes = Localized("POP_40", "Reintentar"),
                    .no = Localized("CAT_03", "Seguir sin ello")});
    answer.Then([](Answer) { UIEvents::Trigger_ConnectionPopupClose(); });
    return answer;
}

engine::Routine Download(std::function<void()> downloadedDependencies) {
    using Fetch = std::function<Promise<bool>()>;
    std::vector<Fetch> missing;
    for (const List& list : LISTS) missing.emplace_back([&list] { return FetchList(list); });
    missing.insert(missing.end(), {&FetchBrands, &FetchSettings});
    for (;;) {
        std::vector<std::pair<Fetch, Promise<bool>>> asked;
        for (const Fetch& fetch : missing) asked.emplace_back(fetch, fetch());
        missing.clear();
        for (const auto& [fetch, hasCome] : asked) {
            co_await hasCome;
            if (!hasCome.Get()) missing.push_back(fetch);
        }
        if (missing.empty()) break;
        const Promise<Answer> answer = AskToRetry();
        co_await answer;
        if (answer.Get() != Answer::YES) break;
    }
    downloadedDependencies();
}

}  // namespace

void DependenciesManager::DownloadDependencies(std::function<void()> downloadedDependencies) {
    DataProvider::Instance().settedBrandsFilters.clear();  // somebody else may have signed in
    engine::Routines::Start(Download(std::move(downloadedDependencies)));
}

}  // namespace app
