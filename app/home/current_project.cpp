#include "app/home/current_project.h"

#include "app/net/records/scene_low_json.h"

namespace app {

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
