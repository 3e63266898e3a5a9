#include "app/selector/project_deletion.h"

#include "app/core/texts/localization_helper.h"
#include "app/net/usage_metrics.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"

namespace app {

using engine::Promise;

static Promise<> DeleteAsset(const std::string& id) {
    if (id.empty()) return Promise<>::Resolved();
    Promise<> deleted;
    WebApi::Instance()->DeleteAssetById(id, [deleted](bool isDone) {
        if (isDone) return deleted.Resolve();
        deleted.Reject(
            Localized("POP_14",
                      "No se ha podido eliminar el proyecto. Vuelve a intentarlo en un momento; si "
                      "tu conexión funciona, el fallo es nuestro."));
    });
    return deleted;
}

Promise<> DeleteStoredProject(const SceneRecord& project) {
    auto& projects = SaveAndLoadManager::Instance();
    if (SaveAndLoadManager::IsAutosaved(*project)) {
        projects.DeleteAutoSaveScene(project->_id);
        return Promise<>::Resolved();
    }
    return DeleteAsset(project->thumbnailId)
        .Then([project] { return DeleteAsset(project->_id); })
        .Then([project, &projects] {
            UsageMetrics::DeleteProject(project->_id);
            projects.DeleteSceneReferenceIfItsOpened(project->_id);
        });
}

}  // namespace app
