// Slows down whoever guesses passwords. Failures count for an account from an address: nobody can lock out
// somebody else elsewhere.
#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <string>

namespace cloud {

class SignInGuard {
public:
    int64_t SecondsToWait(const std::string& email, const std::string& sender);
    void Failed(const std::string& email, const std::string& sender);
    void Succeeded(const std::string& email, const std::string& sender);

private:
    struct Failures {
        int count = 0;
        int64_t last = 0;
    };
    static std::string KeyOf(std::string email, const std::string& sender);

    std::mutex mutex;
    std::map<std::string, Failures> failures;
};

}  // namespace cloud
