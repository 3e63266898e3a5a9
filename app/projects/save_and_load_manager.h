// The open project: keeps it in the cloud and on this device, opens others, and knows whether there is
// something to save.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/core/options.h"
#include "app/core/service.h"
#include "app/home/current_project.h"
#include "app/projects/project_selector.h"
#include "app/projects/scene_entity_data_builder.h"
#include "engine/host.h"
#include "engine/visit.h"

namespace app {

enum class PopupType;
struct SceneLowJSon;

// What a save is followed by.
enum class ActionType {
    newProject,  // the project selector; the next ones on another of its pages
    demoProject,
    loadProject,
    loadProjectByCode,
    openSharedCode,  // shows the code
    renderGallery,
    logout,
    none,
};

struct SaveRequest {
    bool overRideName = false;  // as a new project, whose name the user is asked for
    ActionType actionType = ActionType::none;
    bool shared = false;                              // others can open it by its code
    std::string message = {};                         // why a name is asked for, if it is
    std::function<void()> OnCancelClicked = nullptr;  // "No guardar", when a name is asked for
};

class SaveAndLoadManager : public Service<SaveAndLoadManager> {
public:
    SaveAndLoadManager();

    // --- Saving. The user sees that it is at work, and hears of a failure; then it can be repeated ---
    // SaveAndLoadManager::Instance().TrySaveScene({.actionType = ActionType::loadProject});
    void TrySaveScene(const SaveRequest& request);  // asks for a name where there is none
    void TrySaveSceneNoPopup(const std::string& sceneName, bool overRideName);
    bool CanUserSaveThisProject() const;  // under its name; false when it has none
    bool CanUserCopyThisProject() const { return true; }
    void GoOn(ActionType next, Unsaved changes = Unsaved::KEPT);  // leaves the project as it is

    // --- Opening ---
    // Puts it in place of the open one, but only if the file can be read; else the user is told, and the
    // promise rejected. Resolves when the home stands.
    engine::Promise<> LoadScene(std::shared_ptr<SceneLowJSon> project, const engine::Bytes& file,
                                Unsaved changes = Unsaved::KEPT);
    void StartNewProject(Unsaved changes = Unsaved::KEPT);  // an empty one
    void DeleteSceneReferenceIfItsOpened(const std::string& deletedSceneID);

    // The answer to a sign-out. The home is gone then, and the user may sign in again.
    void OnLogoutComplete(bool isDone, Unsaved changes = Unsaved::KEPT);
    // Into the project selector; but nobody leaves a home that couldn't be kept when its sign-in expired.
    void GoOnAfterSignIn();

    // --- Copies on this device, in case that a page is closed too early: one of each home with changes ---
    static bool IsAutosaved(const SceneLowJSon& project);
    static bool HoldsOnlyChanges(const SceneLowJSon& project);  // a copy of one that the cloud knew
    // Whether the cloud still has what the copy was made from. No when nobody knows.
    static engine::Promise<bool> IsAlsoInCloud(const SceneLowJSon& copy);
    // Unless there is a copy of the open home as it stands. Not at once: it is stored in the next frame.
    void AutoSaveScene(bool atOnce = true);
    // Those of who is signed in, the latest first, but none of a home that is open, here or in another page.
    // Of a device that takes longer to tell, only those of this visit.
    engine::Promise<std::vector<std::shared_ptr<SceneLowJSon>>> LoadAutoSaveSceneLowJsons(
        double patience = engine::Visit::SHORT_PATIENCE);
    engine::Bytes LoadAutoSaveScene(const std::string& copy) const;  // by its id: a project file
    void DeleteAutoSaveScene(const std::string& copy);

private:
    static std::shared_ptr<SceneEntityData> GenerateSceneData();  // of what is in the scene
    void TellOfDamage(const SceneLowJSon& project);

    struct Save {
        std::shared_ptr<SceneLowJSon> project;
        engine::Bytes thumbnail = {};  // empty: a picture of the scene
        bool inProduction = false;
        ActionType next = ActionType::none;
        bool shared = false;
    };
    void SaveScene(Save save);
    engine::Routine Store(Save save);
    void TellFailure(const std::string& problem);
    void AskWhichToKeep(const Save& save, const std::string& other);  // the version that has come between
    void OfferCopy(const Save& save);                                 // of what only somebody else may change
    void SaveCopy(const Save& save);
    void StopWithoutMemory();
    void KeepWhenSignedOut(PopupType type, const std::string& title, const std::string& message,
                           const Options& options);
    void AskForItsOwner();

    void BeginAutosave();
    void CopyWhatIsSaved(int state, const engine::Bytes& home);  // or what it has become since
    void StoreCopy(int state, const engine::Bytes& home);
    // Unless there is no need any more.
    engine::Routine StoreCopyInNextFrame(std::string copy, int state, std::shared_ptr<SceneEntityData> scene);
    bool IsCopied() const;  // as it stands
    void DropNeedlessCopy();
    void TakeOver(const std::string& copy);
    // To the project that has taken the place of a deleted one.
    engine::Promise<> MoveCopies(const std::string& former, const std::string& next);
    engine::Routine WatchOverChanges();

    CurrentProject& current = CurrentProject::Instance();
    SceneEntityDataBuilder sceneEntityDataBuilder;
    engine::RoutineHandle saving, copying;  // copying: of what is stored, into its readable form
    engine::RoutineHandle covering;         // of a home that nobody sees yet
    bool isAskingForName = false;
};

}  // namespace app
