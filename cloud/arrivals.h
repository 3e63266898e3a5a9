// Uploads that go on. Each takes its room from the start: many that come together would find more than there
// is. And whoever waits for one learns whether it still comes.
#pragma once

#include <cstdint>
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

    // The upload lasts as long as what is answered.
    std::shared_ptr<void> Begin(int64_t account, const std::string& owner, int64_t size);

    int64_t SizeFor(int64_t account);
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
