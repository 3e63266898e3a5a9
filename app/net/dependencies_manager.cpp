/*
 * Fetches the two settings bundles and, separately, the parts of the catalogue, and calls back
 * when that is over. DownloadDependencies makes a Fetch of each list, of the brands and of the
 * settings; Download starts them all, and the routine Finish waits for their promises and gathers
 * those that answered false. If the user wants to retry, Download begins again with just these.
 * The callback also runs when the user goes on without them, so it doesn't prove that everything
 * has come.
 */
#include "app/net/dependencies_manager.h"

#include "app/catalogue/data_provider.h"
#include "app/core/session.h"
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
    // The lambdas capture copies that share one state, so resolving it in one of them releases
    // what waits in the other.
    const engine::Promise<> hasStyle;
    bundles.GetUIStyleAsset([hasStyle](std::shared_ptr<ApplicationStyle> style) {
        ConfigurationInstaller::Instance().SetAppStyle(std::move(style));
        hasStyle.Resolve();
    });
    bundles.DownloadResource<SystemData>(
        [hasStyle, onDownloadCompleted](std::shared_ptr<SystemData> systemData) {
            // The bundles may arrive in either order, but the system data is installed after the
            // style, and onDownloadCompleted comes last. If the system data is first, it waits
            // here.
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

// How one list is asked for, and which method of DataProvider reads it. As ask is a plain function
// pointer, the lambdas in the table can't capture anything.
struct List {
    void (*ask)(WebApi& server, WebApi::TextReady ready, WebApi::Failed failed);
    Promise<bool> (DataProvider::*read)(std::string json);
};

constexpr List LISTS[] = {
    {[](WebApi& server, auto ready, auto failed) {
         // The objects alone have a further callback, which passes text to ReadObjectsAhead.
         // Whether the part has come is still decided by DeserializeObjectsJson.
         server.GetObjects(0, ready, failed, [](std::string begun) {
             DataProvider::Instance().ReadObjectsAhead(std::move(begun));
         });
     },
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
// Six lists and two more make 8. A new entry stops the build until PARTS has been raised with it.
static_assert(std::size(LISTS) + 2 == DependenciesManager::PARTS, "and brands and settings");

// Each answers whether it has come as it should.

Promise<bool> FetchList(const List& list) {
    // Becomes false in two ways, when the request fails or when the reader rejects the answer, so
    // Finish needs no other sign. The list may be captured by reference because LISTS lives as
    // long as the program.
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
            // No separate failure handler is passed, so what the reader says about the answer is
            // the only result.
            hasCome.Resolve(DataProvider::Instance().DeserializeBrandSettingsJson(answer));
        });
    return hasCome;
}

Promise<bool> FetchSettings() {
    const Promise<bool> hasCome;
    auto& configuration = ConfigurationInstaller::Instance();
    // The configuration decides which addresses it needs and gets the means to call them as a
    // function. It is asked whether the settings have come only when it reports its end.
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
    // Both answers close what was opened above, so the two events stay paired.
    answer.Then([](Answer) { UIEvents::Trigger_ConnectionPopupClose(); });
    return answer;
}

using Fetch = std::function<Promise<bool>()>;
// Declared ahead because Finish and Download call each other.
void Download(const std::vector<Fetch>& parts, std::function<void()> downloadedDependencies);

// Takes its parameters by value, since the routine goes on after Download has returned and
// references would then point to nothing.
engine::Routine Finish(std::vector<std::pair<Fetch, Promise<bool>>> asked,
                       std::function<void()> downloadedDependencies) {
    // Copied before the first wait, because somebody may sign out or in while the requests are
    // under way.
    const std::string visitor = Session::m_token;
    std::vector<Fetch> missing;
    for (const auto& [fetch, hasCome] : asked) {
        // Waiting in order costs no time: all requests are running already, so the loop ends with
        // the slowest.
        co_await hasCome;
        if (!hasCome.Get()) missing.push_back(fetch);
    }
    if (!missing.empty() && visitor == Session::m_token) {  // the next sign-in asks for everything anew
        const Promise<Answer> answer = AskToRetry();
        co_await answer;
        // Ends this round without the callback, which is handed on to the next one and so still
        // runs only once. If 2 of 8 parts are missing, the next round asks for 2.
        if (answer.Get() == Answer::YES) co_return Download(missing, std::move(downloadedDependencies));
    }
    downloadedDependencies();
}

// Its end is a routine younger than the requests': it comes in the frame in which the last answer is read.
void Download(const std::vector<Fetch>& parts, std::function<void()> downloadedDependencies) {
    std::vector<std::pair<Fetch, Promise<bool>>> asked;
    for (const Fetch& fetch : parts) asked.emplace_back(fetch, fetch());
    engine::Routines::Start(Finish(std::move(asked), std::move(downloadedDependencies)));
}

}  // namespace

void DependenciesManager::DownloadDependencies(std::function<void()> downloadedDependencies) {
    std::vector<Fetch> parts;
    for (const List& list : LISTS) parts.emplace_back([&list] { return FetchList(list); });
    parts.insert(parts.end(), {&FetchBrands, &FetchSettings});
    Download(parts, std::move(downloadedDependencies));
}

}  // namespace app
