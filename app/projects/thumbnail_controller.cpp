#include "app/projects/thumbnail_controller.h"

#include "app/catalogue/assets/sprite_buffering.h"
#include "app/catalogue/assets/texture_buffering.h"
#include "app/net/records/asset_data.h"
#include "app/net/web_api.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"

namespace app {

// A replaced picture keeps its id, and lists would go on showing the old one.
static void Forget(const std::string& thumbnailId) {
    TextureBuffering::Instance().RemoveTexture(thumbnailId, EntitySize::Small);
    SpriteBuffering::Instance().RemoveSprite(thumbnailId, EntitySize::Small);
}

void ThumbnailController::UploadThumbnailToServer(engine::Bytes picture, std::shared_ptr<AssetData> asset,
                                                  IdReady callback, bool saveInProd) {
    if (picture.empty()) return callback("");
    WebApi::Instance()->UploadAsset(
        std::move(asset), std::move(picture),
        [callback](bool isDone, const std::shared_ptr<AssetData>& stored) {
            if (isDone) Forget(stored->_id);
            callback(isDone ? std::string(stored->_id) : "");
        },
        saveInProd);
}

void ThumbnailController::UploadChangesThumbnailResource(engine::Bytes picture, Text thumbnailId,
                                                         IdReady callback) {
    UIEvents::Trigger_ShowLoading(2, 0.8f, true);
    NetworkEvents::Trigger_LoadProgress(0);
    const IdReady finish = [callback](Text id) {
        UIEvents::Trigger_HideLoading();
        callback(id);
    };
    AssetData asset;
    asset._id = asset.thumbnailId = thumbnailId;
    asset.name = "Thumbnail";
    asset.type = "sceneThumbnail";
    asset.file = "thumbnail";
    WebApi::Instance()->UploadResourceChange(
        asset, [picture = std::move(picture), finish](const AssetDataResponse* changed) {
            if (!changed || changed->fileUrl.empty()) return finish("");
            WebApi::Instance()->UploadAssetToFileUrl(picture, changed->fileUrl,
                                                     [id = changed->_id, finish](bool isDone) {
                                                         if (isDone) Forget(id);
                                                         finish(isDone ? std::string(id) : "");
                                                     });
        });
}

void ThumbnailController::DeleteThumbnailImageFromServer(Text thumbnailId,
                                                         std::function<void(bool isDone)> callback) {
    WebApi::Instance()->DeleteAssetById(thumbnailId, std::move(callback));
}

void ThumbnailController::GetThumbnail(Text assetId, Text version, ThumbnailReady onThumbnailReady) {
    if (!version.empty()) {
        const auto fetch = [assetId](const PictureReady& onReady) {
            WebApi::Instance()->GetFileById(assetId, [onReady](std::optional<engine::Bytes> file) {
                onReady(file ? engine::Texture::FromPicture(std::move(*file)) : nullptr);
            });
        };
        return app::GetThumbnail(assetId + "_" + version, fetch, std::move(onThumbnailReady));
    }
    const auto known = SpriteBuffering::Instance().GetSpriteFromBuffer(assetId, EntitySize::Small);
    if (known) return onThumbnailReady(known->GetSprite());
    const auto fetch = [assetId](const PictureReady& onReady) {
        WebApi::Instance()->GetTextureById(assetId,
                                           [onReady](const auto& picture, Text) { onReady(picture); });
    };
    const auto keep = [assetId](const auto& picture) { return LoadThumbnailFromTexture(assetId, picture); };
    FetchThumbnail(fetch, keep, std::move(onThumbnailReady));
}

engine::Shared<engine::Sprite> ThumbnailController::LoadThumbnailFromTexture(
    Text assetId, engine::Shared<engine::Texture> texture) {
    auto& sprites = SpriteBuffering::Instance();
    if (const auto known = sprites.GetSpriteFromBuffer(assetId, EntitySize::Small)) return known->GetSprite();
    if (!texture)
        return engine::Shared<engine::Sprite>::Make(engine::Texture::FromColor(engine::Color::White()));
    TextureBuffering::Instance().AddTexture(assetId, texture, EntitySize::Small);
    const auto sprite = engine::Shared<engine::Sprite>::Make(std::move(texture));
    sprites.AddSprite(assetId, sprite, EntitySize::Small);
    return sprite;
}

}  // namespace app
