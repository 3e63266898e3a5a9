// Small pictures for tiles, asked for as they come into sight.
#pragma once

#include <functional>
#include <string>

#include "app/core/latest_request.h"
#include "engine/graphics/sprite.h"

namespace app {

using Thumbnail = engine::Shared<engine::Sprite>;
// Gets null when the picture can't be had at this moment. Tiles ask through a LatestRequest: what they have
// stopped waiting for before its turn comes is never fetched.
using ThumbnailReady = Awaited<const Thumbnail&>;

using PictureReady = std::function<void(const engine::Shared<engine::Texture>& picture)>;
using PictureSource = std::function<void(PictureReady onReady)>;

// From the disk when it was fetched in this run, else from its source.
void GetThumbnail(const std::string& name, PictureSource fetch, ThumbnailReady onThumbnailReady);

void GetMaterialThumbnail(const std::string& materialId, const std::string& fileId,
                          ThumbnailReady onThumbnailReady);
// Grey for a product without a picture.
void GetObjectThumbnail(const std::string& objectId, const std::string& fileId,
                        ThumbnailReady onThumbnailReady);

}  // namespace app
