// Finds the file of a texture that suits the device and the size of what wears it, and makes the texture:
// from memory, from the disk or from the server.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "app/catalogue/assets/entity_size.h"
#include "app/catalogue/assets/texture_platform.h"
#include "app/catalogue/records/object_json.h"
#include "app/core/service.h"
#include "engine/graphics/texture.h"
#include "engine/time/promise.h"

namespace app {

// Each request is answered, at once or later: with nobody when there is no file or memory is short. What
// can't be had at this moment is answered with nobody, too, and once more when it has come.
class TextureCompressionLoader : public Service<TextureCompressionLoader> {
public:
    using TextureReady = std::function<void(engine::Shared<engine::Texture> texture)>;

    static EntitySize SetupObjectSize(const Dimensions& dimensions);  // in millimetres

    // The files to choose from; null when one of them is missing.
    static const TextureQuality* GetTexturePathByPlatform(const TexturePlatform& texturePlatform);
    static std::string GetTexturePath(const TexturePlatform& texturePlatform, EntitySize size);  // or nothing

    // A texture of a material. Linear ones hold numbers, such as directions, rather than colours.
    void GetTexture(const TexturePlatform& texturePlatform, const std::string& materialId,
                    TextureReady onDownloadedTexture, EntitySize objectSize, bool linearColor);
    // The picture of a sky.
    void GetTexture(const TexturePlatform& texturePlatform, const std::string& materialId,
                    TextureReady onDownloadedTexture);
    // Only makes sure that the texture is in memory or on the disk, and answers whether it is.
    void GetTexture(const TexturePlatform& texturePlatform, const std::string& materialId,
                    std::function<void(bool)> onDownloaded, EntitySize objectSize, bool linearColor);
    // If it is in memory.
    static void MarkAsUsed(const TexturePlatform& texturePlatform, const std::string& materialId,
                           EntitySize objectSize);
    void DownloadTextureFromServer(const std::string& materialId, const std::string& texturePath,
                                   EntitySize objectSize, bool linearColor,
                                   std::function<void(bool)> onDownloaded);

private:
    struct Request {
        std::string materialId, texturePath;
        EntitySize objectSize;
        bool linearColor, mipChain;

        std::string PoolKey() const;
        std::string Folder() const { return materialId + "/" + NameOf(objectSize); }
        std::string File() const { return materialId + "_" + texturePath; }
    };
    struct Answer {
        engine::Shared<engine::Texture> texture;
        bool isSettled = false;  // asking again would bring nothing else
    };
    void DownloadTextureFromServer(const Request& request, TextureReady onDownloadedTexture);
    // Resolves with false when the texture can't be had at this moment.
    engine::Promise<bool> Fetch(const Request& request, const TextureReady& onDownloadedTexture);
    engine::Promise<Answer> AskServer(const Request& request);
    static engine::Shared<engine::Texture> ConvertFileToTexture2D(const Request& request,
                                                                  const engine::Bytes& bytes);

    std::map<std::string, engine::Promise<Answer>> asked;  // what a hundred chairs wear is asked for once
};

}  // namespace app
