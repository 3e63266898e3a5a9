/*
 * Counts failed sign-ins for each pair of e-mail and sender, and works out from the count how long
 * the next try has to wait. SecondsToWait only reads the records that Failed writes and Succeeded
 * drops, so a caller asks it before trying a password and reports the outcome afterwards. All
 * three hold the same mutex.
 */
#include "cloud/sign_in_guard.h"

#include <algorithm>
#include <ctime>

#include "cloud/secrets.h"

namespace cloud {

namespace {

constexpr int FREE_ATTEMPTS = 5;
constexpr int64_t LONGEST_WAIT = 60, MEMORY = 15 * 60;  // seconds

}  // namespace

// The accounts' addresses don't tell capitals apart either. What strangers call an account may be long.
std::string SignInGuard::KeyOf(std::string email, const std::string& sender) {
    for (char& letter : email) {
        if (letter >= 'A' && letter <= 'Z') letter |= 0x20;
    }
    return Fingerprint(email + ' ' + sender);
}

int64_t SignInGuard::SecondsToWait(const std::string& email, const std::string& sender) {
    const std::lock_guard lock(mutex);
    const auto known = failures.find(KeyOf(email, sender));
    if (known == failures.end() || known->second.count < FREE_ATTEMPTS) return 0;
    const int doublings = std::min(known->second.count - FREE_ATTEMPTS, 10);
    // The fifth failure costs 1 second, the eighth 8; the eleventh would cost 64 and is held at
    // 60.
    const int64_t wait = std::min(LONGEST_WAIT, int64_t{1} << doublings);
    return std::max<int64_t>(0, known->second.last + wait - std::time(nullptr));
}

void SignInGuard::Failed(const std::string& email, const std::string& sender) {
    const int64_t now = std::time(nullptr);
    const std::lock_guard lock(mutex);
    // Runs before the count goes up, so a failure after more than 15 quiet minutes starts again at
    // 1.
    std::erase_if(failures, [&](const auto& entry) { return entry.second.last + MEMORY < now; });
    Failures& mine = failures[KeyOf(email, sender)];
    ++mine.count;
    mine.last = now;
}

void SignInGuard::Succeeded(const std::string& email, const std::string& sender) {
    const std::lock_guard lock(mutex);
    failures.erase(KeyOf(email, sender));
}

}  // namespace cloud
