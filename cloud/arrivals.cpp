#include "cloud/arrivals.h"

#include <algorithm>
#include <ctime>

namespace cloud {

std::shared_ptr<void> Arrivals::Begin(int64_t account, const std::string& owner, int64_t size,
                                      const std::function<bool(Coming)>& hasRoom) {
    const std::lock_guard lock(mutex);
    Coming coming{size, size};
    for (const Arrival& one : arrivals) {
        coming.ofAll += one.size;
        if (one.account == account) coming.ofAccount += one.size;
    }
    if (!hasRoom(coming)) return nullptr;
    const auto arrival = arrivals.insert(arrivals.end(), {account, owner, size});
    return {this, [arrival](Arrivals* self) { self->End(arrival); }};
}

void Arrivals::End(std::list<Arrival>::iterator arrival) {
    const std::lock_guard lock(mutex);
    const int64_t now = std::time(nullptr);
    std::erase_if(ended, [&](const auto& one) { return one.second + PATIENCE < now; });
    ended[arrival->owner] = now;
    arrivals.erase(arrival);
}

bool Arrivals::Include(const std::string& owner) {
    const std::lock_guard lock(mutex);
    const auto latest = ended.find(owner);
    return (latest != ended.end() && latest->second + PATIENCE >= std::time(nullptr)) ||
           std::any_of(arrivals.begin(), arrivals.end(),
                       [&](const Arrival& one) { return one.owner == owner; });
}

}  // namespace cloud
