/*
 * Keeps fetched files in one folder of the temporary storage and remembers in two sets which files
 * and folders it has written. FileOf turns names into paths, and Read and Write work on these and
 * keep the sets in step with the disk. A file counts as present only if the set names it, whatever
 * lies on the disk. An unusable name becomes the empty path, which Write refuses, so it is never
 * found either.
 */
#include "app/catalogue/assets/data_cache.h"

#include <algorithm>

#include "app/ui/events/network_events.h"
#include "engine/time/log.h"

namespace app {
namespace {

const std::string CACHE_FOLDER = "cache";
const std::string MODEL_ENDING = ".model";

engine::Storage& Disk() {
    return engine::Host::Current().storage;
}

// Looks at the steps between slashes. The loop also runs when start equals the size, so a closing
// slash or an empty path yields an empty step and fails, just as a//b does.
bool StaysInside(const std::string& path) {
    for (size_t start = 0; start <= path.size();) {
        const size_t end = std::min(path.find('/', start), path.size());
        const std::string_view step(path.data() + start, end - start);
        if (step.empty() || step == "." || step == "..") return false;
        start = end + 1;
    }
    return std::none_of(path.begin(), path.end(), [](unsigned char c) { return c < ' ' || c == '\\'; });
}

// The path within the cache; empty when there can't be such a file.
std::string FileOf(std::string name, const std::string& folder = {}) {
    // Only the name is flattened, while slashes in the folder stay: wood/a in m1/Large becomes
    // m1/Large/wood_a.
    std::replace(name.begin(), name.end(), '/', '_');
    const std::string path = folder.empty() ? name : folder + "/" + name;
    return !name.empty() && StaysInside(path) ? path : "";
}

}  // namespace

// The constructor runs this too, so a new cache also deletes what another one has written to the
// same storage.
void DataCache::FlushDataStorage() {
    Disk().Delete(engine::Folder::Temporary, CACHE_FOLDER);
    files.clear();
    folders.clear();
}

bool DataCache::IsInCache(const std::string& name) const {
    return files.contains(FileOf(name));
}

std::optional<engine::Bytes> DataCache::GetDataFromCache(const std::string& name) {
    return Read(FileOf(name));
}

void DataCache::AddDataToCache(const std::string& name, const engine::Bytes& bytes) {
    if (!IsInCache(name)) Write(FileOf(name), bytes);
}

engine::Shared<engine::Sprite> DataCache::GetThumbnail(const std::string& name) {
    auto file = GetDataFromCache(name);
    auto texture = file ? engine::Texture::FromPicture(std::move(*file)) : nullptr;
    // Null both for a file that isn't there and for bytes that give no texture.
    if (!texture) return nullptr;
    auto sprite = engine::Shared<engine::Sprite>::Make(std::move(texture));
    sprite->pixelsPerUnit = 20;
    return sprite;
}

void DataCache::AddThumbnailToCache(const std::string& name, const engine::Shared<engine::Sprite>& sprite) {
    if (!sprite || !sprite->texture) return;
    const engine::Bytes& original = sprite->texture->File();
    // The file a texture came from is stored byte for byte; a PNG is made only when it has none.
    Write(FileOf(name), original.empty() ? sprite->texture->EncodePng() : original);
}

bool DataCache::HasModel(const std::string& name) const {
    return IsInCache(name + MODEL_ENDING);
}

std::optional<engine::Bytes> DataCache::GetMeshBytesFromCache(const std::string& name) {
    // Otherwise an empty name would look for a file called just .model and be counted as a loading
    // task.
    if (name.empty()) return {};
    return ReadWhileLoading(FileOf(name + MODEL_ENDING));
}

void DataCache::AddModelToCache(const std::string& name, const engine::Bytes& bytes) {
    Write(FileOf(name + MODEL_ENDING), bytes);
}

bool DataCache::IsFolderInCache(const std::string& folderId) const {
    return folders.contains(folderId);
}

std::optional<engine::Bytes> DataCache::GetTextureBytesFromCache(const std::string& folderId,
                                                                 const std::string& name) {
    if (name.empty()) return {};
    return ReadWhileLoading(FileOf(name, folderId));
}

void DataCache::StoreTextureBytesInCache(const std::string& folderId, const std::string& name,
                                         const engine::Bytes& bytes) {
    const std::string file = FileOf(name, folderId);
    if (!files.contains(file)) Write(file, bytes);
}

std::optional<engine::Bytes> DataCache::Read(const std::string& file) {
    if (!files.contains(file)) return {};
    auto bytes = Disk().Read(engine::Folder::Temporary, CACHE_FOLDER + "/" + file);
    if (!bytes) files.erase(file);  // so that it is kept again when it has been fetched
    return bytes;
}

// The loading overlay counts the reading of large files, found or not.
std::optional<engine::Bytes> DataCache::ReadWhileLoading(const std::string& file) {
    // Nothing may return between the two triggers, or the overlay would miss the end of a task.
    NetworkEvents::Trigger_LoadAddTask();
    auto bytes = Read(file);
    NetworkEvents::Trigger_LoadUpdateTasks();
    return bytes;
}

void DataCache::Write(const std::string& file, const engine::Bytes& bytes) {
    // Empty bytes are not stored, and an earlier file of that name stays as it was.
    if (file.empty() || bytes.empty()) return;
    if (!Disk().Write(engine::Folder::Temporary, CACHE_FOLDER + "/" + file, bytes)) {
        engine::Log::Warning("The cache could not keep " + file);
        return;
    }
    files.insert(file);
    // Remembers each folder above the file: m1/Large/wood adds m1 and m1/Large. Only a flush takes
    // them out again.
    for (size_t end = file.find('/'); end != std::string::npos; end = file.find('/', end + 1)) {
        folders.insert(file.substr(0, end));
    }
}

}  // namespace app
