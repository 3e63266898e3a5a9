/*
 * Deletes a project, either the automatic copy or one stored on the server. A stored one goes in
 * two steps, first its thumbnail and then the project itself, and after both the usage is noted
 * and the project is closed if it is open. A failure in either step reaches the caller as a
 * rejected promise.
 */
#include "app/projects/selector/project_deletion.h"

#include "app/net/network_events.h"
#include "app/net/server_endpoint_call.h"
#include "app/net/usage_metrics.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/popups/popup_events.h"

namespace app {

using engine::Promise;

static Promise<> DeleteAsset(const std::string& id) {
    Promise<> deleted;
    WebApi::Instance()->DeleteAssetById(
        id, [deleted](bool isDone) { isDone ? deleted.Resolve() : deleted.Reject("It is still there"); });
    return deleted;
}

// An earlier try may have got no further than this: then it is gone already.
static Promise<> DeleteThumbnail(const std::string& id) {
    // Without a thumbnail there is nothing to ask the server for, and the project can go at once.
    if (id.empty()) return Promise<>::Resolved();
    Promise<> deleted;
    DeleteAsset(id).WhenSettled([id, deleted](const Promise<>& tried) {
        if (tried.State() == engine::PromiseState::Resolved) return deleted.Resolve();
        // A failed deletion is settled by asking for the picture: if the server doesn't find it,
        // that counts as deleted.
        WebApi::Instance()->GetAssetById(id, [deleted](const engine::Text& answer) {
            const bool isGone = answer == ServerEndpointCall::ResourceNotFound;
            isGone ? deleted.Resolve() : deleted.Reject("The picture is still there");
        });
    });
    return deleted;
}

Promise<> DeleteStoredProject(const SceneRecord& project) {
    auto& projects = SaveAndLoadManager::Instance();
    if (project->_id == SaveAndLoadManager::SCENE_SAVED) {
        projects.DeleteAutoSaveScene();
        return Promise<>::Resolved();
    }
    UIEvents::Trigger_ShowLoading(2, 0.8f, true);
    NetworkEvents::Trigger_LoadProgress(0);
    // The project holds the thumbnail's id, so it goes last: if the picture can't be deleted, the
    // project is still there for another try.
    const Promise<> deleted =
        DeleteThumbnail(project->thumbnailId).Then([project] { return DeleteAsset(project->_id); });
    deleted.WhenSettled([](const Promise<>&) { UIEvents::Trigger_HideLoading(); });
    return deleted.Then([project, &projects] {
        UsageMetrics::DeleteProject(project->_id);
        projects.DeleteSceneReferenceIfItsOpened(project->_id);
    });
}

}  // namespace app
