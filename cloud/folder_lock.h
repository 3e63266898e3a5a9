// Keeps a data folder for one service. Two would delete each other's half-written uploads.
#pragma once

#include <filesystem>

namespace cloud {

class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);  // throws when another service has it
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    int handle;  // the system lets go of it when the process ends, however it ends
};

}  // namespace cloud
