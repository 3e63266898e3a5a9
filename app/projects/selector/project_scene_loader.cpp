/*
 * Fetches what the project selector shows: lists of projects, lists of renders, and single
 * projects with their files. The requests run behind a loading display that is opened before the
 * call and closed as soon as the answer settles, whether good or bad. Lists are filtered here by
 * user and account, since one answer mixes them. Failures come back as rejected promises, those of
 * projects with a text for the user.
 */
#include "app/projects/selector/project_scene_loader.h"

#include <algorithm>
#include <set>

#include "app/catalogue/assets/memory_usage.h"
#include "app/core/texts/localization_helper.h"
#include "app/game_manager.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"
#include "app/render/render_manager.h"
#include "app/ui/panels/panel_events.h"
#include "app/ui/popups/popup_events.h"
#include "engine/io/http.h"
#include "engine/io/record_json.h"

namespace app {

using engine::Promise;

static constexpr auto Localized = &LocalizationHelper::TextOr;

namespace {

struct ScenesFromJSon {
    std::vector<SceneRecord> scenesLowInfo;

    ZELMORA_RECORD(ScenesFromJSon, scenesLowInfo)
};

// The same field holds a list in the answer above and a single record in this one, so one type
// can't read both.
struct SceneFromJSon {
    SceneRecord scenesLowInfo;

    ZELMORA_RECORD(SceneFromJSon, scenesLowInfo)
};

void ShowWaiting(int tasks = 1) {
    UIEvents::Trigger_ResetUI();
    UIEvents::Trigger_ShowLoading(tasks, 0.8f, true);
    NetworkEvents::Trigger_LoadProgress(0);
}

// Own and team projects come in one list.
bool BelongsTo(ProjectList list, const SceneLowJSon& project) {
    // For user 7 of account 3, a project by author 7 is in the own list, one by author 9 of
    // account 3 in the team's, and one by author 9 of account 4 in neither. Demos aren't filtered
    // at all.
    const bool isOwn = project.author == std::to_string(GameManager::m_userId);
    if (list == ProjectList::OWN) return isOwn;
    return list == ProjectList::DEMOS || (!isOwn && project.accountID == GameManager::m_crmAccountId);
}

Promise<SceneRecords> Fetch(ProjectList list) {
    Promise<SceneRecords> fetched;
    ShowWaiting();
    const auto read = [list, fetched](const engine::Text& answer) {
        // Closed before the answer is looked at, so that every way out below leaves no loading
        // display behind.
        UIEvents::Trigger_HideLoading();
        auto all = engine::ReadJson<ScenesFromJSon>(answer);
        if (!all) {
            return fetched.Reject(
                Localized("SEL_30",
                          "No se ha podido cargar la lista de proyectos. Vuelve a intentarlo en un momento; "
                          "si tu conexión funciona, el fallo es nuestro."));
        }
        SceneRecords& projects = all.value.scenesLowInfo;
        // The check for null has to come first, as BelongsTo reads the record.
        std::erase_if(projects, [list](const SceneRecord& one) { return !one || !BelongsTo(list, *one); });
        if (list != ProjectList::OWN) return fetched.Resolve(std::move(projects));
        // Only the own list also shows the automatic copies, and they go in front of the stored
        // projects. The lambda holds its own copy of the list, because the answer it came from is
        // gone once this callback returns.
        SaveAndLoadManager::Instance().LoadAutoSaveSceneLowJsons().Then(
            [fetched, projects](SceneRecords copies) {
                copies.insert(copies.end(), projects.begin(), projects.end());
                fetched.Resolve(std::move(copies));
            });
    };
    WebApi::Instance()->GetScenes(list == ProjectList::DEMOS ? WebApi::m_demoScene : WebApi::m_scene, read);
    return fetched;
}

}  // namespace

Promise<SceneRecords> ProjectSceneLoader::LoadProjects(ProjectList list) {
    // Demos are fetched straight away; the other lists wait until unused memory has been released.
    if (list == ProjectList::DEMOS) return Fetch(list);
    // A long list brings many pictures.
    return MemoryUsage::Instance().ReleaseUnusedResourcesFromMemory(true).Then(
        [list] { return Fetch(list); });
}

// --- Renders ---

static bool BelongsTo(ProjectList list, const RenderButtonJson& render) {
    // Any list other than RENDERS is taken as the team's: the same account, but without the user's
    // own renders.
    const bool isOwn = render.userPerformedId == std::to_string(GameManager::m_userId);
    if (list == ProjectList::RENDERS) return isOwn;
    return !isOwn && render.userCrmAccountId == GameManager::m_crmAccountId;
}

// Of a job that has failed nothing is shown, and a render that was stored twice only once.
static RenderRecords Finished(std::vector<RenderButtonJson> all, ProjectList list) {
    // Newest first, which also decides which of two stored copies survives below: the one that
    // ended last, or on a tie the one stored first.
    std::stable_sort(all.begin(), all.end(),
                     [](const auto& one, const auto& other) { return one.endTime > other.endTime; });
    std::set<std::string> failedJobs;
    // Needs a pass of its own: one entry with errors hides its whole job, including entries that
    // come before it in the list.
    for (const RenderButtonJson& one : all) {
        if (one.errors) failedJobs.insert(one.jobId);
    }
    std::set<std::pair<std::string, std::string>> known;
    RenderRecords renders;
    for (RenderButtonJson& one : all) {
        if (!one.hasEnded || !BelongsTo(list, one) || failedJobs.contains(one.jobId)) continue;
        // A copy is one with the same job and the same render id, so two different renders of one
        // job both stay. The ids are copied into the set before the record is moved from.
        if (known.emplace(one.jobId, one.renderId).second)
            renders.push_back(std::make_shared<RenderButtonJson>(std::move(one)));
    }
    return renders;
}

// Of those that hadn't ended when they were stored, only their jobs know whether they have.
static engine::Routine Complete(std::vector<RenderButtonJson> all, ProjectList list,
                                Promise<RenderRecords> completed) {
    // The list is passed by value because the routine outlives its caller's data while it waits.
    // The jobs are asked one after another, and nothing may add to the list meanwhile, or the
    // reference would dangle.
    for (RenderButtonJson& one : all) {
        if (one.hasEnded || one.errors || !BelongsTo(list, one)) continue;
        const auto state = co_await RenderManager::GetRenderState(one.jobId);
        // If the state can't be had, the render stays as it was, not ended, and Finished leaves it
        // out of this list without failing the others.
        const bool isKnown = state.State() == engine::PromiseState::Resolved && state.Get();
        const bool isOwn = list == ProjectList::RENDERS;
        // The order matters: Complete has to run for the team's renders too, so that they can be
        // shown, but only the user's own are stored again.
        if (isKnown && one.Complete(*state.Get()) && isOwn) RenderManager::SaveRenderButton(one);
    }
    completed.Resolve(Finished(std::move(all), list));
}

Promise<RenderRecords> ProjectSceneLoader::LoadRenders(ProjectList list) {
    ShowWaiting();
    const auto loaded =
        RenderManager::LoadRenderButtons().Then([list](const std::vector<RenderButtonJson>& all) {
            Promise<RenderRecords> completed;
            engine::Routines::Start(Complete(all, list, completed));
            // Returning this promise makes the outer one wait for the jobs as well, so the loading
            // display stays until the list is complete.
            return completed;
        });
    loaded.WhenSettled([](const auto&) { UIEvents::Trigger_HideLoading(); });
    return loaded;
}

// --- Single projects ---

Promise<SceneRecord> ProjectSceneLoader::GetSceneLowJsonById(const std::string& id) {
    Promise<SceneRecord> found;
    WebApi::Instance()->GetSceneById(engine::Http::Escape(id), [found](const engine::Text& answer) {
        // No answer content means that there is no such project, while an answer that can't be
        // read is a failure worth another try; hence the two texts.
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

Promise<OpenedProject> ProjectSceneLoader::LoadProjectById(const std::string& code) {
    ShowWaiting();
    const auto found = GetSceneLowJsonById(code);
    // Registered ahead of the step below, so that this display is closed before LoadFile opens its
    // own.
    found.WhenSettled([](const auto&) { UIEvents::Trigger_HideLoading(); });
    return found.Then([](const SceneRecord& record) { return LoadFile(record); });
}

Promise<OpenedProject> ProjectSceneLoader::LoadFile(const SceneRecord& record) {
    Promise<OpenedProject> loaded;
    ShowWaiting(100);
    // Both sources end here, the automatic copy at once and the server's file later. An empty file
    // is treated like a missing one, so whoever gets an OpenedProject has at least some bytes to
    // read.
    const auto take = [record, loaded](std::optional<engine::Bytes> file) {
        UIEvents::Trigger_HideLoading();
        if (file && !file->empty()) return loaded.Resolve({record, std::move(*file)});
        loaded.Reject(Localized("SEL_33",
                                "No se ha podido abrir el proyecto. Vuelve a intentarlo en un momento; si tu "
                                "conexión funciona, el fallo es nuestro."));
    };
    if (SaveAndLoadManager::IsAutosaved(*record)) {
        take(SaveAndLoadManager::Instance().LoadAutoSaveScene(record->_id));
    } else {
        WebApi::Instance()->GetFileById(record->_id, take);
    }
    return loaded;
}

}  // namespace app
