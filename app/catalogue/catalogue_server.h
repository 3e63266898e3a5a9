// What the catalogue asks of the cloud service. The web client implements it.
#pragma once

#include <functional>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/graphics/texture.h"

namespace app {

class CatalogueServer {
public:
    using TextureReady = std::function<void(engine::Shared<engine::Texture> texture)>;
    using BytesReady = std::function<void(std::optional<engine::Bytes> bytes)>;

    CatalogueServer() { current = this; }
    virtual ~CatalogueServer() {
        if (current == this) current = nullptr;
    }
    CatalogueServer(const CatalogueServer&) = delete;
    CatalogueServer& operator=(const CatalogueServer&) = delete;
    static CatalogueServer& Current() {
        if (!current) throw std::logic_error("The catalogue has no server to ask");
        return *current;
    }

    // A picture among a record's files; no answer when it can't be had.
    virtual void GetImageById(const std::string& bucket, const std::string& collectionId,
                              const std::string& fileId, TextureReady onImagelReady) = 0;
    // A texture file of a material; none when it can't be had.
    virtual void GetTextureFromMaterial(const std::string& collectionId, const std::string& fileId,
                                        BytesReady onDownloadedTextureBytes) = 0;
    // A picture anywhere, fetched without the user's credentials; none when it can't be had.
    virtual void GetTextureByFileUrl(const std::string& fileUrl, TextureReady onTextureDownloaded) = 0;

private:
    static inline CatalogueServer* current = nullptr;
};

}  // namespace app
