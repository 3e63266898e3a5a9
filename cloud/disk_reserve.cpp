/*
 * Keeps an 8 MiB file on the disk that can be deleted when work runs out of room. Use then repeats
 * the work in the space set free and fills the file again afterwards. The count of users, guarded
 * by the mutex, keeps the file from growing back while somebody still needs that space.
 */
#include "cloud/disk_reserve.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>

namespace cloud {

static constexpr off_t WHOLE = 8 << 20, PART = 64 << 10;

bool LeavesRoomToOthers(uintmax_t free, uintmax_t taken, uintmax_t stored) {
    constexpr uintmax_t TIMES = 16;
    // With 1 MiB stored and 2 MiB to be taken, 18 MiB must be free, or less where SCARCE_ROOM is
    // below 16 MiB.
    return free >= taken + std::min(TIMES * stored, SCARCE_ROOM);
}

bool LeavesRoomToOthers(const std::filesystem::path& folder, uintmax_t taken, uintmax_t stored) {
    return LeavesRoomToOthers(std::filesystem::space(folder).available, taken, stored);
}

bool HasRoom(const std::filesystem::path& folder, uintmax_t bytes) {
    return std::filesystem::space(folder).available >= bytes;
}

void RequireRoom(const std::filesystem::path& folder, uintmax_t bytes) {
    if (!HasRoom(folder, bytes)) throw NoRoom("the disk is nearly full");
}

DiskReserve::DiskReserve(const std::filesystem::path& folder) : file(folder / "reserve") {
    std::error_code absent;
    std::filesystem::remove(file, absent);
}

void DiskReserve::Release() {
    const std::lock_guard lock(mutex);
    ++users;
    std::error_code absent;
    std::filesystem::remove(file, absent);
}

void DiskReserve::Keep() {
    const std::lock_guard lock(mutex);
    if (users > 0) return;
    const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (handle < 0) return;
    // In small parts, so that little of the last room is left to others.
    for (off_t size = lseek(handle, 0, SEEK_END); size < WHOLE; size += PART) {
        // Allocates real blocks. What was gained before a failure stays, and the next call goes on
        // from the end of the file.
        if (posix_fallocate(handle, size, PART) != 0) break;
    }
    close(handle);
}

void DiskReserve::TakeBack() {
    {
        // The lock must end before Keep, which takes the same mutex.
        const std::lock_guard lock(mutex);
        --users;
    }
    Keep();
}

// The work may run twice, so it has to bear repetition. A second NoRoom reaches the caller.
void DiskReserve::Use(const std::function<void()>& work) {
    try {
        work();
        return Keep();  // there may be room again for what it has lost
    } catch (const NoRoom&) {
        Release();
    }
    try {
        work();
    } catch (...) {
        TakeBack();
        throw;
    }
    TakeBack();
}

}  // namespace cloud
