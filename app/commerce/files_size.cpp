/*
 * Adds up the sizes of a project's render files by asking the web service in steps: the render
 * records, the file names of each render, the size of each file. Small functions turn the
 * service's callbacks into promises, and the routines wait for one before they ask the next. An
 * answer that fails becomes an empty list or 0, so the sum goes on. Sizes of finished renders stay
 * in KnownRenders and are shared between sums.
 */
#include "app/commerce/files_size.h"

#include <charconv>
#include <map>

#include "app/core/service.h"
#include "app/net/records/asset_data.h"
#include "app/net/records/render_button_json.h"
#include "app/net/records/scene_low_json.h"
#include "app/net/web_api.h"
#include "engine/time/routine.h"

namespace app {
namespace {

using Names = std::vector<engine::OptionalText>;

// The callback holds a copy of the promise, and copies share one state: resolving it there reaches
// whoever waits for the one returned.
engine::Promise<Names> FilesOf(const RenderButtonJson& render) {
    engine::Promise<Names> names;
    WebApi::Instance()->GetRenderFileNamesData(render.jobId, render.renderId, [names](const Names* found) {
        names.Resolve(found ? *found : Names());
    });
    return names;
}

engine::Promise<int64_t> SizeOf(const RenderButtonJson& render, const std::string& file) {
    engine::Promise<int64_t> size;
    WebApi::Instance()->GetRendersFileInfo(
        render.jobId, render.renderId, file, [size](const AssetFileInfoData* info) {
            int64_t bytes = 0;
            // The size comes as text. When it is no number or too large for 64 bits, from_chars
            // leaves bytes at 0.
            if (info) std::from_chars(info->size.data(), info->size.data() + info->size.size(), bytes);
            size.Resolve(bytes);
        });
    return size;
}

// The parameters are taken by value because the routine goes on after its caller has returned,
// when references could point to nothing.
engine::Routine AddUpFiles(RenderButtonJson render, engine::Promise<int64_t> total) {
    int64_t sum = 0;
    // The names are copied so that they last through the loop and its waits, whatever becomes of
    // the promise they came from.
    for (const engine::OptionalText& name : Names((co_await FilesOf(render)).Get()))
        sum += (co_await SizeOf(render, name)).Get();
    total.Resolve(sum);
}

// What a finished render takes doesn't change, so each is asked about once, also by sums that run at the same
// time.
struct KnownRenders : Service<KnownRenders> {
    // By job and render, as "j/1". The promise is entered before its answer is there, so a second
    // sum finds it and waits for the same one.
    std::map<std::string, engine::Promise<int64_t>> sizes;
};

// Some projects have hundreds of renders, and nobody waits for the sum: other questions come first.
engine::Routine AddUp(std::string projectId, engine::Promise<int64_t> total) {
    constexpr double PAUSE = 0.25;  // seconds
    engine::Promise<std::string> records;
    WebApi::Instance()->GetRenderButtons(
        [records](const engine::OptionalText& json) { records.Resolve(json); });
    const auto renders = RenderButtonsFromJson::FromJson((co_await records).Get()).value.renderButtons;

    int64_t sum = 0;
    for (const RenderButtonJson& render : renders) {
        if (render.projectId != projectId) continue;
        auto& known = KnownRenders::Instance().sizes;
        const std::string id = render.jobId + "/" + std::string(render.renderId);
        const auto [entry, isNew] = known.try_emplace(id);
        // A copy, since another sum may erase the entry while this one waits.
        const engine::Promise<int64_t> size = entry->second;
        if (isNew) engine::Routines::Start(AddUpFiles(render, size));
        sum += (co_await size).Get();
        // A render that still runs may get more files, so its size is forgotten and a later sum
        // asks again.
        if (!render.hasEnded) known.erase(id);
        // Only after questions of its own; sizes that were known already cost no pause.
        if (isNew) co_await engine::RealSeconds(PAUSE);
    }
    total.Resolve(sum);
}

}  // namespace

engine::Promise<int64_t> FilesSize::CalculateFileSize(const SceneLowJSon& project) {
    engine::Promise<int64_t> total;
    engine::Routines::Start(AddUp(project._id, total));
    return total;
}

}  // namespace app
