#include "app/selector/project_deletion.h"

#include "app/core/texts/localization_helper.h"
#include "app/net/server_endpoint_call.h"
#include "app/net/usage_metrics.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"

namespace app {

using engine::Promise;

static std::string StillThere() {
    return LocalizationHelper::TextOr("POP_14", "No se ha podido eliminar la escena");
}

static Promise<> DeleteAsset(const std::string& id) {
    Promise<> deleted;
    WebApi::Instance()->DeleteAssetById(
        id, [deleted](bool isDone) { isDone ? deleted.Resolve() : deleted.Reject(StillThere()); });
    return deleted;
}

// An earlier try may have got no further than this: then it is gone already.
static Promise<> DeleteThumbnail(const std::string& id) {
    if (id.empty()) return Promise<>::Resolved();
    Promise<> deleted;
    DeleteAsset(id).WhenSettled([id, deleted](const Promise<>& tried) {
        if (tried.State() == engine::PromiseState::Resolved) return deleted.Resolve();
        WebApi::Instance()->GetAssetById(id, [deleted](const engine::Text& answer) {
            const bool isGone = answer == ServerEndpointCall::ResourceNotFound;
            isGone ? deleted.Resolve() : deleted.Reject(StillThere());
        });
    });
    return deleted;
}

Promise<> DeleteStoredProject(const SceneRecord& project) {
    auto& projects = SaveAndLoadManager::Instance();
    if (SaveAndLoadManager::IsAutosaved(*project)) {
        projects.DeleteAutoSaveScene(project->_id);
        return Promise<>::Resolved();
    }
    return DeleteThumbnail(project->thumbnailId)
        .Then([project] { return DeleteAsset(project->_id); })
        .Then([project, &projects] {
            UsageMetrics::DeleteProject(project->_id);
            projects.DeleteSceneReferenceIfItsOpened(project->_id);
        });
}

}  // namespace app
