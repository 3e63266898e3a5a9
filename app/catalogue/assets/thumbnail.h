// Small pictures of products, materials and skies: from the disk when they were fetched in this run, else
// from the server.
#pragma once

#include <functional>
#include <string>

#include "engine/graphics/sprite.h"

namespace app {

// Gets the picture with what the asker gave to recognise it by: lists use their tiles again, and pictures
// come late.
using ThumbnailReady = std::function<void(engine::Shared<engine::Sprite> thumbnail, const std::string& uid)>;

// Never calls back when the picture can't be had.
void GetMaterialThumbnail(const std::string& materialId, const std::string& fileId,
                          ThumbnailReady onThumbnailReady, const std::string& uid);
// Grey for a product without a picture.
void GetObjectThumbnail(const std::string& objectId, const std::string& fileId,
                        ThumbnailReady onThumbnailReady, const std::string& uid);

}  // namespace app
