/*
 * Takes in uploads so that a half-written one isn't found under its final name. Receive gives an
 * Incoming with a random name, Write adds to a ".part" file and to a running MD5, and Keep makes
 * both final. An Incoming that goes without Keep takes its partial file along.
 */
#include "cloud/file_store.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <unistd.h>

#include "cloud/secrets.h"

namespace cloud {

namespace {

// A rename outlasts a power cut only once the folder that holds the entry is synced as well as the
// file.
bool ForceToDisk(const std::filesystem::path& folder) {
    const int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return false;
    const bool done = fsync(handle) == 0;
    close(handle);
    return done;
}

}  // namespace

struct FileStore::Incoming::Digest {
    EVP_MD_CTX* context = EVP_MD_CTX_new();
    Digest() { EVP_DigestInit_ex(context, EVP_md5(), nullptr); }
    ~Digest() { EVP_MD_CTX_free(context); }
};

// The x in the mode refuses a file that exists already. A failed open isn't reported here: file is
// null then, and Write and Keep refuse.
FileStore::Incoming::Incoming(const std::filesystem::path& folder, std::string name)
    : folder(folder),
      partial(folder / (name + ".part")),
      name(std::move(name)),
      file(std::fopen(partial.c_str(), "wbxe")),
      digest(std::make_unique<Digest>()) {}

FileStore::Incoming::~Incoming() {
    if (!file) return;
    std::fclose(file);
    std::error_code ignored;
    std::filesystem::remove(partial, ignored);
}

bool FileStore::Incoming::Write(const char* data, size_t length) {
    if (!file || std::fwrite(data, 1, length, file) != length) return false;
    EVP_DigestUpdate(digest->context, data, length);
    size += static_cast<int64_t>(length);
    return true;
}

std::optional<StoredFile> FileStore::Incoming::Keep() {
    // The content has to be on the disk before the rename, or the final name could stand for
    // missing bytes after a crash.
    if (!file || std::fflush(file) != 0 || fsync(fileno(file)) != 0) return std::nullopt;
    std::error_code failed;
    std::filesystem::rename(partial, folder / name, failed);
    if (failed || !ForceToDisk(folder)) return std::nullopt;
    std::fclose(file);
    file = nullptr;

    std::string bytes(EVP_MD_size(EVP_md5()), '\0');
    EVP_DigestFinal_ex(digest->context, reinterpret_cast<unsigned char*>(bytes.data()), nullptr);
    return StoredFile{name, size, Base64(bytes)};
}

FileStore::FileStore(std::filesystem::path path) : folder(std::move(path)) {
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
}

std::unique_ptr<FileStore::Incoming> FileStore::Receive() const {
    return std::make_unique<Incoming>(folder, RandomId());
}

void FileStore::Delete(const std::string& name) const {
    std::error_code ignored;  // what stays behind is cleared at the next start
    std::filesystem::remove(folder / name, ignored);
}

}  // namespace cloud
