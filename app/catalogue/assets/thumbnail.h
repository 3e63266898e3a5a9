// Small pictures for tiles: from the disk when they were fetched in this run, else from the server.
#pragma once

#include <functional>
#include <string>

#include "engine/graphics/sprite.h"

namespace app {

using ThumbnailReady = std::function<void(const engine::Shared<engine::Sprite>& thumbnail)>;

struct ThumbnailSource {
    std::string name;  // on the disk
    std::function<void(std::function<void(const engine::Shared<engine::Texture>&)> onReady)> fetch;
    // Asked when its turn comes: a tile may show something else by then.
    std::function<bool()> isWanted = [] { return true; };
};
// Null when it can't be had at this moment, or isn't wanted any more.
void GetThumbnail(ThumbnailSource source, ThumbnailReady onThumbnailReady);

// Null when the picture can't be had at this moment.
void GetMaterialThumbnail(const std::string& materialId, const std::string& fileId,
                          ThumbnailReady onThumbnailReady);
// Grey for a product without a picture.
void GetObjectThumbnail(const std::string& objectId, const std::string& fileId,
                        ThumbnailReady onThumbnailReady);

}  // namespace app
