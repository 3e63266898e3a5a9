/*
 * Counts under a mutex, refused calls too, in hours that begin with somebody's first call; those
 * that have ended are erased beforehand.
 */
#include "cloud/hourly_limit.h"

#include <ctime>

namespace cloud {

bool HourlyLimit::Allows(const std::string& who) {
    const std::lock_guard lock(mutex);
    const int64_t now = std::time(nullptr);
    std::erase_if(hours, [&](const auto& one) { return one.second.begin + 3600 <= now; });
    return ++hours.try_emplace(who, Hour{now, 0}).first->second.count <= most;
}

}  // namespace cloud
