#include "app/render/render_thumbnail.h"

#include <algorithm>

#include "app/projects/thumbnail_controller.h"
#include "app/render/render_manager.h"

namespace app {

// The whole picture only where the service has no small one.
static void FetchPreview(const RenderButtonJson& render, const PictureReady& onReady) {
    RenderManager::GetRenderImage(render, FileIdType::_preview)
        .WhenSettled([render, onReady](const engine::Promise<RenderPicture>& small) {
            if (small.State() == engine::PromiseState::Resolved) return onReady(small.Get().texture);
            RenderManager::GetRenderImage(render).WhenSettled(
                [onReady](const engine::Promise<RenderPicture>& whole) {
                    onReady(whole.State() == engine::PromiseState::Resolved ? whole.Get().texture : nullptr);
                });
        });
}

namespace {

// What people see first, looking ahead.
struct MiddleOfPanorama {
    ThumbnailReady onReady;

    bool IsAwaited() const { return onReady.IsAwaited(); }
    void operator()(const Thumbnail& panorama) const {
        constexpr float VIEW = 0.3f;  // of all directions
        if (!panorama) return onReady(nullptr);
        const engine::Rect& all = panorama->area;
        onReady(Thumbnail::Make(panorama->texture,
                                engine::Rect{all.width * (1 - VIEW) / 2, 0, all.width * VIEW, all.height}));
    }
};

}  // namespace

void GetRenderThumbnail(const RenderButtonJson& render, ThumbnailReady onReady) {
    if (!render.renderThumbnailId.empty())
        return ThumbnailController::GetThumbnail(render.renderThumbnailId, render.jobId, std::move(onReady));
    if (render.renderImageType == RenderImageType::image360) onReady = MiddleOfPanorama{std::move(onReady)};
    const auto fetch = [render](const PictureReady& onFetched) { FetchPreview(render, onFetched); };
    GetThumbnail("render_" + render.jobId, fetch, std::move(onReady));
}

}  // namespace app
