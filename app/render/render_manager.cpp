/*
 * Turns server requests about renders into promises: callbacks of WebApi are wrapped by hand,
 * promises of RenderController are passed on or given another reason. A render lives in two
 * places, as a job at the render service and as a record among the user's assets, and RemoveRender
 * takes away the job first and the record after it. Pictures pass through Open, which tells ready
 * textures from raw data that needs an adjuster. No state is kept here between calls.
 */
#include "app/render/render_manager.h"

#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/net/records/render_job.h"
#include "app/net/web_api.h"
#include "app/projects/thumbnail_controller.h"
#include "app/render/render_events.h"
#include "app/render/viewing/native_image_adjuster.h"
#include "engine/time/log.h"

namespace app {

using engine::Promise;

// --- Records ---

bool RenderManager::IsOwn(const RenderButtonJson& render) {
    return render.userPerformedId == std::to_string(Session::m_userId);
}

static std::string ListFailure() {
    return Localized("IMG_00",
                     "No se ha podido cargar la lista de imágenes. Vuelve a intentarlo en un momento; si tu "
                     "conexión funciona, el fallo es nuestro.");
}

Promise<std::vector<RenderButtonJson>> RenderManager::LoadRenderButtons() {
    Promise<std::vector<RenderButtonJson>> loaded;
    WebApi::Instance()->GetRenderButtons([loaded](const engine::OptionalText& answer) {
        const auto list = RenderButtonsFromJson::FromJson(answer);
        // An answer counts when list tests true, even with no records in it, or when at least one
        // record came out of it. A user without renders thus gets an empty vector and not a
        // failure.
        const bool hasCome = !answer.IsAbsent() && (list || !list.value.renderButtons.empty());
        hasCome ? loaded.Resolve(list.value.renderButtons) : loaded.Reject(ListFailure());
    });
    return loaded;
}

Promise<> RenderManager::SaveRenderButton(const RenderButtonJson& render) {
    Promise<> saved;
    WebApi::Instance()->PostRenderButton(render, [saved](bool isDone) {
        isDone ? saved.Resolve() : saved.Reject("The render's record can't be stored");
    });
    return saved;
}

Promise<> RenderManager::DeleteRenderButton(const RenderButtonJson& render) {
    Promise<> deleted;
    // The thumbnail's id is copied into the callback, since render is only a reference and may be
    // gone when the answer comes.
    WebApi::Instance()->DeleteAssetById(
        render._id, [deleted, thumbnail = render.renderThumbnailId](bool isDone) {
            if (!isDone)
                return deleted.Reject(Localized("IMG_01",
                                                "No se ha podido borrar la imagen. Vuelve a intentarlo en un "
                                                "momento; si tu conexión funciona, el fallo es nuestro."));
            // Comes after the check above, so that a record which couldn't be deleted keeps its
            // thumbnail. The promise resolves without waiting for this.
            if (!thumbnail.empty()) ThumbnailController::DeleteThumbnailImageFromServer(thumbnail);
            deleted.Resolve();
        });
    return deleted;
}

// One that was just ordered has no id here yet.
Promise<> RenderManager::DeleteRenderButton(const RenderState& render) {
    // Both jobId and renderId have to match, and the first match ends the search. No match counts
    // as done, so RemoveRender still gets to its event; a list that can't be loaded rejects the
    // deletion.
    return LoadRenderButtons().Then([render](const std::vector<RenderButtonJson>& records) {
        for (const RenderButtonJson& record : records) {
            if (record.jobId == render.jobId && record.renderId == render.renderId)
                return DeleteRenderButton(record);
        }
        return Promise<>::Resolved();
    });
}

// --- Jobs ---

Promise<RenderController::States> RenderManager::GetRendersStates() {
    Promise<RenderController::States> listed;
    RenderController::Instance().GetJobsCollection().WhenSettled([listed](const auto& answer) {
        answer.State() == engine::PromiseState::Resolved ? listed.Resolve(answer.Get())
                                                         : listed.Reject(ListFailure());
    });
    return listed;
}

Promise<std::shared_ptr<RenderState>> RenderManager::GetRenderState(const std::string& jobId) {
    return RenderController::Instance().GetJobById(jobId);
}

Promise<> RenderManager::StopAndDeleteRender(const std::string& jobId) {
    return RenderController::Instance().DeleteJobById(jobId);
}

Promise<std::shared_ptr<RenderState>> RenderManager::RemoveRender(const RenderState& render) {
    using State = std::shared_ptr<RenderState>;
    // What was finished in the given state is deleted outright and mapped to null. Anything else
    // goes through DeleteUnfinishedJob, as the picture may have been finished since.
    const auto deleted = render.IsFinished() ? StopAndDeleteRender(render.jobId).Then([] { return State(); })
                                             : RenderController::Instance().DeleteUnfinishedJob(render.jobId);
    return deleted.Then([render](const State& kept) {
        // A kept state ends it here: the record remains and no event is raised. Otherwise the
        // event waits until the record is deleted, so listeners who read the list again don't find
        // it.
        if (kept) return Promise<State>::Resolved(kept);
        return DeleteRenderButton(render).Then([render] {
            UIEvents::Trigger_RenderGone(render.jobId);
            return State();
        });
    });
}

// --- Pictures ---

static Promise<RenderPicture> Open(const std::shared_ptr<RenderFileData>& file) {
    if (!file) return Promise<RenderPicture>::Rejected("There is no such picture");
    if (!file->IsRawImage) return Promise<RenderPicture>::Resolved({file->RenderTexture, nullptr});
    // Moves the bytes out of a file that is shared, so it can't be opened a second time.
    return NativeImageAdjuster::InitializeImageLibrary(std::move(file->RenderImageRawData))
        .Then([](const std::shared_ptr<NativeImageAdjuster>& adjuster) {
            return RenderPicture{adjuster->CreateOriginalTexture(), adjuster};
        });
}

// Without its ending, as the service is asked for all but raw files.
static std::string FileNameOf(const RenderButtonJson& render) {
    if (render.fileId.empty()) return render.name;
    // Cuts at the last dot only: "hall.v2.png" becomes "hall.v2". Without a dot rfind gives npos,
    // and substr keeps the whole text.
    return render.fileId.substr(0, render.fileId.rfind('.'));
}

Promise<RenderPicture> RenderManager::GetRenderImage(const RenderButtonJson& render, FileIdType type) {
    // A raw file is asked for with its ending: "hall.exr" stays so for _none, but becomes "hall"
    // for _preview.
    const bool isRaw = render.fileId.ends_with(".exr") && type != FileIdType::_preview;
    Promise<RenderPicture> fetched;
    RenderController::Instance()
        .GetFinalRenderTexture(render.jobId, render.renderId,
                               isRaw ? std::string(render.fileId) : FileNameOf(render), type)
        .Then(Open)
        .WhenSettled([fetched](const Promise<RenderPicture>& picture) {
            if (picture.State() == engine::PromiseState::Resolved) return fetched.Resolve(picture.Get());
            engine::Log::Error("Render: " + picture.Reason());
            fetched.Reject(
                Localized("IMG_02",
                          "No se ha podido cargar la imagen. Vuelve a intentarlo en un momento; si "
                          "tu conexión funciona, el fallo es nuestro."));
        });
    return fetched;
}

}  // namespace app
