/*
 * Holds an exclusive flock on a file in the folder for as long as the object lives. The file
 * itself stays behind and means nothing without the lock.
 */
#include "cloud/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <stdexcept>

namespace cloud {

FolderLock::FolderLock(const std::filesystem::path& folder) {
    // True only when the folder is new; an existing one keeps the permissions it has.
    if (std::filesystem::create_directories(folder)) {
        // People's projects and addresses.
        std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    }
    handle = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (handle < 0) throw std::runtime_error("Cannot write to the data folder " + folder.string());
    if (flock(handle, LOCK_EX | LOCK_NB) != 0) {
        close(handle);
        throw std::runtime_error("Another service uses the data folder " + folder.string());
    }
}

FolderLock::~FolderLock() {
    close(handle);
}

}  // namespace cloud
