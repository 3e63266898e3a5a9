// Renders on the server: jobs, their files, and the records that stay of them.
#include "app/net/api_calls.h"
#include "app/net/records/asset_data.h"
#include "app/net/records/render_button_json.h"
#include "app/net/records/render_job.h"
#include "engine/io/culture.h"
#include "engine/io/record_description.h"

namespace app {

using engine::Http;

static std::string Job(const std::string& jobId) {
    return ApiAddress("jobs/" + jobId);
}

// Files are called as people have named the render.
static std::string Files(const std::string& jobId, const std::string& renderId,
                         const std::string& name = "") {
    // Without a name the address ends in "/files/", which asks for the list of files:
    // jobs/j/render/r/files/. With a name it leads to that one file.
    return Job(jobId) + "/render/" + renderId + "/files/" + Http::Escape(name);
}

// --- Jobs ---

void WebApi::AddRenderJob(const RenderJobData& renderJobData,
                          std::function<void(const RenderJobOutputData&)> onRenderJobCallReturned,
                          std::function<void(const RenderErrorData&)> onRenderErrorReturned) {
    // The written order is both the body of the request and the key in failedOrders, so two orders
    // are the same when their JSON is the same to the letter.
    const std::string order = engine::WriteJson(renderJobData);
    engine::HttpRequest request = Creation(Http::Json("POST", ApiAddress("jobs"), order));
    // An order that failed before goes to its old address, which carries the same creation name,
    // so that it does not count as a second one. Extracting also forgets it: a new failure puts it
    // back below, while after an answer the next equal order gets a fresh name.
    if (const auto before = failedOrders.extract(order)) request.url = before.mapped();
    ServerEndpointCall::Start(
        Signed(request),
        [onRenderJobCallReturned, onRenderErrorReturned](const engine::Bytes& body) {
            // An answer that cannot be read as a job is told as an error with the reader's
            // message. The order is not kept then, since only a failed call is put into
            // failedOrders.
            const auto job = engine::ReadJson<RenderJobOutputData>(TextOf(body));
            job ? onRenderJobCallReturned(*job) : onRenderErrorReturned({job.error});
        },
        [this, order, url = request.url, onRenderErrorReturned](const std::string& errorText) {
            failedOrders[order] = url;
            onRenderErrorReturned({errorText});
        });
}

void WebApi::GetJobList(int32_t userId, TextReady receivedJSon, bool findById, Failed onError) {
    // Without findById the userId is ignored and all jobs are asked for: "jobs" instead of
    // "jobs?userId=7".
    const std::string owner = findById ? "?userId=" + std::to_string(userId) : "";
    ServerEndpointCall::Start(Signed(Http::Get(ApiAddress("jobs" + owner))), AsText(std::move(receivedJSon)),
                              [onError](const std::string& errorText) {
                                  LogError(errorText + " bucket = JOBS");
                                  if (onError) onError(errorText);
                              });
}

// The service wants a body, although there is nothing to say.
static engine::HttpRequest Order(const std::string& url) {
    // The body is two quotation marks, an empty JSON string. Http::Raw sends the bytes as they
    // are, and the tests expect no Content-Type with it.
    return Signed(Http::Raw("POST", url, {'"', '"'}));
}

void WebApi::StartRender(const std::string& jobId, Done onSuccessResult) {
    // One callback serves both ends: true after success, false after failure.
    ServerEndpointCall::Start(Order(Job(jobId) + "/render"), AsDone(onSuccessResult),
                              AsFalse(onSuccessResult));
}

void WebApi::ForceStopRender(const std::string& jobId, const std::string& renderId, Done onSuccessResult) {
    ServerEndpointCall::Start(Order(Job(jobId) + "/render/" + renderId + "/forceStop"),
                              AsDone(onSuccessResult), AsFalse(onSuccessResult));
}

void WebApi::DeleteRenderJob(const std::string& jobId, Done onSuccessResult) {
    // AsDeleted instead of AsFalse, because a job that is already gone counts as deleted. An
    // earlier attempt may have reached the service although its answer was lost, and the next one
    // then finds nothing.
    ServerEndpointCall::Start(Signed(Http::Raw("DELETE", Job(jobId), {})), AsDone(onSuccessResult),
                              AsDeleted(onSuccessResult));
}

void WebApi::DeleteUnfinishedRenderJob(const std::string& jobId, Done onSuccessResult) {
    // The condition travels with the request and the state of the job is not looked at here, so a
    // job that ends in the meantime is judged by the service.
    ServerEndpointCall::Start(Signed(Http::Raw("DELETE", Job(jobId) + "?if=unfinished", {})),
                              AsDone(onSuccessResult), AsDeleted(onSuccessResult));
}

// --- Their files ---

void WebApi::GetRenderFileNamesData(
    const std::string& jobId, const std::string& renderId,
    std::function<void(const std::vector<engine::OptionalText>*)> onRenderFileNamesReturned) {
    ServerEndpointCall::Start(
        Signed(Http::Get(Files(jobId, renderId))),
        [onRenderFileNamesReturned](const engine::Bytes& body) {
            const auto names = engine::ReadJson<std::vector<engine::OptionalText>>(TextOf(body));
            // The pointer leads into a local of this handler and holds only during the call, so a
            // receiver that needs the names later must copy them. Null stands for a failed call as
            // well as for an unreadable list.
            onRenderFileNamesReturned(names ? &*names : nullptr);
        },
        [onRenderFileNamesReturned](const std::string&) { onRenderFileNamesReturned(nullptr); });
}

void WebApi::GetRenderFileData(
    const std::string& jobId, const std::string& renderId, const std::string& fileId,
    std::function<void(std::shared_ptr<RenderFileData>)> onRenderFileDataReturned) {
    // Whether the image is raw is decided by the name that was asked for, and the ending must be
    // written in small letters: "a.exr" is raw, "a.EXR" is not.
    ServerEndpointCall::Start(
        Signed(Http::Get(Files(jobId, renderId, fileId))),
        [isRaw = fileId.ends_with(".exr"), onRenderFileDataReturned](const engine::Bytes& body) {
            auto file = engine::ReadJson<RenderFileData>(TextOf(body));
            // This overrides whatever the answer says, and has to come before the value is moved
            // into the shared pointer. After a failed reading it changes a value that is then
            // dropped.
            file.value.IsRawImage = isRaw;
            onRenderFileDataReturned(file ? std::make_shared<RenderFileData>(std::move(file.value))
                                          : nullptr);
        },
        [onRenderFileDataReturned](const std::string&) { onRenderFileDataReturned(nullptr); });
}

void WebApi::GetRendersFileInfo(const std::string& jobId, const std::string& renderId,
                                const std::string& fileId,
                                std::function<void(const AssetFileInfoData*)> onRenderFileInfoReturned) {
    // The address of the file itself is passed; the request goes to that address with /fileInfo at
    // its end.
    AskForFileInfo(Files(jobId, renderId, fileId), std::move(onRenderFileInfoReturned));
}

// --- Records ---

void WebApi::GetRenderButtons(TextReady receivedJSon) {
    // The receiver is copied into both handlers, so it also hears of a failure, as an absent text.
    ListAssets(AssetDataQuery::AllOf(m_renderButtons), AsMember("renderButtons", receivedJSon),
               AsAbsent(receivedJSon));
}

// The fields of the list are sent even when they are empty; those appended after it are sent only
// when they have something to say. The order of the fields is the order in the body, and the tests
// compare it.
static Http::Fields FormOf(const RenderButtonJson& render) {
    // NOT_ENDED must keep the shape of DATE, because both go into endTimeString.
    constexpr const char *DATE = "yyyy/MM/dd HH:mm:ss", *NOT_ENDED = "1970/01/01 01:00:00";
    // Errors travel as JSON inside a form field, so one error "out of memory" becomes ["out of
    // memory"] before the form is escaped. A picture that is not image360 is sent as imageView.
    // The date is the user's local time at the moment of sending, not a time from the record.
    Http::Fields form{
        {"name", render.name},
        {"jobId", render.jobId},
        {"renderId", render.renderId},
        {"fileId", render.fileId},
        {"projectId", render.projectId},
        {"userPerformedId", render.userPerformedId},
        {"userCrmAccountId", render.userCrmAccountId},
        {"renderImageTypeName",
         render.renderImageType == RenderImageType::image360 ? "image360" : "imageView"},
        {"endTimeString",
         render.hasEnded ? engine::WriteDate(engine::LocalTime(render.endTime), DATE) : NOT_ENDED},
        {"error", render.errors ? engine::WriteJson(*render.errors) : ""},
        {"date", engine::WriteDate(engine::LocalTime(), DATE)},
        {"type", WebApi::m_renderButtons}};
    if (!render.notes.empty()) form.emplace_back("notes", render.notes);
    // Only true is ever sent; for false the field is missing.
    if (render.lacksLightOrObjects) form.emplace_back("lacksLightOrObjects", "true");
    if (!render.title.empty()) form.emplace_back("title", render.title);
    if (!render.renderThumbnailId.empty()) form.emplace_back("renderThumbnailId", render.renderThumbnailId);
    return form;
}

void WebApi::PostRenderButton(const RenderButtonJson& renderButton, Done onComplete) {
    // An empty _id creates a record under a creation name, while "r1" sends a PATCH to assets/r1.
    ServerEndpointCall::Start(ChangeOfAsset(renderButton._id, FormOf(renderButton)), AsDone(onComplete),
                              AsFalse(onComplete));
}

}  // namespace app
