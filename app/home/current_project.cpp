#include "app/home/current_project.h"

#include "app/net/records/scene_low_json.h"

namespace app {

void CurrentProject::Close() {
    _sceneLowJSon = nullptr;
    projectHasChanges = false;
}

void CurrentProject::BeginSaving(std::shared_ptr<SceneLowJSon> project) {
    // A name that people have chosen holds, also when this fails; the copy has the one before.
    if (project != _sceneLowJSon) copy.state = UnsavedChanges::NO_STATE;
    _sceneLowJSon = std::move(project);
    projectHasChanges.BeginSaving();
}

void CurrentProject::EndSaving(int state) {
    projectHasChanges.SetSaved(state);
    copy.state = UnsavedChanges::NO_STATE;  // it belongs to the version before
}

void CurrentProject::LoseProject() {
    _sceneLowJSon = nullptr;
    projectHasChanges = true;
}

bool CurrentProject::IsSceneSavedInBackend() const {
    return _sceneLowJSon && !_sceneLowJSon->_id.empty();
}

const std::string& CurrentProject::GetProjectName() const {
    static const std::string NONE;
    return _sceneLowJSon ? _sceneLowJSon->name : NONE;
}

std::string CurrentProject::GetProjectId() const {
    return IsSceneSavedInBackend() ? _sceneLowJSon->_id : std::string(SCENE_SAVED);
}

std::string CurrentProject::GetProjectAuthor() const {
    return _sceneLowJSon ? std::string(_sceneLowJSon->author) : std::string();
}

}  // namespace app
