#include "app/render/render_thumbnail.h"

#include <algorithm>

#include "app/catalogue/assets/sprite_buffering.h"
#include "app/catalogue/assets/thumbnail.h"
#include "app/net/web_api.h"
#include "app/render/render_manager.h"

namespace app {

using engine::Shared;
using engine::Sprite;
using engine::Texture;
using PictureReady = std::function<void(const Shared<Texture>&)>;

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

// What people see first, looking ahead.
static Shared<Sprite> MiddleOf(const Sprite& panorama) {
    constexpr float VIEW = 0.3f;  // of all directions
    const engine::Rect& all = panorama.area;
    return Shared<Sprite>::Make(panorama.texture,
                                engine::Rect{all.width * (1 - VIEW) / 2, 0, all.width * VIEW, all.height});
}

engine::Promise<Shared<Sprite>> GetRenderThumbnail(const std::shared_ptr<RenderButtonJson>& render,
                                                   std::function<bool()> isWanted) {
    const std::string stored = render->renderThumbnailId;
    const bool isPanorama = stored.empty() && render->renderImageType == RenderImageType::image360;
    ThumbnailSource source{.name = "render_" + (stored.empty() ? render->jobId : stored),
                           .fetch = [render](const PictureReady& onReady) { FetchPreview(*render, onReady); },
                           .isWanted = std::move(isWanted)};
    if (!stored.empty()) {
        source.fetch = [stored](const PictureReady& onReady) {
            WebApi::Instance()->GetTextureById(
                stored, [onReady](const Shared<Texture>& texture, const std::string&) { onReady(texture); });
        };
    }
    engine::Promise<Shared<Sprite>> fetched;
    GetThumbnail(std::move(source), [fetched, isPanorama](const Shared<Sprite>& picture) {
        fetched.Resolve(picture && isPanorama ? MiddleOf(*picture) : picture);
    });
    return fetched;
}

}  // namespace app
