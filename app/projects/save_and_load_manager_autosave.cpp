// The copy of the open project on this device.
#include "app/game_manager.h"
#include "app/projects/project_file.h"
#include "app/projects/save_and_load_manager.h"
#include "app/projects/scene_entity_data.h"
#include "app/projects/scene_low_json.h"
#include "app/ui/popups/popup_type.h"
#include "engine/io/culture.h"
#include "engine/io/record_json.h"
#include "engine/time/log.h"

namespace app {

static constexpr const char* SCENE_LOW_JSON_SAVED = "SceneLowJson_Autosaved";

static engine::Storage& Preferences() {
    return engine::Host::Current().storage;
}

void SaveAndLoadManager::AutoSaveScene() {
    // What is in the cloud as it stands needs no copy, and there may be one of something else.
    if (_sceneLowJSon && !projectHasChanges) return;
    const auto scene = GenerateSceneData();
    if (scene->locationData.empty()) return;

    const engine::Culture culture = engine::Host::Current().device.UserCulture();
    const std::tm now = engine::LocalTime();
    SceneLowJSon record;
    record.name = record._id = SCENE_SAVED;
    record.type = "autoSave";
    record.author = std::to_string(GameManager::m_userId);
    record.createTimestamp = engine::WriteDate(now, culture.datePattern + " HH:mm");
    record.updateTimestamp = engine::WriteDate(now, culture.datePattern + " 00:00:00");
    const bool isKept = Preferences().SetPreference(SCENE_SAVED, engine::WriteJson(scene)) &&
                        Preferences().SetPreference(SCENE_LOW_JSON_SAVED, engine::WriteJson(record));
    if (!isKept) engine::Log::Error("There is no room on this device to keep a copy of the project");
}

std::shared_ptr<SceneLowJSon> SaveAndLoadManager::LoadAutoSaveSceneLowJson() const {
    const auto text = Preferences().Preference(SCENE_LOW_JSON_SAVED);
    if (!text) return nullptr;
    auto record = engine::ReadFlatJson<SceneLowJSon>(*text);
    const bool isOwn = record && record->author == std::to_string(GameManager::m_userId);
    return isOwn ? std::make_shared<SceneLowJSon>(std::move(record.value)) : nullptr;
}

std::optional<engine::Bytes> SaveAndLoadManager::LoadAutoSaveScene() const {
    const auto text = Preferences().Preference(SCENE_SAVED);
    if (!text) return std::nullopt;
    const auto scene = engine::ReadJson<std::shared_ptr<SceneEntityData>>(*text);
    if (scene && *scene) return WriteProjectFile(*scene);
    engine::Log::Error("Autosaved project: " + scene.error);
    return std::nullopt;
}

// Whoever has to sign in again comes back to the project selector, and finds there what was open.
void SaveAndLoadManager::KeepWhenSignedOut(PopupType type, Text, Text, const Options&) {
    if (type != PopupType::LOGIN) return;
    if (saving.IsRunning()) {  // it will never be answered
        saving.Stop();
        projectHasChanges = true;
    }
    if (projectHasChanges) AutoSaveScene();
}

void SaveAndLoadManager::DeleteAutoSaveScene() {
    Preferences().SetPreference(SCENE_LOW_JSON_SAVED, std::nullopt);
    Preferences().SetPreference(SCENE_SAVED, std::nullopt);
}

}  // namespace app
