#include "app/selector/project_deletion.h"

#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/net/usage_metrics.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"

namespace app {

using engine::Promise;

static std::string WhyNotDeleted(const SceneLowJSon& project) {
    return project.author == std::to_string(Session::m_userId)
               ? Localized("POP_14",
                           "No se ha podido eliminar el proyecto. Vuelve a intentarlo en un momento; si tu "
                           "conexión funciona, el fallo es nuestro.")
               : Localized("PRO_10",
                           "Este proyecto es de otra persona. Solo quien lo creó puede eliminarlo.");
}

static Promise<> DeleteAsset(const std::string& id, const SceneRecord& project) {
    if (id.empty()) return Promise<>::Resolved();
    Promise<> deleted;
    WebApi::Instance()->DeleteAssetById(id, [deleted, project](bool isDone) {
        isDone ? deleted.Resolve() : deleted.Reject(WhyNotDeleted(*project));
    });
    return deleted;
}

Promise<> DeleteStoredProject(const SceneRecord& project) {
    auto& projects = SaveAndLoadManager::Instance();
    if (SaveAndLoadManager::IsAutosaved(*project)) {
        projects.DeleteAutoSaveScene(project->_id);
        return Promise<>::Resolved();
    }
    return DeleteAsset(project->thumbnailId, project)
        .Then([project] { return DeleteAsset(project->_id, project); })
        .Then([project, &projects] {
            UsageMetrics::DeleteProject(project->_id);
            projects.DeleteSceneReferenceIfItsOpened(project->_id);
        });
}

}  // namespace app
