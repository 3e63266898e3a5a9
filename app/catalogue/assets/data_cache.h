// Files fetched from the server, kept on the device for the rest of this run: pictures, textures, archives,
// models.
#pragma once

#include <optional>
#include <string>
#include <unordered_set>

#include "engine/graphics/sprite.h"

namespace app {

// Nothing of an earlier run is ever found, nor what the device has let go to make room. Names come from the
// server: one that would lead out of the cache is never found and never written. What can't be written is
// logged and fetched again the next time.
class DataCache {
public:
    DataCache() { FlushDataStorage(); }
    void FlushDataStorage();  // deletes everything

    // --- Files by name; a slash in it doesn't matter ---
    bool IsInCache(const std::string& name) const;
    std::optional<engine::Bytes> GetDataFromCache(const std::string& name);
    void AddDataToCache(const std::string& name, const engine::Bytes& bytes);  // what is there already stays

    // --- Pictures among them ---
    engine::Shared<engine::Sprite> GetThumbnail(const std::string& name);
    // Replaces it.
    void AddThumbnailToCache(const std::string& name, const engine::Shared<engine::Sprite>& sprite);

    // --- Models ---
    bool HasModel(const std::string& name) const;
    std::optional<engine::Bytes> GetMeshBytesFromCache(const std::string& name);
    void AddModelToCache(const std::string& name, const engine::Bytes& bytes);  // replaces it

    // --- Texture files, each material's in folders "<material id>/<size class>" ---
    bool IsFolderInCache(const std::string& folderId) const;
    std::optional<engine::Bytes> GetTextureBytesFromCache(const std::string& folderId,
                                                          const std::string& name);
    void StoreTextureBytesInCache(const std::string& folderId, const std::string& name,
                                  const engine::Bytes& bytes);

private:
    std::optional<engine::Bytes> Read(const std::string& file);
    std::optional<engine::Bytes> ReadWhileLoading(const std::string& file);
    void Write(const std::string& file, const engine::Bytes& bytes);

    std::unordered_set<std::string> files, folders;
};

}  // namespace app
