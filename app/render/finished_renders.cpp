#include "app/render/finished_renders.h"

#include <algorithm>
#include <map>
#include <set>

#include "app/core/session.h"
#include "app/net/server_endpoint_call.h"
#include "app/render/render_manager.h"
#include "app/ui/events/popup_events.h"

namespace app {

using engine::Promise;

static bool BelongsTo(ProjectList list, const RenderButtonJson& render) {
    const bool isOwn = RenderManager::IsOwn(render);
    if (list == ProjectList::RENDERS) return isOwn;
    return !isOwn && render.userCrmAccountId == Session::m_crmAccountId;
}

// Of a job without a picture nothing is shown, and a render that was stored twice only once.
static RenderRecords Finished(std::vector<RenderButtonJson> all, ProjectList list,
                              std::set<std::string> jobsWithoutPicture) {
    std::stable_sort(all.begin(), all.end(),
                     [](const auto& one, const auto& other) { return one.endTime > other.endTime; });
    for (const RenderButtonJson& one : all) {
        if (one.errors) jobsWithoutPicture.insert(one.jobId);
    }
    std::set<std::pair<std::string, std::string>> known;
    RenderRecords renders;
    for (RenderButtonJson& one : all) {
        if (!one.hasEnded || !BelongsTo(list, one) || jobsWithoutPicture.contains(one.jobId)) continue;
        if (known.emplace(one.jobId, one.renderId).second)
            renders.push_back(std::make_shared<RenderButtonJson>(std::move(one)));
    }
    return renders;
}

// Of those that hadn't ended when they were stored, only their jobs know whether they have, and of the others
// whether their pictures are still there. The page may have been closed in the middle of an order: then
// nobody works on it, and after a while its job is gone.
static engine::Routine Complete(std::vector<RenderButtonJson> all, ProjectList list,
                                Promise<RenderRecords> completed) {
    using State = Promise<std::shared_ptr<RenderState>>;
    const auto listed = co_await RenderManager::GetRendersStates();
    if (listed.State() != engine::PromiseState::Resolved)
        co_return completed.Resolve(Finished(std::move(all), list, {}));
    std::map<std::string, State> jobs;
    for (const auto& state : listed.Get()) jobs.emplace(state->jobId, State::Resolved(state));

    const bool isOwn = list == ProjectList::RENDERS;
    std::set<std::string> jobsWithoutPicture;
    for (RenderButtonJson& one : all) {
        if (one.errors || !BelongsTo(list, one)) continue;
        const auto job = jobs.find(one.jobId);  // the service may list only the latest
        const State state =
            co_await (job == jobs.end() ? RenderManager::GetRenderState(one.jobId) : job->second);
        const bool isKnown = state.State() == engine::PromiseState::Resolved && state.Get();
        const bool isGone = state.State() == engine::PromiseState::Rejected &&
                            state.Reason() == ServerEndpointCall::ResourceNotFound;
        if (isGone || (isKnown && state.Get()->stopRender)) jobsWithoutPicture.insert(one.jobId);
        if (isKnown && one.Complete(*state.Get()) && isOwn) RenderManager::SaveRenderButton(one);
        if (isGone && isOwn && !one.hasEnded) RenderManager::DeleteRenderButton(one);
    }
    completed.Resolve(Finished(std::move(all), list, std::move(jobsWithoutPicture)));
}

Promise<RenderRecords> LoadRenders(ProjectList list) {
    ProjectSceneLoader::ShowWaiting();
    const auto loaded =
        RenderManager::LoadRenderButtons().Then([list](const std::vector<RenderButtonJson>& all) {
            Promise<RenderRecords> completed;
            engine::Routines::Start(Complete(all, list, completed));
            return completed;
        });
    loaded.WhenSettled([](const auto&) { UIEvents::Trigger_HideLoading(); });
    return loaded;
}

}  // namespace app
