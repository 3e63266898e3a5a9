#include "app/render/unsent_orders.h"

#include "app/core/session.h"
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

static std::string FileOf(const RenderButtonJson& order) {
    return FOLDER + Visit::Current().Name() + "." + order.jobId;
}

void UnsentOrders::Remember(const RenderButtonJson& order) {
    Files::WriteText(Folder::Persistent, FileOf(order), engine::WriteJson(order));
}

void UnsentOrders::Forget(const RenderButtonJson& order) {
    Files::Delete(Folder::Persistent, FileOf(order));
}

// What can't be deleted in this visit is left to the next one.
static engine::Routine Delete(RenderButtonJson order, std::string file) {
    constexpr double FIRST_PAUSE = 5, LAST_PAUSE = 1000;  // seconds
    const auto isOwnerHere = [&order] { return RenderManager::IsOwn(order); };
    for (double pause = FIRST_PAUSE; pause < LAST_PAUSE; pause *= 2) {
        co_await engine::Until(isOwnerHere);
        const auto removed = RenderManager::RemoveRender(*RenderState::Of(order));
        co_await removed;
        if (removed.State() == engine::PromiseState::Resolved) {
            Files::Delete(Folder::Persistent, file);
            co_return;
        }
        co_await engine::RealSeconds(pause);
    }
}

void UnsentOrders::Withdraw(const RenderButtonJson& order) {
    Remember(order);
    engine::Routines::Start(Delete(order, FileOf(order)));
}

void UnsentOrders::WithdrawThoseOfEarlierVisits() {
    Visit::Current().Refresh([] {
        for (const std::string& file : Files::List(Folder::Persistent, FOLDER)) {
            const std::string visit = file.substr(FOLDER.size(), file.rfind('.') - FOLDER.size());
            if (visit == Visit::Current().Name() || Visit::Current().IsGoingOn(visit)) continue;
            const auto order = engine::ReadJson<RenderButtonJson>(*Files::ReadText(Folder::Persistent, file));
            if (order && RenderManager::IsOwn(*order)) engine::Routines::Start(Delete(*order, file));
        }
    });
}

}  // namespace app
