#include "app/render/render_thumbnail.h"

#include <algorithm>

#include "app/catalogue/assets/sprite_buffering.h"
#include "app/game_manager.h"
#include "app/net/asset_data.h"
#include "app/net/web_api.h"
#include "app/projects/thumbnail_controller.h"
#include "app/render/render_manager.h"

namespace app {

using engine::Shared;
using engine::Sprite;
using engine::Texture;
using Render = RenderThumbnails::Render;
using Thumbnail = RenderThumbnails::Thumbnail;

// The middle of the picture. Of a panorama it is what people see first, looking ahead.
static Shared<Texture> Reduced(const Texture& picture, bool isPanorama) {
    constexpr int WIDTH = 325, HEIGHT = 190;
    constexpr float VIEW = 0.3f;  // of all directions
    const float most = static_cast<float>(picture.Width()) * (isPanorama ? VIEW : 1);
    const float highest = static_cast<float>(picture.Height()) * WIDTH / HEIGHT;
    const int width = std::max(static_cast<int>(std::min(most, highest)), 1);
    const int height = std::max(width * HEIGHT / WIDTH, 1);

    const engine::Bytes& all = picture.Pixels();
    if (all.empty()) return nullptr;
    engine::Bytes pixels;
    for (int row = 0; row < height; ++row) {
        const int left = (picture.Width() - width) / 2, y = (picture.Height() - height) / 2 + row;
        const auto begin = all.begin() + (ptrdiff_t{y} * picture.Width() + left) * 4;
        pixels.insert(pixels.end(), begin, begin + ptrdiff_t{width} * 4);
    }
    auto reduced = Texture::FromPixels(width, height, std::move(pixels));
    reduced->Resize(WIDTH, HEIGHT);
    return reduced;
}

static void Store(const Render& render, const Shared<Texture>& thumbnail) {
    constexpr int QUALITY = 90;
    auto asset = std::make_shared<AssetData>();
    asset->name = "Thumbnail";
    asset->type = "renderThumbnail";
    asset->file = "thumbnail";
    ThumbnailController::UploadThumbnailToServer(
        thumbnail->EncodeJpeg(QUALITY), asset, [render, thumbnail](const std::string& id) {
            if (id.empty()) return;
            render->renderThumbnailId = id;
            ThumbnailController::LoadThumbnailFromTexture(id, thumbnail);
            RenderManager::SaveRenderButton(*render);
        });
}

static Thumbnail Make(const Render& render) {
    return RenderManager::GetRenderImage(*render).Then([render](const RenderPicture& picture) {
        const auto thumbnail =
            Reduced(*picture.texture, render->renderImageType == RenderImageType::image360);
        if (!thumbnail) return Shared<Sprite>();
        const bool isOwn = render->userPerformedId == std::to_string(GameManager::m_userId);
        if (isOwn) Store(render, thumbnail);  // nobody else may change the record
        return ThumbnailController::LoadThumbnailFromTexture(render->jobId, thumbnail);
    });
}

static Thumbnail Fetch(const std::string& id) {
    Thumbnail fetched;
    WebApi::Instance()->GetTextureById(id, [fetched](const Shared<Texture>& texture, const std::string& of) {
        fetched.Resolve(texture ? ThumbnailController::LoadThumbnailFromTexture(of, texture) : nullptr);
    });
    return fetched;
}

Thumbnail RenderThumbnails::Get(const Render& render) {
    const std::string job = render->jobId;
    if (!render->renderThumbnailId.empty()) return Fetch(render->renderThumbnailId);
    if (const auto known = SpriteBuffering::Instance().GetSpriteFromBuffer(job, EntitySize::Small))
        return Thumbnail::Resolved(known->GetSprite());
    if (const auto begun = making.find(job); begun != making.end()) return begun->second;
    const Thumbnail thumbnail = making[job] = Make(render);
    thumbnail.WhenSettled([this, job](const Thumbnail&) { making.erase(job); });
    return thumbnail;
}

}  // namespace app
