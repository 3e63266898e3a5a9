/*
 * Keeps one JSON file for each order in persistent storage, so that a later visit can find what a
 * closed page left behind. Withdraw writes that file and starts Settle, which asks the service
 * about the job and deletes the file only once the matter is decided. WithdrawThoseOfEarlierVisits
 * starts the same routine for files that other visits left.
 */
#include "app/render/unsent_orders.h"

#include "app/core/session.h"
#include "app/net/server_endpoint_call.h"
#include "app/render/render_manager.h"
#include "engine/io/files.h"
#include "engine/io/record_json.h"
#include "engine/time/routine.h"
#include "engine/visit.h"

namespace app {

using engine::Files;
using engine::Folder;
using engine::Visit;

// Each has a file, named after the visit that sends it and after its job.
static const std::string FOLDER = "orders/";

// Visit v1 and job j2 give "orders/v1.j2". The current visit goes into the name, so files of
// earlier visits must be reached by their listed path; Settle is handed the path for that reason.
static std::string FileOf(const RenderButtonJson& order) {
    return FOLDER + Visit::Current().Name() + "." + order.jobId;
}

void UnsentOrders::Remember(const RenderButtonJson& order) {
    Files::WriteText(Folder::Persistent, FileOf(order), engine::WriteJson(order));
}

engine::Promise<> UnsentOrders::Forget(const RenderButtonJson& order) {
    Files::Delete(Folder::Persistent, FileOf(order));
    engine::Promise<> forgotten;
    // Resolves in the visit's callback, not on return: whoever launches the job has to wait for
    // this promise.
    Visit::Current().Remember([forgotten] { forgotten.Resolve(); });
    return forgotten;
}

// Rejects while the service doesn't answer.
static engine::Promise<> RemoveUnlessLaunched(const RenderButtonJson& order) {
    engine::Promise<> removed;
    RenderManager::GetRenderState(order.jobId).WhenSettled([order, removed](const auto& job) {
        const bool isKnown = job.State() == engine::PromiseState::Resolved;
        // Only "not found" counts as an answer here. Other failures say nothing about the job, so
        // Settle has to try again.
        if (!isKnown && job.Reason() != ServerEndpointCall::ResourceNotFound)
            return removed.Reject(job.Reason());
        // A known job stays unless its state says that it was never launched. A missing state
        // counts as launched, too.
        if (isKnown && !(job.Get() && job.Get()->WasNeverLaunched())) return removed.Resolve();
        RenderManager::RemoveRender(*RenderState::Of(order)).Then([](const auto&) {}).PassTo(removed);
    });
    return removed;
}

// What can't be settled in this visit is left to the next one.
static engine::Routine Settle(RenderButtonJson order, std::string file) {
    // The pauses are 5, 10, 20 and so on up to 640, which makes eight tries. After the last one
    // the file stays.
    constexpr double FIRST_PAUSE = 5, LAST_PAUSE = 1000;  // seconds
    // The order and the path are the routine's own copies, as it outlives the call that started
    // it.
    const auto isOwnerHere = [&order] { return RenderManager::IsOwn(order); };
    for (double pause = FIRST_PAUSE; pause < LAST_PAUSE; pause *= 2) {
        // Asked before each try, because the user may have changed during the pause.
        co_await engine::Until(isOwnerHere);
        const auto settled = RemoveUnlessLaunched(order);
        co_await settled;
        if (settled.State() == engine::PromiseState::Resolved) {
            Files::Delete(Folder::Persistent, file);
            co_return;
        }
        co_await engine::RealSeconds(pause);
    }
}

void UnsentOrders::Withdraw(const RenderButtonJson& order) {
    // Written before the routine starts, so that a page closed in between still leaves a trace.
    Remember(order);
    engine::Routines::Start(Settle(order, FileOf(order)));
}

void UnsentOrders::WithdrawThoseOfEarlierVisits() {
    Visit::Current().Refresh(Visit::LONG_PATIENCE, [] {
        for (const std::string& file : Files::List(Folder::Persistent, FOLDER)) {
            // "orders/a.b.j2" gives "a.b": the last dot is what separates, so a job's id must not
            // contain one.
            const std::string visit = file.substr(FOLDER.size(), file.rfind('.') - FOLDER.size());
            if (visit == Visit::Current().Name() || Visit::Current().IsGoingOn(visit)) continue;
            const auto order = engine::ReadJson<RenderButtonJson>(*Files::ReadText(Folder::Persistent, file));
            // Files that can't be parsed, or that belong to another user, are left where they are.
            if (order && RenderManager::IsOwn(*order)) engine::Routines::Start(Settle(*order, file));
        }
    });
}

}  // namespace app
