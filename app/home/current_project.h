// Which project is open, as the cloud service knows it, and whether there is something to save.
#pragma once

#include <algorithm>
#include <memory>
#include <string>

#include "app/core/service.h"

namespace app {

struct SceneLowJSon;

// Yes or no to whoever asks. Each change is counted, so that none is missed while others are being stored.
class UnsavedChanges {
public:
    UnsavedChanges& operator=(bool areThere) {
        areThere ? ++count : saved = count;
        return *this;
    }
    operator bool() const { return count != saved; }
    int Count() const { return count; }
    void SetSaved(int earlierCount) { saved = std::max(saved, earlierCount); }

private:
    int count = 0, saved = 0;
};

class CurrentProject : public Service<CurrentProject> {
public:
    static constexpr const char* SCENE_SAVED = "Auto Guardado";  // stands for a name or an id

    std::shared_ptr<SceneLowJSon> _sceneLowJSon;  // null when it was never saved
    // Whoever changes what a project stores sets it, each time. Edits in the history do so by themselves.
    UnsavedChanges projectHasChanges;

    bool IsSceneSavedInBackend() const { return _sceneLowJSon != nullptr; }
    const std::string& GetProjectName() const;  // empty when it was never saved
    std::string GetProjectId() const;           // SCENE_SAVED when it was never saved
    std::string GetProjectAuthor() const;       // a user's id; empty when it was never saved
};

}  // namespace app
