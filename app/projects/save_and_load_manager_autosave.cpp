// The copies of unsaved homes on this device.
#include <algorithm>

#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/home/records/scene_entity_data.h"
#include "app/net/records/scene_low_json.h"
#include "app/net/web_api.h"
#include "app/projects/autosave_cycle.h"
#include "app/projects/project_file.h"
#include "app/projects/project_scene_loader.h"
#include "app/projects/project_selector.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/loading.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/ui/popups/ask.h"
#include "engine/io/culture.h"
#include "engine/io/files.h"
#include "engine/io/record_description.h"
#include "engine/io/record_json.h"
#include "engine/time/log.h"
#include "engine/visit.h"

namespace app {

using engine::Files;
using engine::Folder;
using engine::Visit;

static constexpr const char* AUTOSAVED = "autoSave";

// A copy is a project file and its record. Both are named after the visit that has the home open, and after
// the home.
static const std::string FOLDER = "autosaved/", RECORD = ".json";

struct HomeCopy : SceneLowJSon {
    SceneLowJSon project;  // which it belongs to, in the version that it was made from; none: without a name

    ZELMORA_DERIVED_RECORD(HomeCopy, SceneLowJSon, project)
};

static std::string HomeOf(const std::string& copy) {
    return FOLDER + copy + ".home";
}
static std::string RecordOf(const std::string& copy) {
    return FOLDER + copy + RECORD;
}
static std::string VisitOf(const std::string& copy) {
    return copy.substr(0, copy.find('.'));
}

bool SaveAndLoadManager::IsAutosaved(const SceneLowJSon& project) {
    return project.type == AUTOSAVED;
}

static std::string ProjectOf(const std::string& copy) {
    const auto record = Files::ReadText(Folder::Persistent, RecordOf(copy));
    return record ? std::string(engine::ReadFlatJson<HomeCopy>(*record)->project._id) : "";
}

bool SaveAndLoadManager::HoldsOnlyChanges(const SceneLowJSon& project) {
    return !ProjectOf(project._id).empty();
}

engine::Promise<bool> SaveAndLoadManager::IsAlsoInCloud(const SceneLowJSon& copy) {
    const std::string project = ProjectOf(copy._id);
    if (project.empty()) return engine::Promise<bool>::Resolved(false);
    engine::Promise<bool> known;
    WebApi::Instance()->GetAssetFileInfo(project, [known](auto* file) { known.Resolve(file != nullptr); });
    return known;
}

// --- Of the open home ---

// Another home is open, or nobody can get back to it: the copy that there may be stays as it is.
void SaveAndLoadManager::BeginAutosave() {
    current.copy = {.id = Visit::Current().Name() + "." + Utils::GetAnUID(), .owner = Session::m_userId};
}

static bool HoldsNothing(const SceneEntityData& home) {
    return home.locationData.empty() && home.object3dDataDetached.empty() &&
           home.vexaCubeDataDetached.empty();
}

void SaveAndLoadManager::AutoSaveScene(bool atOnce) {
    // A home that is still being built isn't whole.
    if (!current.projectHasChanges || sceneEntityDataBuilder.IsBuilding() || IsCopied()) return;
    const int state = current.projectHasChanges.State();
    const auto scene = GenerateSceneData();
    if (HoldsNothing(*scene)) return;
    current.copy.state = UnsavedChanges::NO_STATE;
    if (atOnce) return StoreCopy(state, WriteProjectFile(scene));
    engine::Routines::Start(StoreCopyInNextFrame(current.copy.id, state, scene), Id());
}

engine::Routine SaveAndLoadManager::StoreCopyInNextFrame(std::string copy, int state,
                                                         std::shared_ptr<SceneEntityData> scene) {
    co_await engine::NextFrame();
    const bool isNewerThere = current.copy.state != UnsavedChanges::NO_STATE;
    if (copy == current.copy.id && current.projectHasChanges && !isNewerThere)
        StoreCopy(state, WriteProjectFile(scene));
}

bool SaveAndLoadManager::IsCopied() const {
    return current.copy.state == current.projectHasChanges.State() && Visit::Current().IsRemembered(FOLDER) &&
           Files::Read(Folder::Persistent, RecordOf(current.copy.id));
}

void SaveAndLoadManager::CopyWhatIsSaved(int state, const engine::Bytes& home) {
    if (!current.projectHasChanges) return;
    if (state == current.projectHasChanges.State()) return StoreCopy(state, home);
    current.copy.state = UnsavedChanges::NO_STATE;
    AutoSaveScene();  // with what has been edited since
}

void SaveAndLoadManager::StoreCopy(int state, const engine::Bytes& home) {
    const engine::Culture culture = engine::Host::Current().device.UserCulture();
    const std::time_t seconds = std::time(nullptr);
    const std::tm now = engine::LocalTime(seconds);
    HomeCopy record;
    if (current._sceneLowJSon) record.project = *current._sceneLowJSon;
    record.project.fileUrl = {};  // whoever knows it can write there
    record.name = current.GetProjectName().empty() ? CurrentProject::SCENE_SAVED : current.GetProjectName();
    record.type = AUTOSAVED;
    record.author = std::to_string(current.copy.owner);
    record.createTimestamp = engine::WriteDate(now, culture.datePattern + " HH:mm");
    record.updateTimestamp = engine::WriteDate(now, culture.datePattern + " 00:00:00");
    record.version = std::to_string(seconds);
    DeviceCopy& copy = current.copy;
    copy.isRefused = !Files::Write(Folder::Persistent, HomeOf(copy.id), home) ||
                     !Files::WriteText(Folder::Persistent, RecordOf(copy.id), engine::WriteJson(record));
    if (!copy.isRefused) copy.state = state;
}

// People have undone what it was made for. Of a home that was never saved it stays: nothing else would.
void SaveAndLoadManager::DropNeedlessCopy() {
    if (!current.projectHasChanges && current.IsSceneSavedInBackend()) DeleteAutoSaveScene(current.copy.id);
}

// What is opened from a copy is the project that it was made of, with changes that are nowhere else. It gets
// a copy under a name of its own, which no other page offers.
void SaveAndLoadManager::TakeOver(const std::string& copy) {
    current.projectHasChanges = true;
    const auto home = Files::Read(Folder::Persistent, HomeOf(copy));
    const auto record = Files::ReadText(Folder::Persistent, RecordOf(copy));
    if (!home || !record) return;
    SceneLowJSon project = engine::ReadFlatJson<HomeCopy>(*record)->project;
    // Some copies of earlier versions of this program would replace whatever the cloud has by now.
    if (!project._id.empty() && project.version.empty()) project.version = "unknown";
    const bool isNamed = !project.name.empty() || !project._id.empty();
    if (isNamed) current._sceneLowJSon = std::make_shared<SceneLowJSon>(std::move(project));
    const bool isKept = Files::Write(Folder::Persistent, HomeOf(current.copy.id), *home) &&
                        Files::WriteText(Folder::Persistent, RecordOf(current.copy.id), *record);
    DeleteAutoSaveScene(isKept ? copy : current.copy.id);
    if (!isKept) current.copy.id = copy;  // there is no room for another
    current.copy.state = current.projectHasChanges.State();
}

// The home stays open behind the sign-in, in case that no copy can be made.
void SaveAndLoadManager::KeepWhenSignedOut(PopupType type, const std::string&, const std::string&,
                                           const Options&) {
    if (type != PopupType::LOGIN) return;
    AutosaveCycle::Instance()->StopAutosaveCycle();
    if (saving.IsRunning()) {  // it will never be answered
        saving.Stop();
        UIEvents::Trigger_HideLoading();
    }
    AutoSaveScene();  // people may come here again, by way of the registration: then it is kept already
}

void SaveAndLoadManager::GoOnAfterSignIn() {
    if (!current.projectHasChanges || IsCopied() || HoldsNothing(*GenerateSceneData())) {
        // The project selector offers its owner what was open. This may be somebody else.
        const bool wasOpen = current.projectHasChanges || current.IsSceneSavedInBackend();
        wasOpen ? StartNewProject() : BeginAutosave();
        return OpenFirstProjectSelector();
    }
    if (current.copy.owner != Session::m_userId) return AskForItsOwner();
    AutosaveCycle::Instance()->StartAutosaveCycle();
}

void SaveAndLoadManager::AskForItsOwner() {
    const Confirm question{
        .title = Localized("PRO_11", "Hay un proyecto sin guardar de otra cuenta"),
        .message = Localized("PRO_12",
                             "Este navegador no ha podido guardar una copia. Inicia sesión "
                             "con esa cuenta para seguir con él, o "
                             "descártalo para siempre."),
        .yes = Localized("POP_53", "Iniciar sesión"),
        .no = Localized("SEL_51", "Descartar")};
    Ask(question).Then([](Answer answer) {
        if (answer == Answer::NO) {
            Instance().StartNewProject();
            return OpenFirstProjectSelector();
        }
        ProjectSceneLoader::ShowWaiting();  // it is somebody else's home
        WebApi::Instance()->LogoutToServer(Session::m_email, [](bool) {
            UIEvents::Trigger_HideLoading();
            const std::string label = Localized("LOG_12", "Entrar");
            UIEvents::Trigger_PopupOpen(PopupType::LOGIN, label, "", {label});
        });
    });
}

// --- Of homes that aren't open ---

// Earlier versions had one copy for everybody, as JSON among the preferences.
static void TakeOverOldCopy() {
    constexpr const char *SCENE_LOW_JSON_SAVED = "SceneLowJson_Autosaved", *NAME = "earlier.version";
    engine::Storage& storage = engine::Host::Current().storage;
    const auto home = storage.Preference(CurrentProject::SCENE_SAVED);
    const auto record = storage.Preference(SCENE_LOW_JSON_SAVED);
    if (!home || !record) return;
    const auto scene = engine::ReadJson<std::shared_ptr<SceneEntityData>>(*home);
    if (!scene || !*scene) return engine::Log::Error("Autosaved project: " + scene.error);
    if (!Files::Write(Folder::Persistent, HomeOf(NAME), WriteProjectFile(*scene)) ||
        !Files::WriteText(Folder::Persistent, RecordOf(NAME), *record))
        return;
    storage.SetPreference(CurrentProject::SCENE_SAVED, std::nullopt);
    storage.SetPreference(SCENE_LOW_JSON_SAVED, std::nullopt);
}

// Nobody else has it open, or is about to. While that can't be known of others, at least the copies of this
// visit are there.
static bool IsFree(const std::string& copy) {
    Visit& visit = Visit::Current();
    if (!visit.KnowsOthers()) return VisitOf(copy) == visit.Name();
    return !visit.IsGoingOn(VisitOf(copy)) && !visit.IsGoingOn(copy);
}

static std::vector<std::shared_ptr<SceneLowJSon>> FindCopies() {
    std::vector<std::shared_ptr<SceneLowJSon>> copies;
    for (const std::string& file : Files::List(Folder::Persistent, FOLDER)) {
        if (!file.ends_with(RECORD)) continue;
        auto record = engine::ReadFlatJson<SceneLowJSon>(*Files::ReadText(Folder::Persistent, file));
        if (!record || record->author != std::to_string(Session::m_userId)) continue;
        record.value._id = file.substr(FOLDER.size(), file.size() - FOLDER.size() - RECORD.size());
        if (IsFree(record->_id)) copies.push_back(std::make_shared<SceneLowJSon>(std::move(record.value)));
    }
    std::sort(copies.begin(), copies.end(),
              [](const auto& one, const auto& other) { return one->version > other->version; });
    return copies;
}

engine::Promise<std::vector<std::shared_ptr<SceneLowJSon>>> SaveAndLoadManager::LoadAutoSaveSceneLowJsons(
    double patience) {
    engine::Promise<std::vector<std::shared_ptr<SceneLowJSon>>> loaded;
    Visit::Current().Refresh(patience, [loaded, open = current.copy.id] {
        if (Visit::Current().KnowsOthers()) TakeOverOldCopy();  // another page may have done so
        auto copies = FindCopies();
        std::erase_if(copies, [&open](const auto& copy) { return copy->_id == open; });
        loaded.Resolve(std::move(copies));
    });
    return loaded;
}

// They hold no version of that one, so whoever saves them is asked which to keep.
engine::Promise<> SaveAndLoadManager::MoveCopies(const std::string& former, const std::string& next) {
    if (former.empty() || former == next) return engine::Promise<>::Resolved();
    return LoadAutoSaveSceneLowJsons().Then([former, next](const auto& copies) {
        for (const auto& copy : copies) {
            const std::string file = RecordOf(copy->_id);
            HomeCopy record =
                engine::ReadFlatJson<HomeCopy>(*Files::ReadText(Folder::Persistent, file)).value;
            if (record.project._id != former) continue;
            record.project._id = next;
            Files::WriteText(Folder::Persistent, file, engine::WriteJson(record));
        }
    });
}

engine::Bytes SaveAndLoadManager::LoadAutoSaveScene(const std::string& copy) const {
    return Files::Read(Folder::Persistent, HomeOf(copy)).value_or(engine::Bytes());
}

void SaveAndLoadManager::DeleteAutoSaveScene(const std::string& copy) {
    Files::Delete(Folder::Persistent, RecordOf(copy));
    Files::Delete(Folder::Persistent, HomeOf(copy));
}

// --- Where nothing can be copied ---

// The user learns it once, and is asked before the page closes for as long as changes are kept nowhere.
engine::Routine SaveAndLoadManager::WatchOverChanges() {
    constexpr double PATIENCE = 5;  // seconds in which the browser may open its store again
    const auto areInDanger = [this] {
        return current.projectHasChanges &&
               (current.copy.isRefused || !Visit::Current().IsRemembered(FOLDER));
    };
    const auto canSave = [] {
        return !ScenePointer::Instance()->IsTaken() && !Session::m_token.empty() && !Loading::isCovering;
    };
    for (bool isTold = false;;) {
        co_await engine::Until(areInDanger);
        const engine::LeavingQuestion question;
        co_await engine::RealSeconds(PATIENCE);
        co_await engine::Until(canSave);
        if (!isTold && areInDanger()) {
            isTold = true;
            Tell({.title = Localized("PRO_06", "Este navegador no guarda copias"),
                  .message = Localized("PRO_07",
                                       "Puede que no le quede espacio o que la ventana sea "
                                       "privada. Guarda tu proyecto antes de "
                                       "cerrar la página: lo que no esté en la nube se perderá.")});
        }
        co_await engine::Until([areInDanger] { return !areInDanger(); });
    }
}

}  // namespace app
