// How far an ordered render is, as the render service last told.
#pragma once

#include <ctime>
#include <memory>

#include "app/net/records/render_job.h"

namespace app {

struct RenderButtonJson;

struct RenderState {
    std::string name, jobId, renderId;
    std::string fileId, outputVli;           // the picture's file name; a working file of the service
    std::time_t startTime = 0, endTime = 0;  // 0: not yet
    bool isAsCreated = false;                // the service says that nothing has happened to the job since
    bool previewReady = false;
    float progress = -1;  // the share of the work that is done, 0 to 1
    int32_t sl = -1;      // sampling level
    double secondsLeft = 0;
    bool stopRender = false;
    int64_t timeLimit = -1;
    std::optional<std::vector<engine::OptionalText>> error;  // only when it has failed
    std::string notes;  // on products that the picture lacks, a line each

    bool IsFinished() const { return error || endTime != 0; }
    bool HasPicture() const { return endTime != 0 && !error && !stopRender; }
    bool HasLostHome() const;  // the page was closed before all of the home had been sent
    // For certain. A picture that waits for its turn has no start yet either, but its job has changed.
    bool WasNeverLaunched() const;

    // Of the job's first render; null when it has none. Throws when a number can't be read.
    static std::shared_ptr<RenderState> Of(const RenderJobOutputData& job);
    static std::shared_ptr<RenderState> Of(const RenderButtonJson& ended);
};

}  // namespace app
