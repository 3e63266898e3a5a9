#include "app/catalogue/assets/thumbnail.h"

#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/data_provider.h"

namespace app {
namespace {

void GetThumbnail(const std::string& cacheName, const std::string& bucket, const std::string& recordId,
                  const std::string& fileId, ThumbnailReady onThumbnailReady) {
    if (auto known = DataProvider::Instance().dataCache.GetThumbnail(cacheName))
        return onThumbnailReady(known);
    CatalogueServer::Current().GetImageById(
        bucket, recordId, fileId, [=](const engine::Shared<engine::Texture>& picture) {
            if (!picture) return onThumbnailReady(nullptr);
            const auto thumbnail = engine::Shared<engine::Sprite>::Make(picture);
            DataProvider::Instance().dataCache.AddThumbnailToCache(cacheName, thumbnail);
            onThumbnailReady(thumbnail);
        });
}

}  // namespace

void GetMaterialThumbnail(const std::string& materialId, const std::string& fileId,
                          ThumbnailReady onThumbnailReady) {
    GetThumbnail("mat_" + materialId + "_" + fileId, "materials", materialId, fileId,
                 std::move(onThumbnailReady));
}

void GetObjectThumbnail(const std::string& objectId, const std::string& fileId,
                        ThumbnailReady onThumbnailReady) {
    if (fileId.empty())
        return onThumbnailReady(engine::Shared<engine::Sprite>::Make(CatalogueServer::NoPicture()));
    GetThumbnail("obj_" + objectId + "_" + fileId, "objects", objectId, fileId, std::move(onThumbnailReady));
}

}  // namespace app
