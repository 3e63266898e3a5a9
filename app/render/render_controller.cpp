/*
 * Wraps the web calls for renders in promises: ordering, launching, watching and deleting jobs,
 * and fetching settings, credits and pictures. CreateRenderJob comes before LaunchRender, which
 * needs the id of an existing job. Launching and careful deletion run as routines that look the
 * job up to learn what really happened when a call fails. Settings and resolution credits stay in
 * the controller after the first readable answer. Failures are told in two ways: job calls reject,
 * while settings, credits and pictures resolve with null or NO_ANSWER.
 */
#include "app/render/render_controller.h"

#include <fmt/format.h>

#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/net/api_calls.h"
#include "app/net/records/credits_data.h"
#include "app/render/scene_data_builder.h"
#include "engine/io/record_description.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"

namespace app {

using engine::Promise;

using State = std::shared_ptr<RenderState>;

// --- An order ---

static RenderJobData JobOf(const RenderOrder& order) {
    // The name ties the scene file, the log and the picture together, so outputImage has to match
    // the -o argument. The sampling level likewise goes into both -sl and the sl field. A size of
    // 1920 by 1080 gives -res:1920x1080.
    const std::string& name = order.name;
    const std::string quality = std::to_string(order.samplingLevel);
    RenderArgumentsBase render;
    render.commandArguments = {
        "-vls:" + name + ".vls",
        "-log:vorlane_log_" + name + ".txt",
        fmt::format("-res:{}x{}", order.resolution.width, order.resolution.height),
        "-time:200",
        "-sl:" + quality,
        "-ml:0",
        "-novli:on",
        "-o:" + name + ".jpg",
        "-noimage:off",
        "-p:normal",
        "-rs:1",
        "-channel:denoiser,on,16,exr",
    };
    render.platform = "home";
    render.outputImage = name + ".jpg";
    render.command = "vorlane";
    render.sl = order.samplingLevel;
    return {.name = name, .renders = {render}};
}

Promise<RenderJobOutputData> RenderController::CreateRenderJob(const RenderOrder& order) {
    Promise<RenderJobOutputData> created;
    WebApi::Instance()->AddRenderJob(
        JobOf(order), [created](const RenderJobOutputData& job) { created.Resolve(job); },
        [created](const RenderErrorData& error) { created.Reject(error._errorMessage); });
    return created;
}

// The reason is held as a bare pointer until the answer comes, so it has to be a literal or live
// as long. Callers that look only at the state pass an empty one.
static WebApi::Done Settle(const Promise<>& promise, const char* reason) {
    return [promise, reason](bool isDone) { isDone ? promise.Resolve() : promise.Reject(reason); };
}

Promise<> RenderController::UploadSceneDescriptionCompressed(engine::Bytes scene,
                                                             const std::string& fileUrl) {
    Promise<> uploaded;
    WebApi::Instance()->UploadAssetToFileUrl(std::move(scene), fileUrl,
                                             Settle(uploaded, "The scene can't be uploaded"));
    return uploaded;
}

// An answer may get lost, and the connection stay away. Whoever hears of a failure orders the picture again
// and pays for both, so only the service tells of one, and only when it was there before the launch failed.
// Nobody has to stay for that long: the job itself shows how it gets on.
static engine::Routine Launch(std::string jobId, Promise<> launched) {
    constexpr double PATIENCE = 60, PAUSE = 5;  // seconds
    const double end = engine::Frame::RealTime() + PATIENCE;
    // Once the token changes, the loop ends and the launch is rejected instead of going on under a
    // different sign-in.
    const std::string signIn = Session::m_token;
    bool wasThere = false;
    while (signIn == Session::m_token) {
        // Whoever waits is let go after 60 seconds, but the loop goes on trying to start the job.
        if (engine::Frame::RealTime() > end) launched.Resolve();
        Promise<> answered;
        WebApi::Instance()->StartRender(jobId, Settle(answered, ""));
        co_await answered;
        if (answered.State() == engine::PromiseState::Resolved) co_return launched.Resolve();
        const auto job = co_await RenderController::Instance().GetJobById(jobId);
        const bool isThere = job.State() == engine::PromiseState::Resolved;
        // The launch may have worked although its answer was lost. A job that is there but can't
        // be read counts as launched too, as a false failure would lead to a second order.
        if (isThere && !(job.Get() && job.Get()->WasNeverLaunched())) co_return launched.Resolve();
        // One sighting isn't enough. If the first launch fails and the job is found unlaunched,
        // wasThere becomes true and the next try follows at once; if that fails too and the job is
        // still unlaunched, the launch is given up. A failed lookup in between starts the count
        // anew.
        if ((isThere && wasThere) || job.Reason() == ServerEndpointCall::ResourceNotFound)
            co_return launched.Reject("The render can't be started");
        wasThere = isThere;
        if (!isThere) co_await engine::RealSeconds(PAUSE);
    }
    launched.Reject("The sign-in has expired");
}

Promise<> RenderController::LaunchRender(const std::string& jobId) {
    Promise<> launched;
    // Launch outlives this call, so it takes the id by value; a reference could dangle after its
    // first pause.
    engine::Routines::Start(Launch(jobId, launched));
    return launched;
}

// --- Jobs ---

State RenderController::StateOf(const RenderJobOutputData& job) {
    // Null stands for a job that exists but can't be read. Catching the error here keeps one bad
    // job from spoiling the whole list.
    try {
        return RenderState::Of(job);
    } catch (const std::exception& error) {
        engine::Log::Error(fmt::format("Error processing render state {}: {}", job._id, error.what()));
        return nullptr;
    }
}

Promise<RenderController::States> RenderController::GetJobsCollection() {
    Promise<States> listed;
    const auto read = [listed](const engine::OptionalText& answer) {
        const auto jobs = engine::ReadJson<std::vector<RenderJobOutputData>>(answer);
        if (!jobs) return listed.Reject(jobs.error);
        States states;
        for (const RenderJobOutputData& job : *jobs) {
            // Unreadable jobs are left out, so the list may be shorter than the service's.
            if (State state = StateOf(job)) states.push_back(std::move(state));
        }
        listed.Resolve(std::move(states));
    };
    WebApi::Instance()->GetJobList(0, read, false, [listed](const std::string& why) { listed.Reject(why); });
    return listed;
}

Promise<State> RenderController::GetJobById(const std::string& jobId) {
    Promise<State> told;
    const auto read = [told](const engine::OptionalText& answer) {
        // Rejecting here would hide that reason, which callers compare with ResourceNotFound.
        if (answer.IsAbsent()) return;  // the reason follows
        const auto job = engine::ReadJson<RenderJobOutputData>(answer);
        // Resolving with null means that the job is there but unreadable. Callers have to tell
        // this from a rejection and test the state before using it.
        job ? told.Resolve(StateOf(*job)) : told.Reject(job.error);
    };
    WebApi::Instance()->SearchByCollectionId("jobs", jobId, read,
                                             [told](const std::string& why) { told.Reject(why); });
    return told;
}

Promise<> RenderController::DeleteJobById(const std::string& jobId) {
    Promise<> deleted;
    WebApi::Instance()->DeleteRenderJob(jobId, Settle(deleted, "The render can't be deleted"));
    return deleted;
}

// Not every service looks for itself whether the picture is finished, and a refusal may have other reasons:
// it is asked before, and after a refusal once more.
static engine::Routine DeleteUnlessFinished(std::string jobId, Promise<State> deleted) {
    const Errand errand;
    // The first round looks and then deletes, the second only looks. If the render finishes
    // between look and deletion and the service refuses, the second look finds the picture and
    // hands its state back.
    for (const bool wasRefused : {false, true}) {
        const auto job = co_await RenderController::Instance().GetJobById(jobId);
        // A job that is gone counts as deleted, which also covers a deletion that worked while its
        // answer got lost.
        if (job.Reason() == ServerEndpointCall::ResourceNotFound) co_return deleted.Resolve(nullptr);
        if (job.State() == engine::PromiseState::Rejected) co_return deleted.Reject(job.Reason());
        if (job.Get() && job.Get()->HasPicture()) co_return deleted.Resolve(job.Get());
        if (wasRefused) break;
        Promise<> answered;
        WebApi::Instance()->DeleteUnfinishedRenderJob(jobId, Settle(answered, ""));
        co_await answered;
        if (answered.State() == engine::PromiseState::Resolved) co_return deleted.Resolve(nullptr);
    }
    deleted.Reject("The render can't be deleted");
}

// Null tells that the job is gone; a state tells that its picture was finished first and the job
// was kept.
Promise<State> RenderController::DeleteUnfinishedJob(const std::string& jobId) {
    Promise<State> deleted;
    engine::Routines::Start(DeleteUnlessFinished(jobId, deleted));
    return deleted;
}

// --- What can be ordered ---

// Reads an answer into what is kept of it. Null when that isn't possible; then it is asked for again.
template <class Kept, class Read>
static Promise<std::shared_ptr<const Kept>> Fetch(const char* address, std::shared_ptr<const Kept>& kept,
                                                  Read read) {
    // Filled only once an answer has been read; calls made before that each send their own
    // request.
    if (kept) return Promise<std::shared_ptr<const Kept>>::Resolved(kept);
    Promise<std::shared_ptr<const Kept>> fetched;
    // The callback holds kept by reference, so it has to be something that outlives the request,
    // such as a member of the controller, and not a local.
    WebApi::Instance()->GetPrivateEndpointCall(
        address, [fetched, read, &kept](const engine::OptionalText& answer) {
            if (answer.empty()) return fetched.Resolve(nullptr);
            try {
                kept = std::make_shared<const Kept>(read(answer));
            } catch (const std::exception& error) {
                engine::Log::Error(fmt::format("Error processing render config: {}", error.what()));
                return fetched.Resolve(nullptr);
            }
            fetched.Resolve(kept);
        });
    return fetched;
}

// Turns a failed parse into an exception, which Fetch catches and answers with null.
template <class Document>
static Document Read(const std::string& answer) {
    auto document = engine::ReadJson<Document>(answer);
    return document ? std::move(document.value) : throw std::runtime_error(document.error);
}

Promise<std::shared_ptr<const RenderConfig>> RenderController::GetRenderConfig() {
    return Fetch("appConfig/renderConfig", renderConfig,
                 [](const std::string& answer) { return RenderConfig::Of(Read<RenderConfigJson>(answer)); });
}

Promise<std::shared_ptr<const ResolutionCredits>> RenderController::GetRenderResolutionCredits() {
    return Fetch("appConfig/resolutionCredits", renderResolutionCredits, Read<ResolutionCredits>);
}

Promise<int> RenderController::GetUserGatewayCredits() {
    const auto& configuration = ConfigurationInstaller::Instance();
    const WebApiSettings& gateway = configuration.AccountGateway();
    // The path is appended as it is, so the configured address has to end with a slash.
    const std::string address =
        configuration.IsProductionEnvironment() ? gateway.prodApiURL : gateway.devApiURL;
    Promise<int> counted;
    ServerEndpointCall::Start(
        Signed(engine::Http::Get(address + "users/me/checkCloudCredits")),
        [counted](const engine::Bytes& body) {
            // An unreadable body and a failed call both give NO_ANSWER, so callers have to compare
            // with it before they use the number.
            const auto credits = engine::ReadJson<CreditsData>(TextOf(body));
            counted.Resolve(credits ? credits->Data.quantity : NO_ANSWER);
        },
        [counted](const std::string& errorText) {
            LogError(errorText);
            counted.Resolve(NO_ANSWER);
        },
        QUIET);
    return counted;
}

// --- Pictures ---

using File = std::shared_ptr<RenderFileData>;

// Fills the given file and resolves with that same object, or with null when its content doesn't
// arrive. IsRawImage decides whether it is kept as bytes or loaded as a texture, not the file
// name.
static void Download(const File& file, const Promise<File>& fetched) {
    if (file->IsRawImage) {
        return WebApi::Instance()->GetTextureDataByFileUrl(
            file->fileUrl, [file, fetched](const std::optional<engine::Bytes>& bytes) {
                if (bytes) file->RenderImageRawData = *bytes;
                fetched.Resolve(bytes ? file : nullptr);
            });
    }
    WebApi::Instance()->GetTextureByFileUrl(file->fileUrl,
                                            [file, fetched](const engine::Shared<engine::Texture>& picture) {
                                                file->RenderTexture = picture;
                                                fetched.Resolve(picture ? file : nullptr);
                                            });
}

Promise<File> RenderController::GetFinalRenderTexture(const std::string& jobId, const std::string& renderId,
                                                      const std::string& fileId, FileIdType type) {
    const bool isPreview = type == FileIdType::_preview, isRaw = fileId.ends_with(".exr");
    // "a1" is asked for as "a1.jpg", its preview as "a1_preview.jpg", while "a1.exr" keeps its
    // name. The preview is tested first, so that of an .exr is a .jpg too.
    const std::string name = isPreview ? fileId + "_preview.jpg" : isRaw ? fileId : fileId + ".jpg";
    Promise<File> fetched;
    WebApi::Instance()->GetRenderFileData(jobId, renderId, name, [fetched](const File& file) {
        if (!file || file->fileUrl.empty()) return fetched.Resolve(nullptr);
        Download(file, fetched);
    });
    return fetched;
}

}  // namespace app
