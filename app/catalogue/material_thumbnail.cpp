/*
 * Gets a material's thumbnail from the store's cache, or from the server when it isn't there; the
 * new sprite is cached before the callback gets it.
 */
#include "app/catalogue/material_thumbnail.h"

#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/data_provider.h"

namespace app {

void GetMaterialThumbnail(const std::string& materialId, const std::string& fileId,
                          ThumbnailReady onThumbnailReady, const std::string& uid) {
    const std::string cacheName = "mat_" + fileId;
    if (auto known = DataProvider::Instance().dataCache.GetThumbnail(cacheName))
        return onThumbnailReady(known, uid);
    // Captures copies: the arguments are references that may be gone when the answer arrives.
    CatalogueServer::Current().GetImageById(
        "materials", materialId, fileId, [=](const engine::Shared<engine::Texture>& picture) {
            const auto thumbnail = engine::Shared<engine::Sprite>::Make(picture);
            DataProvider::Instance().dataCache.AddThumbnailToCache(cacheName, thumbnail);
            onThumbnailReady(thumbnail, uid);
        });
}

}  // namespace app
