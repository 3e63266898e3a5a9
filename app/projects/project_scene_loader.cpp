/*
 * Reads project lists and single projects from the web API, and adds the copies that have saved
 * themselves on this device. Answers arrive in callbacks that hold a copy of the promise and
 * settle it. LoadProjectById finds a record by its code and then gets the file. LoadFile starts
 * from a listed record and chooses between a copy on this device, the file alone, and a fresh
 * record followed by the file. ShowWaiting puts up the loading overlay, and whatever ends the wait
 * has to take it down.
 */
#include "app/projects/project_scene_loader.h"

#include <algorithm>

#include "app/catalogue/assets/memory_usage.h"
#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "engine/io/http.h"
#include "engine/io/record_description.h"
#include "engine/io/record_json.h"
#include "engine/visit.h"

namespace app {

using engine::Promise;

namespace {

// The answer to a list request. SceneFromJSon has a field of the same name that holds one record
// instead of an array, so the two answers can't share a type.
struct ScenesFromJSon {
    std::vector<SceneRecord> scenesLowInfo;

    ZELMORA_RECORD(ScenesFromJSon, scenesLowInfo)
};

struct SceneFromJSon {
    SceneRecord scenesLowInfo;

    ZELMORA_RECORD(SceneFromJSon, scenesLowInfo)
};

// Own and team projects come in one list.
bool BelongsTo(ProjectList list, const SceneLowJSon& project) {
    const bool isOwn = project.author == std::to_string(Session::m_userId);
    if (list == ProjectList::OWN) return isOwn;
    // Whatever is neither OWN nor DEMOS gets the projects that others in the same account have
    // made. If user 7 is the author, the project is in OWN for user 7 and in TEAM for user 8 of
    // that account, but not in TEAM for user 7.
    return list == ProjectList::DEMOS || (!isOwn && project.accountID == Session::m_crmAccountId);
}

Promise<SceneRecords> Fetch(ProjectList list) {
    Promise<SceneRecords> fetched;
    ProjectSceneLoader::ShowWaiting();
    const auto read = [list, fetched](const engine::OptionalText& answer) {
        UIEvents::Trigger_HideLoading();
        auto all = engine::ReadJson<ScenesFromJSon>(answer);
        if (!all) {
            return fetched.Reject(
                Localized("SEL_30",
                          "No se ha podido cargar la lista de proyectos. Vuelve a intentarlo en un momento; "
                          "si tu conexión funciona, el fallo es nuestro."));
        }
        SceneRecords& projects = all.value.scenesLowInfo;
        // Empty entries go first, since BelongsTo dereferences the record.
        std::erase_if(projects, [list](const SceneRecord& one) { return !one || !BelongsTo(list, *one); });
        if (list != ProjectList::OWN) return fetched.Resolve(std::move(projects));
        SaveAndLoadManager::Instance().LoadAutoSaveSceneLowJsons().Then(
            [fetched, projects](SceneRecords copies) {
                // The copies of this device come first and the server's order follows unchanged.
                // The list was captured by value, because the answer it was read from is gone by
                // the time the copies are there.
                copies.insert(copies.end(), projects.begin(), projects.end());
                fetched.Resolve(std::move(copies));
            });
    };
    WebApi::Instance()->GetScenes(list == ProjectList::DEMOS ? WebApi::m_demoScene : WebApi::m_scene, read);
    return fetched;
}

}  // namespace

// Starts the overlay anew with its progress at 0. Who calls this must see that Trigger_HideLoading
// runs on success and on failure, or the overlay stays.
void ProjectSceneLoader::ShowWaiting(int tasks) {
    UIEvents::Trigger_ResetUI();
    UIEvents::Trigger_ShowLoading(tasks, 0.8f, true);
    NetworkEvents::Trigger_LoadProgress(0);
}

Promise<SceneRecords> ProjectSceneLoader::LoadProjects(ProjectList list) {
    if (list == ProjectList::DEMOS) return Fetch(list);
    // A long list brings many pictures.
    return MemoryUsage::Instance().ReleaseUnusedResourcesFromMemory(true).Then(
        [list] { return Fetch(list); });
}

// --- Single projects ---

Promise<SceneRecord> ProjectSceneLoader::GetSceneLowJsonById(const std::string& id) {
    Promise<SceneRecord> found;
    // The id may be what somebody has typed, so it is escaped before it goes into the request. The
    // overlay is left to the callers.
    WebApi::Instance()->GetSceneById(engine::Http::Escape(id), [found](const engine::OptionalText& answer) {
        // No answer means that there is no such project. An answer that can't be read, or that has
        // no record in it, is a failure of another kind and gets its own text, so that people
        // don't go looking for a mistake in their code.
        if (answer.IsAbsent()) {
            return found.Reject(Localized(
                "SEL_31", "No hay ningún proyecto con este código. Revísalo y vuelve a intentarlo."));
        }
        const auto read = engine::ReadJson<SceneFromJSon>(answer);
        if (read && read->scenesLowInfo) return found.Resolve(read->scenesLowInfo);
        found.Reject(Localized("SEL_32",
                               "No se ha podido buscar el proyecto. Vuelve a intentarlo en un momento; si tu "
                               "conexión funciona, el fallo es nuestro."));
    });
    return found;
}

static std::string WhyNotOpened() {
    return Localized("SEL_33",
                     "No se ha podido abrir el proyecto. Vuelve a intentarlo en un momento; si tu conexión "
                     "funciona, el fallo es nuestro.");
}

// Expects the overlay to be up already and hides it when the answer comes. An empty file counts as
// a failure, just like none.
static Promise<OpenedProject> FetchFile(const SceneRecord& record) {
    Promise<OpenedProject> loaded;
    const auto take = [record, loaded](std::optional<engine::Bytes> file) {
        UIEvents::Trigger_HideLoading();
        if (file && !file->empty()) return loaded.Resolve({record, std::move(*file)});
        loaded.Reject(WhyNotOpened());
    };
    WebApi::Instance()->GetFileById(record->_id, take);
    return loaded;
}

// Another page may have opened the copy since it was offered here. Then it's that page's: of two that open it
// in the same moment, too, only one gets its name.
static Promise<OpenedProject> LoadCopy(const SceneRecord& record) {
    using engine::Visit;
    Visit::Current().TakeName(record->_id);
    // A copy is named after its visit. One of this visit is there in any case.
    const bool isOwn = record->_id.starts_with(Visit::Current().Name());
    const double patience = isOwn ? Visit::SHORT_PATIENCE : Visit::LONG_PATIENCE;
    const auto found = SaveAndLoadManager::Instance().LoadAutoSaveSceneLowJsons(patience);
    return found.Then([record](const SceneRecords& all) {
        UIEvents::Trigger_HideLoading();
        const bool isThere =
            std::any_of(all.begin(), all.end(), [&](const auto& copy) { return copy->_id == record->_id; });
        if (isThere)
            return Promise<OpenedProject>::Resolved(
                {record, SaveAndLoadManager::Instance().LoadAutoSaveScene(record->_id)});
        // Where no other visit is known, the text about another window would mislead, so people
        // get the general one.
        if (!Visit::Current().KnowsOthers()) return Promise<OpenedProject>::Rejected(WhyNotOpened());
        return Promise<OpenedProject>::Rejected(Localized(
            "SEL_66", "Estos cambios ya no están aquí: se han abierto o descartado en otra ventana."));
    });
}

Promise<OpenedProject> ProjectSceneLoader::LoadProjectById(const std::string& code) {
    ShowWaiting();
    const auto found = GetSceneLowJsonById(code);
    // Registered ahead of the Then below, so that the first overlay is gone before
    // ShowWaiting(100) puts up the one for the file. It runs on rejection as well, when no file is
    // fetched.
    found.WhenSettled([](const auto&) { UIEvents::Trigger_HideLoading(); });
    return found.Then([](const SceneRecord& record) {
        ShowWaiting(100);
        return FetchFile(record);
    });
}

// It may have been saved since it was listed: whoever saves it next takes the place of the version that this
// file is of. The record comes first, since it may be older than the file, but not newer.
Promise<OpenedProject> ProjectSceneLoader::LoadFile(const SceneRecord& record) {
    ShowWaiting(100);
    if (SaveAndLoadManager::IsAutosaved(*record)) return LoadCopy(record);
    if (record->version.empty()) return FetchFile(record);  // the service counts none
    Promise<OpenedProject> loaded;
    GetSceneLowJsonById(record->_id).WhenSettled([loaded](const Promise<SceneRecord>& present) {
        // The fresh record goes along with the file, not the listed one. If the list said version
        // 3 and the cloud now has 4, the project is opened as 4.
        if (present.State() == engine::PromiseState::Resolved) return FetchFile(present.Get()).PassTo(loaded);
        // FetchFile doesn't run on this way, so the overlay has to be hidden here. The reason of
        // the lookup gives way to the general text, as nobody has typed a code.
        UIEvents::Trigger_HideLoading();
        loaded.Reject(WhyNotOpened());
    });
    return loaded;
}

}  // namespace app
