// How the open project gets into the cloud.
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/game_manager.h"
#include "app/net/asset_data.h"
#include "app/net/web_api.h"
#include "app/projects/project_events.h"
#include "app/projects/project_file.h"
#include "app/projects/project_name_question.h"
#include "app/projects/save_and_load_manager.h"
#include "app/projects/scene_entity_data.h"
#include "app/projects/scene_low_json.h"
#include "app/projects/thumbnail_controller.h"
#include "app/rooms/location.h"
#include "app/scene/objects/object_entity.h"
#include "app/ui/popups/ask.h"
#include "app/ui/popups/popup_events.h"
#include "app/view/light/directional_light_controller.h"
#include "app/world_manager.h"
#include "engine/time/log.h"

namespace app {

static constexpr float OPACITY = 0.8f;  // of the loading overlay

// --- What is saved, and may it be ---

std::shared_ptr<SceneEntityData> SaveAndLoadManager::GenerateSceneData() {
    const WorldManager& world = *WorldManager::Instance();
    auto scene = SceneEntityData::Make();
    scene->SetLocationData(world.hierarchyIterator->GetLocations().ToList());
    scene->SetObject3dDataDetached(world.hierarchyIterator->GetAllFloorAssetsWithoutLocation().ToList());
    scene->directionalLightData = world.m_dirLightController->GetData();
    return scene;
}

static std::shared_ptr<SceneLowJSon> NewRecord(const std::string& name, bool isDemo) {
    auto project = std::make_shared<SceneLowJSon>();
    project->name = name;
    project->type = isDemo ? WebApi::m_demoScene : WebApi::m_scene;
    project->author = std::to_string(GameManager::m_userId);
    return project;
}

bool SaveAndLoadManager::CanUserSaveThisProject() const {
    if (!_sceneLowJSon) return false;
    if (_sceneLowJSon->author == std::to_string(GameManager::m_userId)) return true;
    if (_sceneLowJSon->type == WebApi::m_demoScene) return false;
    return ConfigurationInstaller::Instance().Switches().showTeamProjects || _sceneLowJSon->author.IsAbsent();
}

bool SaveAndLoadManager::IsSceneSavedInBackend() const {
    return _sceneLowJSon && !_sceneLowJSon->_id.empty();
}

// --- Under which name ---

void SaveAndLoadManager::TrySaveScene(const SaveRequest& request) {
    if (_sceneLowJSon && !request.overRideName) {
        _sceneLowJSon->shared = request.shared;
        return SaveScene({}, false, request.actionType);
    }
    AskForProjectName().Then([this, request](const NameAnswer& answer) {
        if (answer.isRefused && request.OnCancelClicked) request.OnCancelClicked();
        if (!answer.project) return;
        _sceneLowJSon = NewRecord(answer.project->name, answer.project->isDemo);
        _sceneLowJSon->shared = request.shared;
        SaveScene(answer.project->thumbnail, answer.project->inProduction, request.actionType);
    });
}

void SaveAndLoadManager::TrySaveSceneNoPopup(Text sceneName, bool overRideName) {
    if (!_sceneLowJSon || overRideName) _sceneLowJSon = NewRecord(sceneName, false);
    SaveScene({}, false, ActionType::none);
}

// --- The save itself ---

void SaveAndLoadManager::SaveScene(engine::Bytes thumbnail, bool inProduction, ActionType next) {
    if (!CanUserSaveThisProject())
        return engine::Log::Info("Avoiding SaveScene as user don't have the permissions");
    if (saving.IsRunning()) return;
    saving = engine::Routines::Start(Store(std::move(thumbnail), inProduction, next), Id());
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

static engine::Promise<bool> StoreFile(engine::Bytes file, const std::shared_ptr<SceneLowJSon>& project,
                                       bool inProduction) {
    if (file.empty()) return engine::Promise<bool>::Resolved(false);
    engine::Promise<bool> stored;
    WebApi::Instance()->PostScene(
        project, std::move(file), [](const auto&) {}, [stored](bool isDone) { stored.Resolve(isDone); },
        project->type, inProduction);
    return stored;
}

engine::Routine SaveAndLoadManager::Store(engine::Bytes thumbnail, bool inProduction, ActionType next) {
    UIEvents::Trigger_ShowLoading(3, OPACITY, true);
    NetworkEvents::Trigger_LoadProgress(0);
    const auto project = _sceneLowJSon;

    // Who is about to leave doesn't wait for a picture.
    if (next != ActionType::logout && thumbnail.empty()) {
        const bool isDemo = project->type == WebApi::m_demoScene;
        thumbnail = Utils::TakeScreenShot(isDemo ? 512 : 325, isDemo ? 256 : 190, true);
    }
    project->thumbnailId = (co_await StoreThumbnail(std::move(thumbnail), *project, inProduction)).Get();

    // What is edited from now on is not in this file.
    projectHasChanges = false;
    engine::Bytes file;  // stays empty when the scene can't be written
    engine::Guarded("Project", [&] { file = WriteProjectFile(GenerateSceneData()); });
    const bool isStored = (co_await StoreFile(std::move(file), project, inProduction)).Get();
    UIEvents::Trigger_HideLoading();
    if (!isStored) {
        projectHasChanges = true;
        co_await Tell({.title = LocalizationHelper::TextOr("POP_10", "Error en Guardado"),
                       .message = LocalizationHelper::TextOr("POP_11", "No se ha guardado correctamente")});
        UIEvents::Trigger_SceneErrorSaved();
        co_return;
    }
    DeleteAutoSaveScene();
    GoOn(next);
    UIEvents::Trigger_SceneSaved();
}

// --- What follows ---

void SaveAndLoadManager::GoOn(ActionType next) {
    const auto openSelector = [](const Options& options) {
        UIEvents::Trigger_PopupOpen(PopupType::PROJECT_SELECTOR, "", "", options);
    };
    switch (next) {
        case ActionType::newProject:
            return openSelector({});
        case ActionType::demoProject:
            return openSelector({"", "", false, true, true});
        case ActionType::loadProject:
            return openSelector({"", "", true});
        case ActionType::loadProjectByCode:
            return openSelector({"", "", false, true, false, true});
        case ActionType::renderGallery:
            return openSelector({"", "", false, false, false, false, true});
        case ActionType::openSharedCode:
            return UIEvents::Trigger_PopupOpen(
                PopupType::SHARED_CODE, LocalizationHelper::TextOr("POP_35", "Compartir Proyecto"),
                LocalizationHelper::TextOr("POP_36", "Copia el código para compartirlo"),
                {{}, {}, std::string(_sceneLowJSon->_id)});
        case ActionType::logout:
            return WebApi::Instance()->LogoutToServer(GameManager::m_email,
                                                      [this](bool isDone) { OnLogoutComplete(isDone); });
        case ActionType::none:
            return;
    }
}

}  // namespace app
