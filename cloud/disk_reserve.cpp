#include "cloud/disk_reserve.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>

namespace cloud {

static constexpr off_t LARGEST = 8 << 20, SMALLEST = 64 << 10;

bool LeavesRoomToOthers(uintmax_t free, uintmax_t taken, uintmax_t stored) {
    constexpr uintmax_t TIMES = 16;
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
    Release();
}

void DiskReserve::Release() const {
    std::error_code absent;
    std::filesystem::remove(file, absent);
}

void DiskReserve::Keep() const {
    const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (handle < 0) return;
    for (off_t size = LARGEST; size >= SMALLEST && posix_fallocate(handle, 0, size) != 0; size /= 2) {
        if (ftruncate(handle, 0) != 0) break;
    }
    close(handle);
}

void DiskReserve::Use(const std::function<void()>& work) const {
    try {
        return work();
    } catch (const NoRoom&) {
        Release();
    }
    try {
        work();
    } catch (...) {
        Keep();
        throw;
    }
    Keep();
}

}  // namespace cloud
