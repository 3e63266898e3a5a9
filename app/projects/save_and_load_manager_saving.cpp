// How the open project gets into the cloud.
#include "app/catalogue/assets/memory_usage.h"
#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/trimmed.h"
#include "app/home/objects/object_entity.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/rooms/location.h"
#include "app/home/world_manager.h"
#include "app/net/records/asset_data.h"
#include "app/net/records/scene_low_json.h"
#include "app/net/server_endpoint_call.h"
#include "app/net/web_api.h"
#include "app/projects/project_events.h"
#include "app/projects/project_file.h"
#include "app/projects/project_name_question.h"
#include "app/projects/project_scene_loader.h"
#include "app/projects/project_selector.h"
#include "app/projects/readable_copy.h"
#include "app/projects/save_and_load_manager.h"
#include "app/projects/thumbnail_controller.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/loading.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/ui/popups/ask.h"
#include "app/view/home_picture.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/render_scene_tree.h"
#include "app/view/scenery.h"
#include "engine/graphics/shown_picture.h"
#include "engine/io/record_json.h"
#include "engine/time/log.h"
#include "engine/visit.h"

namespace app {

static constexpr float OPACITY = 0.8f;  // of the loading overlay

// --- What is saved, and may it be ---

std::shared_ptr<SceneEntityData> SaveAndLoadManager::GenerateSceneData() {
    // What is being dragged is nowhere yet.
    if (ScenePointer::Exists()) ScenePointer::Instance()->BreakOff();
    const WorldManager& world = *WorldManager::Instance();
    auto scene = SceneEntityData::Make();
    scene->SetLocationData(world.hierarchyIterator->GetLocations().ToList());
    scene->SetObject3dDataDetached(world.hierarchyIterator->GetAllFloorAssetsWithoutLocation().ToList());
    scene->directionalLightData = Scenery::Instance().m_dirLightController->GetData();
    return scene;
}

static bool MaySave(const SceneLowJSon& project) {
    if (project.author == std::to_string(Session::m_userId)) return true;
    if (project.type == WebApi::m_demoScene) return false;
    return ConfigurationInstaller::Instance().Switches().showTeamProjects || project.author.IsAbsent();
}

bool SaveAndLoadManager::CanUserSaveThisProject() const {
    return current._sceneLowJSon && MaySave(*current._sceneLowJSon);
}

// --- Under which name ---

static std::shared_ptr<SceneLowJSon> NewRecord(const std::string& name, bool isDemo = false) {
    auto project = std::make_shared<SceneLowJSon>();
    // A blank one would stand for nothing in the list.
    project->name = Trimmed(name).empty() ? Localized("PRO_04", "Proyecto nuevo") : name;
    project->type = isDemo ? WebApi::m_demoScene : WebApi::m_scene;
    project->author = std::to_string(Session::m_userId);
    return project;
}

void SaveAndLoadManager::TrySaveScene(const SaveRequest& request) {
    if (current._sceneLowJSon && !request.overRideName) {
        return SaveScene(
            {.project = current._sceneLowJSon, .next = request.actionType, .shared = request.shared});
    }
    if (std::exchange(isAskingForName, true)) return;
    AskForProjectName(request.message).Then([this, request](const NameAnswer& answer) {
        isAskingForName = false;
        if (answer.isRefused && request.OnCancelClicked) request.OnCancelClicked();
        if (!answer.project) return;
        SaveScene({NewRecord(answer.project->name, answer.project->isDemo), answer.project->thumbnail,
                   answer.project->inProduction, request.actionType, request.shared});
    });
}

void SaveAndLoadManager::TrySaveSceneNoPopup(const std::string& sceneName, bool overRideName) {
    const auto project =
        current._sceneLowJSon && !overRideName ? current._sceneLowJSon : NewRecord(sceneName);
    SaveScene({.project = project, .shared = project->shared != 0});
}

// --- The save itself ---

void SaveAndLoadManager::SaveScene(Save save) {
    if (!MaySave(*save.project))
        return engine::Log::Info("Avoiding SaveScene as user don't have the permissions");
    if (saving.IsRunning()) return;
    save.project->shared = save.shared;
    current.BeginSaving(save.project);
    saving = engine::Routines::Start(Store(std::move(save)), Id());
    MemoryUsage::Instance().ReleaseUnusedResourcesFromMemory(false);  // of the projects before this one
}

// Empty when nobody knows.
static engine::Promise<std::string> StoredVersion(const SceneLowJSon& project) {
    engine::Promise<std::string> known;
    WebApi::Instance()->GetAssetById(project._id, [known](const engine::OptionalText& answer) {
        const auto stored = engine::ReadJson<SceneLowJSon>(answer);
        known.Resolve(stored ? std::string(stored->version) : "");
    });
    return known;
}

// Whether somebody else has saved it since. The service then refuses the file, but not the picture. The
// version that we know also names the one before it, which stays when our file didn't arrive.
static engine::Promise<bool> IsOutdated(const SceneLowJSon& project) {
    if (project.version.empty()) return engine::Promise<bool>::Resolved(false);
    return StoredVersion(project).Then([version = std::string(project.version)](const std::string& stored) {
        return version.find(stored) == std::string::npos;
    });
}

static engine::Promise<std::string> StoreThumbnail(engine::Bytes picture, const SceneLowJSon& project,
                                                   bool inProduction) {
    engine::Promise<std::string> stored;
    auto asset = std::make_shared<AssetData>();
    asset->_id = project.thumbnailId;
    asset->name = "Thumbnail";
    asset->type = "sceneThumbnail";
    asset->file = "thumbnail";
    ThumbnailController::UploadThumbnailToServer(
        std::move(picture), asset, [stored](const std::string& id) { stored.Resolve(id); }, inProduction);
    return stored;
}

// Answers what went wrong.
static engine::Promise<std::string> StoreFile(engine::Bytes file,
                                              const std::shared_ptr<SceneLowJSon>& project, bool inProduction,
                                              WebApi::RecordReady onRecordReady) {
    if (file.empty()) return engine::Promise<std::string>::Resolved("The scene can't be written");
    engine::Promise<std::string> answered;
    WebApi::Instance()->PostScene(
        project, std::move(file), [answered](const std::string& problem) { answered.Resolve(problem); },
        inProduction, std::move(onRecordReady));
    return answered;
}

static engine::Routine Attempt(const char* what, engine::Routine work) {
    try {
        co_await std::move(work);
    } catch (...) {
        engine::Guarded(what, [] { throw; });
    }
}

// Of a large home each step takes a while, and so does a picture that has waited for one to end.
static engine::Routine NextStep() {
    co_await engine::NextFrame();
    if (engine::ShownPicture::isDue()) co_await engine::NextFrame();
}

engine::Routine SaveAndLoadManager::Store(Save save) {
    SceneLowJSon& project = *save.project;
    UIEvents::Trigger_ShowLoading(3, OPACITY, true);
    Loading::Explain(Localized("LOAD_03", "Guardando") + " " + project.name);
    NetworkEvents::Trigger_LoadProgress(0);

    SceneEvents::Trigger_Deselect();  // its lines and lengths would be in the picture
    co_await NextStep();
    const int stored = current.projectHasChanges.State();  // what is edited from now on is not in the file
    const std::string copied = current.copy.id;
    std::shared_ptr<SceneEntityData> scene;
    const auto file = std::make_shared<engine::Bytes>();
    engine::Guarded("Project", [&] { scene = GenerateSceneData(); });
    co_await NextStep();
    engine::Guarded("Project", [&] {
        if (scene) *file = WriteProjectFile(scene);
    });
    const auto keep = [this, copied, stored, file] {
        if (copied == current.copy.id && !file->empty()) CopyWhatIsSaved(stored, *file);
    };
    keep();  // in case that the page dies on the way
    co_await NextStep();

    // Who is about to leave doesn't wait for a picture.
    if (save.next != ActionType::logout && save.thumbnail.empty()) {
        const bool isDemo = project.type == WebApi::m_demoScene;
        co_await TakeHomePictureInParts(isDemo ? 512 : 325, isDemo ? 256 : 190, save.thumbnail);
    }
    if (save.thumbnail.empty() || !(co_await IsOutdated(project)).Get()) {
        project.thumbnailId =
            (co_await StoreThumbnail(std::move(save.thumbnail), project, save.inProduction)).Get();
    }
    // The copies then belong to what the cloud is about to get, also when the page dies right then.
    const auto keepAll = [this, keep, former = std::string(project._id),
                          project = save.project](const std::function<void()>& sendFile) {
        MoveCopies(former, project->_id).WhenSettled([keep, sendFile](auto&) {
            keep();
            engine::Visit::Current().Remember(sendFile);
        });
    };
    const auto answered = StoreFile(*file, save.project, save.inProduction, keepAll);
    // Not later: when the file is stored, the editor may soon show another home.
    co_await engine::NextFrame();
    RenderSceneTree tree;
    co_await Attempt("Readable copy", RenderSceneTreeBuilder::Build(tree.root));
    const std::string problem = (co_await answered).Get();
    std::string other;
    if (problem == ServerEndpointCall::ResourceChanged) other = (co_await StoredVersion(project)).Get();
    if (problem.empty() && tree.root) {
        copying.Stop();
        copying = engine::Routines::Start(UploadReadableSceneJson({project, std::move(tree)}), Id());
        // Whoever has signed out stores nothing any more; all others needn't wait.
        if (save.next == ActionType::logout)
            co_await engine::Until([copying = copying] { return !copying.IsRunning(); });
    }
    UIEvents::Trigger_HideLoading();
    if (!problem.empty()) {
        AutoSaveScene();  // who knows when the next try succeeds
        if (!other.empty()) {
            AskWhichToKeep(save, other);
        } else if (problem == ServerEndpointCall::Forbidden) {
            OfferCopy(save);
        } else {
            TellFailure(problem);
        }
        co_return;
    }
    current.EndSaving(stored);
    current.projectHasChanges ? AutoSaveScene(false) : DeleteAutoSaveScene(copied);
    if (save.next != ActionType::logout) UIEvents::Trigger_ProjectStored(project);
    if (save.next == ActionType::none)
        HintPopupController::Instance()->SetHintPopupLocationTextForALimitedTime("POP_09", 0);
    GoOn(save.next);
    UIEvents::Trigger_SceneSaved();
}

void SaveAndLoadManager::TellFailure(const std::string& problem) {
    const bool isFull = problem == ServerEndpointCall::NoRoom;
    Tell({.title = Localized("POP_10", "No se ha guardado"),
          .message = isFull ? Localized("PRO_15",
                                        "Tu espacio en la nube está lleno. Tus cambios siguen "
                                        "aquí: elimina algún proyecto y vuelve a guardar.")
                            : Localized("POP_11",
                                        "Tus cambios siguen aquí: vuelve a guardar en un momento. Si tu "
                                        "conexión funciona, el fallo es nuestro.")})
        .Then([] { UIEvents::Trigger_SceneErrorSaved(); });
}

void SaveAndLoadManager::AskWhichToKeep(const Save& save, const std::string& other) {
    const Confirm question{
        .title = Localized("PRO_01", "Este proyecto se ha guardado en otro sitio"),
        .message = Localized(
            "PRO_02",
            "Desde que lo abriste se ha guardado en otra ventana u otro dispositivo. Guarda una copia para "
            "conservar las dos versiones, o sustituye la otra por esta."),
        .yes = Localized("PRO_03", "Guardar una copia"),
        .no = Localized("POP_80", "Sustituir")};
    Ask(question).Then([this, save, other](Answer answer) {
        if (answer == Answer::YES) SaveCopy(save);
        if (answer != Answer::NO) return;
        save.project->version = other;  // whoever saves after that is asked about again
        SaveScene(save);
    });
}

void SaveAndLoadManager::OfferCopy(const Save& save) {
    const Confirm question{
        .title = Localized("PRO_08", "Este proyecto es de otra persona"),
        .message = Localized(
            "PRO_09",
            "Solo quien lo creó y su equipo pueden cambiarlo. Guarda una copia para conservar tus cambios."),
        .yes = Localized("PRO_03", "Guardar una copia")};
    Ask(question).Then([this, save](Answer answer) {
        if (answer == Answer::YES) SaveCopy(save);
    });
}

void SaveAndLoadManager::SaveCopy(const Save& save) {
    TrySaveScene({.overRideName = true, .actionType = save.next, .shared = save.shared});
}

// --- What follows ---

void SaveAndLoadManager::GoOn(ActionType next, Unsaved changes) {
    switch (next) {
        case ActionType::newProject:
            return OpenProjectSelector(SelectorPage::NEW_PROJECT, changes);
        case ActionType::demoProject:
            return OpenProjectSelector(SelectorPage::EXAMPLES, changes);
        case ActionType::loadProject:
            return OpenProjectSelector(SelectorPage::OWN_PROJECTS, changes);
        case ActionType::loadProjectByCode:
            return OpenProjectSelector(SelectorPage::BY_CODE, changes);
        case ActionType::renderGallery:
            return OpenProjectSelector(SelectorPage::RENDERS, changes);
        case ActionType::openSharedCode:
            return UIEvents::Trigger_PopupOpen(PopupType::SHARED_CODE,
                                               Localized("POP_35", "Compartir proyecto"),
                                               Localized("POP_36", "Copia el código para compartirlo"),
                                               {{}, {}, std::string(current._sceneLowJSon->_id)});
        case ActionType::logout:
            ProjectSceneLoader::ShowWaiting();
            return WebApi::Instance()->LogoutToServer(Session::m_email, [this, changes](bool isDone) {
                UIEvents::Trigger_HideLoading();
                OnLogoutComplete(isDone, changes);
            });
        case ActionType::none:
            return;
    }
}

}  // namespace app
