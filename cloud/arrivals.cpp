/*
 * Keeps a list of running uploads and, by record, when the latest one ended. Begin() adds an
 * upload, Take() counts its bytes, and End() runs once the last copy of Begin()'s pointer is gone.
 * One mutex guards both; each method locks it itself, so none may call another while holding it.
 */
#include "cloud/arrivals.h"

#include <algorithm>
#include <ctime>

namespace cloud {

std::shared_ptr<Arrivals::Arrival> Arrivals::Begin(Arrival arrival) {
    const std::lock_guard lock(mutex);
    for (const Arrival& one : arrivals) {  // only the first gives back what it replaces
        if (one.owner == arrival.owner && one.name == arrival.name) arrival.replaced = 0;
    }
    const auto begun = arrivals.insert(arrivals.end(), std::move(arrival));
    // The deleter frees no memory but calls End(), so this object must outlive the pointer. List
    // elements keep their address while others come and go.
    return {&*begun, [this, begun](Arrival*) { End(begun); }};
}

void Arrivals::Take(Arrival& arrival, size_t bytes) {
    const std::lock_guard lock(mutex);
    arrival.arrived += static_cast<int64_t>(bytes);
}

int64_t Arrivals::GrowthWith(const Arrival& arrival) {
    const std::lock_guard lock(mutex);
    int64_t growth = arrival.size - arrival.replaced;
    for (const Arrival& one : arrivals) {
        // An upload with 50 bytes arrived that replaces 80 adds 0, not -30.
        if (&one != &arrival && one.account == arrival.account)
            growth += std::max<int64_t>(0, one.arrived - one.replaced);
    }
    return growth;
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
