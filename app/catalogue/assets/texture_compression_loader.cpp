/*
 * Finds the texture file that suits the quality tier and the size class of an object, and gets it
 * from the nearest place: the pool, then the disk, then the server. Bytes from the disk or the
 * server become a texture in ConvertFileToTexture2D, which also puts it into the pool, so the next
 * request ends there. Requests for the same texture share one call to the server through asked.
 * What the server fails to give is handed to MissingAssets, which repeats Fetch until it reports
 * the request as settled.
 */
#include "app/catalogue/assets/texture_compression_loader.h"

#include <algorithm>

#include "app/catalogue/assets/memory_usage.h"
#include "app/catalogue/assets/missing_assets.h"
#include "app/catalogue/assets/pvr_image.h"
#include "app/catalogue/assets/texture_buffering.h"
#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/data_provider.h"
#include "app/core/settings/graphics_quality.h"

namespace app {
namespace {

using Quality = engine::OptionalText TextureQuality::*;
// Pointers to members name one of a record's files without needing a record, so the choice can
// stand in constant tables.
constexpr Quality LOW = &TextureQuality::low, MEDIUM = &TextureQuality::medium, HIGH = &TextureQuality::high;

// By tier, then by size class.
constexpr Quality FILES[3][5] = {
    {LOW, MEDIUM, HIGH, HIGH, HIGH},
    {LOW, MEDIUM, MEDIUM, HIGH, MEDIUM},
    {LOW, LOW, LOW, MEDIUM, LOW},
};
constexpr Quality SKY_FILES[3] = {HIGH, MEDIUM, LOW};

// Indexes the rows of FILES and the entries of SKY_FILES, so a new tier needs a new entry in both.
// Row 0 asks for the finest files, row 2 for the smallest.
int Tier() {
    return static_cast<int>(GraphicsQuality::Instance().TextureQualityType);
}

DataCache& Disk() {
    return DataProvider::Instance().dataCache;
}

}  // namespace

// linearColor and mipChain aren't part of the key, so a lookup such as the one in MarkAsUsed can
// give them any value.
std::string TextureCompressionLoader::Request::PoolKey() const {
    return materialId + "-" + NameOf(objectSize) + "-" + texturePath;
}

// Only the longest side counts: 499 is Small, 500 is Medium, 1500 is Large.
EntitySize TextureCompressionLoader::SetupObjectSize(const Dimensions& dimensions) {
    const float longest = std::max({dimensions.length, dimensions.height, dimensions.width});
    if (longest < 500) return EntitySize::Small;
    return longest >= 1500 ? EntitySize::Large : EntitySize::Medium;
}

// These files are the ones that every material has; a GPU that can't read them gets them unpacked.
const TextureQuality* TextureCompressionLoader::GetTexturePathByPlatform(
    const TexturePlatform& texturePlatform) {
    const TextureQuality& files = texturePlatform.android.etc2;
    return files.IsNullOrEmpty() ? nullptr : &files;
}

std::string TextureCompressionLoader::GetTexturePath(const TexturePlatform& texturePlatform,
                                                     EntitySize size) {
    const TextureQuality* files = GetTexturePathByPlatform(texturePlatform);
    return files ? files->*FILES[Tier()][static_cast<int>(size)] : engine::OptionalText();
}

void TextureCompressionLoader::GetTexture(const TexturePlatform& texturePlatform,
                                          const std::string& materialId, TextureReady onDownloadedTexture,
                                          EntitySize objectSize, bool linearColor) {
    const std::string path = GetTexturePath(texturePlatform, objectSize);
    if (path.empty()) return onDownloadedTexture(nullptr);
    // The path was chosen before this, so a Null size takes the file from its own column of the
    // table but is pooled as Small.
    const EntitySize size = objectSize == EntitySize::Null ? EntitySize::Small : objectSize;
    DownloadTextureFromServer({materialId, path, size, linearColor, true}, std::move(onDownloadedTexture));
}

void TextureCompressionLoader::GetTexture(const TexturePlatform& texturePlatform,
                                          const std::string& materialId, TextureReady onDownloadedTexture) {
    const TextureQuality* files = GetTexturePathByPlatform(texturePlatform);
    if (!files) return onDownloadedTexture(nullptr);
    const std::string path = files->*SKY_FILES[Tier()];
    // This overload has no argument for the colour space, so the path has to tell it.
    const bool isLinear = path.find("/low/normal/") != std::string::npos;
    DownloadTextureFromServer({materialId, path, EntitySize::Large, isLinear, false},
                              std::move(onDownloadedTexture));
}

void TextureCompressionLoader::GetTexture(const TexturePlatform& texturePlatform,
                                          const std::string& materialId,
                                          std::function<void(bool)> onDownloaded, EntitySize objectSize,
                                          bool linearColor) {
    DownloadTextureFromServer(materialId, GetTexturePath(texturePlatform, objectSize), objectSize,
                              linearColor, std::move(onDownloaded));
}

// Loads nothing: a texture that isn't in the pool is passed over.
void TextureCompressionLoader::MarkAsUsed(const TexturePlatform& texturePlatform,
                                          const std::string& materialId, EntitySize objectSize) {
    const Request request{materialId, GetTexturePath(texturePlatform, objectSize), objectSize, false, true};
    if (const auto slot = TextureBuffering::Instance().GetTexture2dFromBuffer(request.PoolKey(), objectSize))
        slot->MarkAsUsed();
}

// Makes sure that a texture is at hand without handing it over. A file on the disk is enough and
// isn't converted, so it takes no place in the pool yet; one from the server is converted, since
// that is how a usable file is told from a bad one. Failures are reported once and not asked for
// again.
void TextureCompressionLoader::DownloadTextureFromServer(const std::string& materialId,
                                                         const std::string& texturePath,
                                                         EntitySize objectSize, bool linearColor,
                                                         std::function<void(bool)> onDownloaded) {
    if (texturePath.empty()) return onDownloaded(false);
    const EntitySize size = objectSize == EntitySize::Null ? EntitySize::Small : objectSize;
    const Request request{materialId, texturePath, size, linearColor, true};
    if (const auto slot = TextureBuffering::Instance().GetTexture2dFromBuffer(request.PoolKey(), size)) {
        slot->MarkAsUsed();
        return onDownloaded(true);
    }
    if (Disk().GetTextureBytesFromCache(request.Folder(), request.File())) return onDownloaded(true);
    AskServer(request).Then(
        [onDownloaded](const Answer& answer) { onDownloaded(answer.texture != nullptr); });
}

void TextureCompressionLoader::DownloadTextureFromServer(const Request& request,
                                                         TextureReady onDownloadedTexture) {
    Fetch(request, onDownloadedTexture).Then([request, onDownloadedTexture](bool isSettled) {
        if (isSettled) return;
        // The caller has already been given null by the first attempt, so later failures stay
        // silent. It may thus be called twice: with null, and later with the texture.
        const auto takeLate = [onDownloadedTexture](const engine::Shared<engine::Texture>& texture) {
            if (texture) onDownloadedTexture(texture);
        };
        MissingAssets::Instance().AskAgain(
            [request, takeLate] { return Instance().Fetch(request, takeLate); });
    });
}

// Calls back in every case, with null on failure; the promise tells whether asking again is
// pointless. A file on the disk settles the request even when converting it gives null.
engine::Promise<bool> TextureCompressionLoader::Fetch(const Request& request,
                                                      const TextureReady& onDownloadedTexture) {
    if (const auto slot =
            TextureBuffering::Instance().GetTexture2dFromBuffer(request.PoolKey(), request.objectSize)) {
        onDownloadedTexture(slot->GetTexture2D());
        return engine::Promise<bool>::Resolved(true);
    }
    if (const auto bytes = Disk().GetTextureBytesFromCache(request.Folder(), request.File())) {
        onDownloadedTexture(ConvertFileToTexture2D(request, *bytes));
        return engine::Promise<bool>::Resolved(true);
    }
    return AskServer(request).Then([onDownloadedTexture](const Answer& answer) {
        onDownloadedTexture(answer.texture);
        return answer.isSettled;
    });
}

engine::Promise<TextureCompressionLoader::Answer> TextureCompressionLoader::AskServer(
    const Request& request) {
    const std::string key = request.PoolKey();
    if (const auto same = asked.find(key); same != asked.end()) return same->second;
    const engine::Promise<Answer> answered;
    // Entered before the server is asked, since an answer that came at once would otherwise find
    // nothing to erase and leave its entry behind for good.
    asked.emplace(key, answered);
    CatalogueServer::Current().GetTextureFromMaterial(
        request.materialId, request.texturePath,
        [request, key, answered](const std::optional<engine::Bytes>& bytes) {
            // Erased before the promise resolves, so that whoever asks again on hearing the answer
            // starts a new call.
            Instance().asked.erase(key);
            const auto texture = bytes ? ConvertFileToTexture2D(request, *bytes) : nullptr;
            // Stored only after it has proved to be a texture, which keeps error pages off the
            // disk.
            if (texture) Disk().StoreTextureBytesInCache(request.Folder(), request.File(), *bytes);
            const bool isNowhere = bytes && bytes->empty();
            // Settled means a texture, an empty file, or too little memory, where another try
            // would only be refused again. No bytes at all, or bytes that aren't a texture, leave
            // the request open as long as there is memory.
            answered.Resolve(
                {texture, texture || isNowhere || !MemoryUsage::Instance().IsThereAvailableMemory()});
        });
    return answered;
}

engine::Shared<engine::Texture> TextureCompressionLoader::ConvertFileToTexture2D(const Request& request,
                                                                                 const engine::Bytes& bytes) {
    // Asked before unpacking, which is what takes the memory; a refusal looks like a bad file to
    // the caller.
    if (!MemoryUsage::Instance().IsThereAvailableMemory()) return nullptr;
    const auto texture = PVRImage::ToTexture(bytes, request.mipChain);
    if (!texture) return nullptr;
    texture->SetLinear(request.linearColor);
    TextureBuffering::Instance().AddTexture(request.PoolKey(), texture, request.objectSize);
    return texture;
}

}  // namespace app
