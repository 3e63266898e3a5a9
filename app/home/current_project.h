// The home in the editor: which project it is, as the cloud service knows it, and where it is kept.
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "app/core/service.h"

namespace app {

struct SceneLowJSon;

// Yes or no to whoever asks. Each state of the home has a number, so that no change is missed while others
// are being stored, and whoever undoes back to what is saved has nothing to save.
class UnsavedChanges {
public:
    static constexpr int NO_STATE = -1;

    UnsavedChanges& operator=(bool areThere) {
        state = ++latest;
        if (!areThere) saved = opened = state;
        return *this;
    }
    operator bool() const { return state != saved; }
    int State() const { return state; }
    // While a state is on its way, and after a failure, nobody knows which one the cloud has.
    void BeginSaving() { saved = NO_STATE; }
    void SetSaved(int earlier) {
        if (earlier >= opened) saved = earlier;  // else another home is open by now
    }
    // An edit has led from one state to another, and leads back when it is undone. When there have been
    // changes in between, it leads to a state that was never there.
    void Pass(int& from, int& to) {
        if (from != state) to = ++latest;
        from = std::exchange(state, to);
    }

private:
    int latest = 0, state = 0, saved = 0, opened = 0;
};

// The copy on this device, in case that the page is closed too early.
struct DeviceCopy {
    std::string id;
    int32_t owner = 0;                     // who has opened the home, and may have to sign in again by now
    int state = UnsavedChanges::NO_STATE;  // of the home that it holds
    bool isRefused = false;                // there was no room
};

// Three members say all that is known of the open home. None of them is an answer: what people say goes along
// with the save or the leaving that they were asked about, and is forgotten with it.
class CurrentProject : public Service<CurrentProject> {
public:
    static constexpr const char* SCENE_SAVED = "Auto Guardado";  // stands for a name or an id

    // Null when it has no name yet, without an id when the cloud doesn't know it. A save takes the place of
    // its version: the one that the home was made from, or that people have chosen to replace.
    std::shared_ptr<SceneLowJSon> _sceneLowJSon;
    // Whoever changes what a project stores sets it, each time. Edits in the history do so by themselves.
    UnsavedChanges projectHasChanges;
    DeviceCopy copy;

    // --- What becomes of it ---
    void Close();                                             // an empty one takes its place
    void BeginSaving(std::shared_ptr<SceneLowJSon> project);  // under the same name, or as another project
    void EndSaving(int state);                                // the cloud has that one
    void LoseProject();                                       // which was deleted: the home is nowhere else

    bool IsSceneSavedInBackend() const;
    const std::string& GetProjectName() const;  // empty when it has none yet
    std::string GetProjectId() const;           // SCENE_SAVED when it was never saved
    std::string GetProjectAuthor() const;       // a user's id; empty when it has no name yet
};

}  // namespace app
