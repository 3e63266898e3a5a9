// How often somebody may do within an hour what takes room for good. Strangers have no account that it could
// count for.
#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <string>

namespace cloud {

class HourlyLimit {
public:
    explicit HourlyLimit(int most) : most(most) {}
    bool Allows(const std::string& who);  // and counts it

private:
    struct Hour {
        int64_t begin = 0;
        int count = 0;
    };

    const int most;
    std::mutex mutex;
    std::map<std::string, Hour> hours;
};

}  // namespace cloud
