/*
 * Looks up headers without regard to case and reads a regular file part by part, up to the size it
 * had when it was opened.
 */
#include "cloud/http.h"

#include <fcntl.h>
#include <strings.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>

namespace cloud {

std::string HttpRequest::Header(std::string_view name) const {
    for (const auto& [key, value] : headers) {
        if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0) return value;
    }
    return "";
}

std::shared_ptr<OpenFile> OpenFile::Open(const std::filesystem::path& path) {
    const int handle = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return nullptr;
    struct stat about {};
    // open() takes a folder too, so the kind is checked afterwards.
    if (fstat(handle, &about) == 0 && S_ISREG(about.st_mode)) {
        return std::shared_ptr<OpenFile>(new OpenFile(handle, static_cast<uint64_t>(about.st_size)));
    }
    close(handle);
    return nullptr;
}

OpenFile::~OpenFile() {
    close(handle);
}

bool OpenFile::Read(std::string& buffer, size_t most) {
    const size_t start = buffer.size(), wanted = std::min<uint64_t>(most, size - position);
    buffer.resize(start + wanted);
    const ssize_t count = pread(handle, buffer.data() + start, wanted, static_cast<off_t>(position));
    // Moves on by what was wanted even after a short read. The caller has to give up then, as the
    // buffer ends in zeros.
    position += wanted;
    return count == static_cast<ssize_t>(wanted);
}

}  // namespace cloud
