/*
 * Adds up the bytes of the files that belong to a project's renders, with a chain of requests to
 * the web API. CalculateFileSize starts a routine and returns its promise at once. The routine
 * asks for the renders, then for the file names of those of the project, then for each file's
 * size, and resolves the promise with the sum.
 */
#include "app/projects/files_size.h"

#include <charconv>

#include "app/net/asset_data.h"
#include "app/net/web_api.h"
#include "app/projects/scene_low_json.h"
#include "app/render/render_button_json.h"
#include "engine/time/routine.h"

namespace app {
namespace {

using Names = std::vector<engine::Text>;

engine::Promise<Names> FilesOf(const RenderButtonJson& render) {
    engine::Promise<Names> names;
    // A null answer becomes an empty list, so the sum still goes on.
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
            // Without a readable number from_chars leaves bytes at 0, and the file adds nothing.
            if (info) std::from_chars(info->size.data(), info->size.data() + info->size.size(), bytes);
            size.Resolve(bytes);
        });
    return size;
}

// All are asked at once, and then waited for.
engine::Routine AddUp(std::string projectId, engine::Promise<int64_t> total) {
    engine::Promise<std::string> records;
    WebApi::Instance()->GetRenderButtons([records](const engine::Text& json) { records.Resolve(json); });
    const auto renders = RenderButtonsFromJson::FromJson((co_await records).Get()).renderButtons;

    // The pointers lead into renders, which the routine keeps until it ends.
    std::vector<std::pair<const RenderButtonJson*, engine::Promise<Names>>> files;
    for (const RenderButtonJson& render : renders) {
        if (render.projectId == projectId) files.emplace_back(&render, FilesOf(render));
    }
    std::vector<engine::Promise<int64_t>> sizes;
    for (const auto& [render, names] : files) {
        for (const engine::Text& name : (co_await names).Get()) sizes.push_back(SizeOf(*render, name));
    }
    int64_t sum = 0;
    for (const auto& size : sizes) sum += (co_await size).Get();
    total.Resolve(sum);
}

}  // namespace

engine::Promise<int64_t> FilesSize::CalculateFileSize(const SceneLowJSon& project) {
    engine::Promise<int64_t> total;
    engine::Routines::Start(AddUp(project._id, total));
    return total;
}

}  // namespace app
