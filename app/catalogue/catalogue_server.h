// What the catalogue asks of the cloud service. The web client implements it.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/graphics/texture.h"

namespace app {

struct MaterialJson;

class CatalogueServer {
public:
    using TextureReady = std::function<void(engine::Shared<engine::Texture> texture)>;
    using BytesReady = std::function<void(std::optional<engine::Bytes> bytes)>;
    using MaterialJsonReady = std::function<void(std::shared_ptr<MaterialJson> materialJson)>;
    using MeshReady = std::function<void(std::optional<engine::Bytes> bytes, const std::string& modelId)>;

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

    static engine::Shared<engine::Texture> NoPicture() {
        return engine::Texture::FromColor({0.5f, 0.5f, 0.5f, 1});
    }
    // A picture among a record's files: NoPicture() when there is none, null when it can't be had at this
    // moment.
    virtual void GetImageById(const std::string& bucket, const std::string& collectionId,
                              const std::string& fileId, TextureReady onImagelReady) = 0;
    // Files: an empty one when there is none, none when it can't be had at this moment.
    // Any file among a record's.
    virtual void GetBinaryById(const std::string& bucket, const std::string& collectionId,
                               const std::string& fileId, BytesReady onDownloadedTextureBytes) = 0;
    // The record of a material; none when it can't be had.
    virtual void GetMaterialById(const std::string& collectionId, MaterialJsonReady materialJSon) = 0;
    // The file of a model.
    virtual void GetMeshFromId(const std::string& collectionId, MeshReady handler) = 0;
    // A texture file of a material.
    virtual void GetTextureFromMaterial(const std::string& collectionId, const std::string& fileId,
                                        BytesReady onDownloadedTextureBytes) = 0;
    // A picture anywhere, fetched without the user's credentials; none when it can't be had.
    virtual void GetTextureByFileUrl(const std::string& fileUrl, TextureReady onTextureDownloaded) = 0;

private:
    static inline CatalogueServer* current = nullptr;
};

}  // namespace app
