// Some room on the disk for what must work when it is full: starting, signing in, deleting and buying.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <mutex>
#include <stdexcept>
#include <string>

namespace cloud {

// Thrown when something couldn't be written.
struct NoRoom : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// When a disk has less left, it is for those who have stored little, and what people delete goes at once.
constexpr uintmax_t SCARCE_ROOM = 512 << 20;

// Whether an account may take some of the free room and then store that much. On a disk that is nearly full
// it leaves many times as much to others, however many accounts somebody makes.
bool LeavesRoomToOthers(uintmax_t free, uintmax_t taken, uintmax_t stored);
bool LeavesRoomToOthers(const std::filesystem::path& folder, uintmax_t taken, uintmax_t stored);
bool HasRoom(const std::filesystem::path& folder, uintmax_t bytes);  // on its disk
void RequireRoom(const std::filesystem::path& folder, uintmax_t bytes);

class DiskReserve {
public:
    explicit DiskReserve(const std::filesystem::path& folder);  // keeps nothing yet

    void Keep();                                  // as much as there is, up to a few megabytes
    void Use(const std::function<void()>& work);  // does the work, with this room if there is no other

private:
    void Release();
    void TakeBack();

    std::filesystem::path file;
    std::mutex mutex;
    int users = 0;  // who need the room now; it is kept again after the last
};

}  // namespace cloud
