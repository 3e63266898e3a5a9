/*
 * Keeps the sums per address and in total in step with each guest's share, and sends guests away
 * when a total exceeds its limit. All changes go through Take, which may call MakeRoom, which
 * calls Forget, which calls Take again with an empty share.
 */
#include "cloud/crowd.h"

#include <algorithm>
#include <utility>

namespace cloud {

Crowd::Guest::Guest(Crowd& crowd, std::string address, std::function<void()> leave)
    : crowd(crowd),
      address(std::move(address)),
      leave(std::move(leave)),
      place(crowd.guests.insert(crowd.guests.end(), this)) {
    // This may already send somebody away, even the newcomer, so leave must work before the
    // constructor returns.
    crowd.Take(*this, {1, 0});
}

void Crowd::Guest::IsHeard() {
    // Moving the list's node keeps place valid; after leaving, place no longer exists.
    if (!hasLeft) crowd.guests.splice(crowd.guests.end(), crowd.guests, place);
}

// The memory replaces what the guest held before; it isn't added.
void Crowd::Guest::Hold(size_t memory) {
    if (!hasLeft) crowd.Take(*this, {1, memory});
}

void Crowd::Take(Guest& guest, Share share) {
    for (Share* sum : {&taken, &addresses[guest.address]}) {
        // The difference may wrap below zero, but the sum comes out right: 700 plus (100 - 300) is
        // 500.
        sum->connections += share.connections - guest.share.connections;
        sum->memory += share.memory - guest.share.memory;
    }
    // Set before making room, because Forget subtracts this share.
    guest.share = share;
    // One guest adds one connection, so one leaving is enough; memory can exceed its limit by
    // several guests' worth.
    if (taken.connections > limit.connections) MakeRoom(&Share::connections);
    while (taken.memory > limit.memory) MakeRoom(&Share::memory);
}

void Crowd::MakeRoom(size_t Share::*kind) {
    if (guests.empty()) return;
    size_t most = 0;
    for (const auto& [address, share] : addresses) most = std::max(most, share.*kind);
    Guest* leaving = nullptr;
    for (Guest* guest : guests) {
        // Skips guests who would give nothing back, among them one who is just leaving and is
        // still listed.
        if (addresses.at(guest->address).*kind < most || guest->share.*kind == 0) continue;
        if (!leaving || !guest->isAsking) leaving = guest;
        if (!guest->isAsking) break;
    }
    // The sums are settled before leave runs, and a later destructor finds nothing to do.
    Forget(*leaving);
    leaving->leave();
}

void Crowd::Forget(Guest& guest) {
    if (std::exchange(guest.hasLeft, true)) return;
    Take(guest, {});
    guests.erase(guest.place);
    // Erased only after the guest is off the list, since MakeRoom expects an entry for each listed
    // guest.
    if (addresses[guest.address].connections == 0) addresses.erase(guest.address);
}

}  // namespace cloud
