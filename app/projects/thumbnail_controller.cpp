/*
 * Moves small pictures between the device and the server through WebApi, with answers coming back
 * in callbacks. Both upload paths end alike: once the server has the bytes, the picture goes into
 * the DataProvider's cache under its id, and the caller gets that id, or an empty one on failure.
 * Fetching goes the other way, through the shared GetThumbnail function, which gets a cache key
 * and a way to load the file.
 */
#include "app/projects/thumbnail_controller.h"

#include "app/catalogue/data_provider.h"
#include "app/net/records/asset_data.h"
#include "app/net/web_api.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"

namespace app {

// A replaced picture keeps its id, and lists would go on showing the old one.
static void KeepOnDevice(const std::string& thumbnailId, engine::Bytes picture) {
    // A picture that can't be turned into a texture leaves the cache as it was.
    if (auto texture = engine::Texture::FromPicture(std::move(picture)))
        DataProvider::Instance().dataCache.AddThumbnailToCache(thumbnailId,
                                                               Thumbnail::Make(std::move(texture)));
}

void ThumbnailController::UploadThumbnailToServer(engine::Bytes picture, std::shared_ptr<AssetData> asset,
                                                  IdReady callback, bool saveInProd) {
    // With no picture the caller is answered at once, before any request.
    if (picture.empty()) return callback("");
    WebApi::Instance()->UploadAsset(
        std::move(asset), picture,
        [callback, picture](bool isDone, const std::shared_ptr<AssetData>& stored) {
            // The record is read after a success alone, so a failure may come with a null one.
            if (isDone) KeepOnDevice(stored->_id, picture);
            callback(isDone ? std::string(stored->_id) : "");
        },
        saveInProd);
}

void ThumbnailController::UploadChangesThumbnailResource(engine::Bytes picture,
                                                         const std::string& thumbnailId, IdReady callback) {
    UIEvents::Trigger_ShowLoading(2, 0.8f, true);
    NetworkEvents::Trigger_LoadProgress(0);
    // Each way out below has to go through this, or the loading screen would stay.
    const IdReady finish = [callback](const std::string& id) {
        UIEvents::Trigger_HideLoading();
        callback(id);
    };
    AssetData asset;
    asset._id = asset.thumbnailId = thumbnailId;
    asset.name = "Thumbnail";
    asset.type = "sceneThumbnail";
    asset.file = "thumbnail";
    // Two requests in a row: the changed record is sent first, and its answer names the address
    // that the bytes then go to.
    WebApi::Instance()->UploadResourceChange(
        asset, [picture = std::move(picture), finish](const AssetDataResponse* changed) {
            if (!changed || changed->fileUrl.empty()) return finish("");
            // The answer is a bare pointer, so its id is copied for the time after the second
            // request.
            WebApi::Instance()->UploadAssetToFileUrl(picture, changed->fileUrl,
                                                     [id = changed->_id, picture, finish](bool isDone) {
                                                         if (isDone) KeepOnDevice(id, picture);
                                                         finish(isDone ? std::string(id) : "");
                                                     });
        });
}

void ThumbnailController::DeleteThumbnailImageFromServer(const std::string& thumbnailId,
                                                         std::function<void(bool isDone)> callback) {
    WebApi::Instance()->DeleteAssetById(thumbnailId, std::move(callback));
}

void ThumbnailController::GetThumbnail(const std::string& assetId, const std::string& version,
                                       ThumbnailReady onThumbnailReady) {
    const auto fetch = [assetId](const PictureReady& onReady) {
        WebApi::Instance()->GetFileById(assetId, [onReady](std::optional<engine::Bytes> file) {
            onReady(file ? engine::Texture::FromPicture(std::move(*file)) : nullptr);
        });
    };
    // Asset "a1" in version "3" has the key "a1_3", while the file is still asked for as "a1".
    // Without app:: the name would mean this method itself.
    app::GetThumbnail(version.empty() ? assetId : assetId + "_" + version, fetch,
                      std::move(onThumbnailReady));
}

}  // namespace app
