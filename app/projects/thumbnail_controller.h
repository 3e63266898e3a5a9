// The small pictures of projects and renders, each stored by itself.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "app/catalogue/assets/thumbnail.h"

namespace app {

struct AssetData;

class ThumbnailController {
public:
    using IdReady = std::function<void(const std::string& assetId)>;  // empty when nothing was stored

    // As the asset that the record describes, in its place when it has an id.
    static void UploadThumbnailToServer(engine::Bytes picture, std::shared_ptr<AssetData> asset,
                                        IdReady callback, bool saveInProd = false);
    // In place of a project's; the user waits for it.
    static void UploadChangesThumbnailResource(engine::Bytes picture, const std::string& thumbnailId,
                                               IdReady callback);
    static void DeleteThumbnailImageFromServer(const std::string& thumbnailId,
                                               std::function<void(bool isDone)> callback = {});

    // Fetched once for each version; without one, until it is replaced here.
    static void GetThumbnail(const std::string& assetId, const std::string& version,
                             ThumbnailReady onThumbnailReady);
};

}  // namespace app
