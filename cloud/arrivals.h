// Uploads that go on: what has arrived of them takes room already, and whoever waits for one learns whether
// it still comes.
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

    struct Arrival {
        int64_t account;    // whose room it takes; 0: nobody's
        std::string owner;  // the record that gets the file
        std::string name;   // of its files
        int64_t size;
        int64_t replaced;  // bytes that the file before it gives back
        int64_t arrived = 0;

        int64_t Left() const { return size - arrived; }
    };
    // The upload lasts as long as what is answered.
    std::shared_ptr<Arrival> Begin(Arrival arrival);
    void Take(Arrival& arrival, size_t bytes);
    // By how much the account's files grow, once this one is there and nothing more comes of the others.
    int64_t GrowthWith(const Arrival& arrival);

    // Whether something comes for that record, or has come a moment ago.
    bool Include(const std::string& owner);

private:
    void End(std::list<Arrival>::iterator arrival);

    std::mutex mutex;
    std::list<Arrival> arrivals;
    std::map<std::string, int64_t> ended;  // when
};

}  // namespace cloud
