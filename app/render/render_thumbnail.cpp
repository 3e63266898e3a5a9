#include "app/render/render_thumbnail.h"

#include "app/net/records/asset_data.h"
#include "app/projects/thumbnail_controller.h"
#include "app/render/render_manager.h"
#include "app/ui/widgets/cropped_picture.h"

namespace app {

using Render = std::shared_ptr<RenderButtonJson>;

// What people see first of a panorama, looking ahead.
static Thumbnail MiddleOf(const engine::Sprite& panorama) {
    constexpr float VIEW = 0.3f;  // of all directions
    const engine::Rect& all = panorama.area;
    return Thumbnail::Make(panorama.texture,
                           engine::Rect{all.width * (1 - VIEW) / 2, 0, all.width * VIEW, all.height});
}

// --- Stored ones ---

// The part of the picture that the sprite shows, by itself.
static engine::Shared<engine::Texture> CutOut(const engine::Sprite& sprite) {
    const auto& whole = *sprite.texture;
    const int left = static_cast<int>(sprite.area.x), bottom = static_cast<int>(sprite.area.y);
    const int width = static_cast<int>(sprite.area.width), height = static_cast<int>(sprite.area.height);
    engine::Bytes pixels;
    for (int y = bottom; y < bottom + height; ++y) {
        const auto row = whole.Pixels().begin() + (std::ptrdiff_t{y} * whole.Width() + left) * 4;
        pixels.insert(pixels.end(), row, row + std::ptrdiff_t{width} * 4);
    }
    return engine::Texture::FromPixels(width, height, std::move(pixels));
}

// So that nobody fetches all the light of a raw picture again to see a small one.
static void StoreThumbnail(const Render& render, const engine::Shared<engine::Texture>& picture) {
    constexpr int WIDTH = 325, HEIGHT = 190;
    if (picture->Pixels().empty()) return;
    Thumbnail shown = Thumbnail::Make(picture);
    if (render->renderImageType == RenderImageType::image360) shown = MiddleOf(*shown);
    const auto small = CutOut(*CroppedTo(*shown, float{WIDTH} / HEIGHT));
    small->Resize(WIDTH, HEIGHT);
    const auto asset = std::make_shared<AssetData>();
    asset->name = "Thumbnail";
    asset->type = "renderThumbnail";
    asset->file = "thumbnail";
    ThumbnailController::UploadThumbnailToServer(small->EncodeJpeg(90), asset, [render](const auto& id) {
        if (id.empty()) return;
        render->renderThumbnailId = id;
        RenderManager::SaveRenderButton(*render);
    });
}

// --- Those that the service has made ---

// The whole picture only where there is no small one.
static void FetchPreview(const Render& render, const PictureReady& onReady) {
    const auto take = [render, onReady](const RenderPicture& picture) {
        onReady(picture.texture);
        const bool isRaw = render->fileId.ends_with(".exr");
        if (isRaw && RenderManager::IsOwn(*render)) StoreThumbnail(render, picture.texture);
    };
    RenderManager::GetRenderImage(*render, FileIdType::_preview)
        .WhenSettled([render, take, onReady](const engine::Promise<RenderPicture>& small) {
            if (small.State() == engine::PromiseState::Resolved) return take(small.Get());
            RenderManager::GetRenderImage(*render).WhenSettled(
                [take, onReady](const engine::Promise<RenderPicture>& whole) {
                    whole.State() == engine::PromiseState::Resolved ? take(whole.Get()) : onReady(nullptr);
                });
        });
}

namespace {

struct MiddleOfPanorama {
    ThumbnailReady onReady;

    bool IsAwaited() const { return onReady.IsAwaited(); }
    void operator()(const Thumbnail& panorama) const { onReady(panorama ? MiddleOf(*panorama) : nullptr); }
};

}  // namespace

void GetRenderThumbnail(const Render& render, ThumbnailReady onReady) {
    if (!render->renderThumbnailId.empty())
        return ThumbnailController::GetThumbnail(render->renderThumbnailId, render->jobId,
                                                 std::move(onReady));
    if (render->renderImageType == RenderImageType::image360) onReady = MiddleOfPanorama{std::move(onReady)};
    const auto fetch = [render](const PictureReady& onFetched) { FetchPreview(render, onFetched); };
    GetThumbnail("render_" + render->jobId, fetch, std::move(onReady));
}

}  // namespace app
