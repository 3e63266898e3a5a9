/*
 * Builds a RenderState from the service's description of a job or from a stored record, and judges
 * by its members whether the render ever started.
 */
#include "app/net/records/render_state.h"

#include <stdexcept>

#include "app/net/records/render_button_json.h"
#include "app/net/records/render_errors.h"
#include "engine/io/culture.h"

namespace app {

// An empty text counts as 0. Anything else must be a number with a decimal point, whatever the
// user's culture; the exception otherwise leaves Of() as well.
static double NumberIn(const engine::OptionalText& text) {
    if (text.empty()) return 0;
    const auto number = engine::ReadNumber(text, engine::INVARIANT);
    return number ? *number : throw std::runtime_error("\"" + text + "\" is no number");
}

bool RenderState::HasLostHome() const {
    // The known text must be the only error; with a second one beside it this is false.
    return error && *error == std::vector<engine::OptionalText>{HOME_NOT_ARRIVED};
}

bool RenderState::WasNeverLaunched() const {
    // A state made from a stored record never has isAsCreated set, so for it only the lost home
    // counts.
    return HasLostHome() || (isAsCreated && startTime == 0 && !IsFinished());
}

std::shared_ptr<RenderState> RenderState::Of(const RenderJobOutputData& job) {
    if (job.renders.empty()) return nullptr;
    const auto& [renderId, render] = job.renders.front();
    RenderState state;
    state.name = job.name;
    state.jobId = job._id;
    // Without the first check, two absent times, both 0, would pass for an untouched job.
    state.isAsCreated = job.createtime._seconds != 0 && job.updateTime == job.createtime;
    state.renderId = renderId;
    state.fileId = render.outputImage;
    state.outputVli = render.outputVli;
    state.startTime = render.startTime._seconds;
    state.endTime = render.endTime._seconds;
    state.previewReady = render.previewReady;
    // An empty progress becomes 0 here, so the default of -1 remains only in states made from
    // stored records.
    state.progress = static_cast<float>(NumberIn(render.progress));
    state.sl = render.sl;
    state.secondsLeft = NumberIn(render.secondsLeft);
    state.stopRender = render.stopRender;
    state.timeLimit = static_cast<int64_t>(NumberIn(render.timeLimit));
    state.error = render.error;
    for (const engine::OptionalText& note : render.notes)
        state.notes += (state.notes.empty() ? "" : "\n") + note;
    return std::make_shared<RenderState>(std::move(state));
}

// For records that have ended: before that, endTime holds when the record was stored, and
// IsFinished() would take it for an end.
std::shared_ptr<RenderState> RenderState::Of(const RenderButtonJson& ended) {
    RenderState state;
    state.name = ended.name;
    state.jobId = ended.jobId;
    state.renderId = ended.renderId;
    state.fileId = ended.fileId;
    state.endTime = ended.endTime;
    state.error = ended.errors;
    state.notes = ended.notes;
    return std::make_shared<RenderState>(std::move(state));
}

}  // namespace app
