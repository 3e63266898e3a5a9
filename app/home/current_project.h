// Which project is open, as the cloud service knows it, and whether there is something to save.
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

class CurrentProject : public Service<CurrentProject> {
public:
    static constexpr const char* SCENE_SAVED = "Auto Guardado";  // stands for a name or an id

    std::shared_ptr<SceneLowJSon> _sceneLowJSon;  // null when it has no name yet
    // Whoever changes what a project stores sets it, each time. Edits in the history do so by themselves.
    UnsavedChanges projectHasChanges;

    bool IsSceneSavedInBackend() const;
    const std::string& GetProjectName() const;  // empty when it has none yet
    std::string GetProjectId() const;           // SCENE_SAVED when it was never saved
    std::string GetProjectAuthor() const;       // a user's id; empty when it has no name yet
};

}  // namespace app
