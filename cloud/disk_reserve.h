// Some room on the disk for what must work when it is full: starting, signing in and deleting.
#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>

namespace cloud {

// Thrown when something couldn't be written.
struct NoRoom : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class DiskReserve {
public:
    explicit DiskReserve(const std::filesystem::path& folder);  // keeps nothing yet

    void Release() const;
    void Keep() const;  // as much as there is, up to a few megabytes

private:
    std::filesystem::path file;
};

}  // namespace cloud
