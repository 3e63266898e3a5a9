// Uploads that go on. Each takes its room from the start: many that come together would find more than there
// is. And whoever waits for one learns whether it still comes.
#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <string>

namespace cloud {

class Arrivals {
public:
    // Seconds. Whose connection has broken tries again, and whose sign-in has expired types a password first.
    static constexpr int64_t PATIENCE = 600;

    // Bytes on their way, with those that want to begin.
    struct Coming {
        int64_t ofAccount, ofAll;
    };
    // The upload lasts as long as what is answered. Nothing when there is no room for it.
    std::shared_ptr<void> Begin(int64_t account, const std::string& owner, int64_t size,
                                const std::function<bool(Coming)>& hasRoom);

    // Whether something comes for that record, or has come a moment ago.
    bool Include(const std::string& owner);

private:
    struct Arrival {
        int64_t account;
        std::string owner;
        int64_t size;
    };
    void End(std::list<Arrival>::iterator arrival);

    std::mutex mutex;
    std::list<Arrival> arrivals;
    std::map<std::string, int64_t> ended;  // when
};

}  // namespace cloud
