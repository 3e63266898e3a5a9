// The client of the render service: gives it jobs and asks how far they are.
#pragma once

#include "app/core/service.h"
#include "app/net/records/render_state.h"
#include "app/net/records/resolution_credits.h"
#include "app/render/render_config.h"
#include "engine/host.h"
#include "engine/time/promise.h"

namespace app {

struct RenderOrder;

// Of the files that a render makes, the small picture has one of its own; the others come with the large one.
enum class FileIdType { _none, _preview, _denoiser, _normals, _position, _reflectance };

// A rejection's reason is that of the request.
class RenderController : public Service<RenderController> {
public:
    using States = std::vector<std::shared_ptr<RenderState>>;

    // --- An order, in this sequence ---
    engine::Promise<RenderJobOutputData> CreateRenderJob(const RenderOrder& order);
    engine::Promise<> UploadSceneDescriptionCompressed(engine::Bytes scene, const std::string& fileUrl);
    engine::Promise<> LaunchRender(const std::string& jobId);

    // --- Jobs ---
    // Null when it has no render, or numbers that can't be read.
    static std::shared_ptr<RenderState> StateOf(const RenderJobOutputData& job);
    engine::Promise<States> GetJobsCollection();  // the user's
    engine::Promise<std::shared_ptr<RenderState>> GetJobById(
        const std::string& jobId);                              // null when it has no render
    engine::Promise<> DeleteJobById(const std::string& jobId);  // also ends it
    // The state in which it stays when its picture is finished by then; null when it is gone.
    engine::Promise<std::shared_ptr<RenderState>> DeleteUnfinishedJob(const std::string& jobId);

    // --- What can be ordered; null when the service doesn't tell. Each is asked for once in a run ---
    engine::Promise<std::shared_ptr<const RenderConfig>> GetRenderConfig();
    engine::Promise<std::shared_ptr<const ResolutionCredits>> GetRenderResolutionCredits();

    // --- Where pictures cost credits: how many the user has, asked anew each time ---
    static constexpr int NO_ANSWER = -1, NO_ANSWER_YET = -2;
    engine::Promise<int> GetUserGatewayCredits();

    // Null when there is no such picture (yet). A file id is the render's name, or the name of a raw picture.
    engine::Promise<std::shared_ptr<RenderFileData>> GetFinalRenderTexture(const std::string& jobId,
                                                                           const std::string& renderId,
                                                                           const std::string& fileId,
                                                                           FileIdType type);

private:
    std::shared_ptr<const RenderConfig> renderConfig;
    std::shared_ptr<const ResolutionCredits> renderResolutionCredits;
};

}  // namespace app
