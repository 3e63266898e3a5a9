/*
 * Keeps files, preferences and secrets below one root folder. The constructor empties the folders
 * of short life, then loads the key, which must be there before the secrets can be opened, and
 * reads both sets of texts into maps. Lookups are answered from these maps alone. A change goes to
 * disk first, as a whole new file through WriteWhole, and reaches the map only if that worked, so
 * memory and disk agree after a failure too.
 */
#include "headless/storage.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/time/log.h"
#include "headless/seal.h"

namespace headless {

namespace fs = std::filesystem;
using engine::Bytes;
using engine::Folder;

// Gives nothing for a missing file or a folder, but empty Bytes for an empty file, so callers can
// tell the two apart.
static std::optional<Bytes> ReadAll(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream || !fs::is_regular_file(file)) return {};
    Bytes content(fs::file_size(file));
    stream.read(reinterpret_cast<char*>(content.data()), static_cast<std::streamsize>(content.size()));
    return content;
}

// A binary form of JSON, which takes any text, UTF-8 or not.
static std::map<std::string, std::string> ReadTexts(const Bytes& stored) {
    // The two flags ask for the input to be used up entirely and for no exception on broken input.
    // Broken content then comes back as a discarded value, which is no object, and ends as an
    // empty map.
    const auto texts = nlohmann::json::from_cbor(stored, true, false);
    return texts.is_object() ? texts.get<std::map<std::string, std::string>>()
                             : std::map<std::string, std::string>();
}

static Bytes KeyIn(const fs::path& file) {
    if (auto kept = ReadAll(file)) return *kept;
    const Bytes made = NewKey();
    // O_EXCL makes the call fail if the file has appeared since ReadAll looked, rather than
    // replace a key that may already have sealed secrets. 0600 leaves it to the owner alone.
    const int descriptor = ::open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL, 0600);
    const bool written =
        descriptor >= 0 && ::write(descriptor, made.data(), made.size()) == ssize_t(made.size());
    if (descriptor >= 0) ::close(descriptor);
    if (!written) throw std::runtime_error("Cannot write " + file.string());
    return made;
}

Storage::Storage(fs::path place) : root(std::move(place)) {
    fs::remove_all(root / "temporary");
    // Holds what a write left behind when the program ended before its rename.
    fs::remove_all(root / "unfinished");
    for (const char* folder : {"persistent", "temporary", "unfinished"})
        fs::create_directories(root / folder);
    key = KeyIn(root / "key");
    if (const auto stored = ReadAll(root / "preferences")) preferences = ReadTexts(*stored);
    if (const auto sealed = ReadAll(root / "secrets")) {
        // Without the right key the map stays empty and the start goes on. The next SetSecret then
        // replaces the old file.
        const auto stored = Unseal(*sealed, key);
        if (!stored) engine::Log::Warning("The secrets cannot be opened any more");
        if (stored) secrets = ReadTexts(*stored);
    }
}

fs::path Storage::Place(Folder folder, const std::string& name) const {
    return root / (folder == Folder::Persistent ? "persistent" : "temporary") / name;
}

std::optional<Bytes> Storage::Read(Folder folder, const std::string& name) {
    return ReadAll(Place(folder, name));
}

bool Storage::Write(Folder folder, const std::string& name, const Bytes& content) {
    return WriteWhole(Place(folder, name), content);
}

// Written aside and then renamed, which the system does in one step.
bool Storage::WriteWhole(const fs::path& file, const Bytes& content) {
    // Below the same root as the target, because a rename cannot cross file systems. All writes
    // share this one name, so they must come one after another.
    const fs::path unfinished = root / "unfinished" / "file";
    std::ofstream stream(unfinished, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(content.data()), static_cast<std::streamsize>(content.size()));
    // Closing flushes what is still buffered, so the checks of the stream below also catch a disk
    // that fills up late.
    stream.close();
    std::error_code failure;
    // A name may contain folders of its own, such as "a/b", which must exist before the rename.
    if (stream) fs::create_directories(file.parent_path(), failure);
    if (stream && !failure) fs::rename(unfinished, file, failure);
    return stream && !failure;
}

bool Storage::Delete(Folder folder, const std::string& name) {
    std::error_code failure;
    // Nothing to delete counts as 0 and gives false. An error is reported as the largest number,
    // which is above 0, hence the second check.
    return fs::remove_all(Place(folder, name), failure) > 0 && !failure;
}

std::vector<std::string> Storage::List(Folder folder, const std::string& below) {
    std::vector<std::string> names;
    std::error_code failure;
    const fs::path top = Place(folder, "");
    // A missing folder sets the error and gives an empty list. Names are relative to the top, not
    // to `below`: for "a", the file a/b.txt is listed as "a/b.txt", which Read takes as it is.
    for (const auto& entry : fs::recursive_directory_iterator(top / below, failure)) {
        if (entry.is_regular_file()) names.push_back(entry.path().lexically_relative(top).string());
    }
    // The file system promises no order.
    std::sort(names.begin(), names.end());
    return names;
}

template <class Texts>
static std::optional<std::string> Find(const Texts& texts, const std::string& key) {
    const auto found = texts.find(key);
    return found == texts.end() ? std::nullopt : std::optional(found->second);
}

// Takes the map by value, so the caller's own stays as it was until the new one is on disk. No
// value erases the entry; erasing an absent one does nothing.
template <class Texts>
static Texts Changed(Texts texts, const std::string& key, const std::optional<std::string>& value) {
    if (value) texts[key] = *value;
    if (!value) texts.erase(key);
    return texts;
}

std::optional<std::string> Storage::Preference(const std::string& name) {
    return Find(preferences, name);
}

bool Storage::SetPreference(const std::string& name, std::optional<std::string> value) {
    Texts changed = Changed(preferences, name, value);
    if (!WriteWhole(root / "preferences", nlohmann::json::to_cbor(changed))) return false;
    preferences = std::move(changed);
    return true;
}

std::optional<std::string> Storage::Secret(const std::string& name) {
    return Find(secrets, name);
}

bool Storage::SetSecret(const std::string& name, std::optional<std::string> value) {
    Texts changed = Changed(secrets, name, value);
    if (!WriteWhole(root / "secrets", Seal(nlohmann::json::to_cbor(changed), key))) return false;
    secrets = std::move(changed);
    return true;
}

}  // namespace headless
