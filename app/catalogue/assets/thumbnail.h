// Small pictures of products, materials and skies: from the disk when they were fetched in this run, else
// from the server.
#pragma once

#include <functional>
#include <string>

#include "engine/graphics/sprite.h"

namespace app {

using ThumbnailReady = std::function<void(const engine::Shared<engine::Sprite>& thumbnail)>;

// Null when the picture can't be had at this moment.
void GetMaterialThumbnail(const std::string& materialId, const std::string& fileId,
                          ThumbnailReady onThumbnailReady);
// Grey for a product without a picture.
void GetObjectThumbnail(const std::string& objectId, const std::string& fileId,
                        ThumbnailReady onThumbnailReady);

}  // namespace app
