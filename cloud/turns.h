// For what only so many may do at a time. Whoever asks for much at once waits behind themselves, not before
// others.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <utility>

namespace cloud {

// Who waits for something.
struct Asker {
    std::string address;
    std::string account;      // empty for strangers, who count as one
    bool comesFirst = false;  // with one request at a time, and every other turn
};

class Turns {
public:
    using Begin = std::function<void()>;
    // Of those who wait at one address. Where anybody can send any number of requests under names of their
    // own, only the latest first keeps them from being in everybody's way.
    enum class Order { FirstCome, LatestFirst };
    explicit Turns(int places, Order order = Order::FirstCome)
        : places(places), mostForOne((places + 1) / 2), order(order) {}

    void Wait(const Asker& asker, Begin begin);  // which may be called at once
    void End(const Asker& asker);                // after each that has begun

private:
    // The requests of an account or an address.
    struct Line {
        int count = 0, begun = 0;
        int64_t last = 0;
    };
    using Lines = std::map<std::string, Line>;
    struct Request {
        Line* account;
        std::string address;
        int64_t arrival;  // 0: behind another one of the same account
        Begin begin;
    };

    static const std::string& NameOf(const Asker& asker);
    int64_t Join(Line& line, int64_t distance) const;
    static void Leave(Lines& lines, const std::string& name);
    using Waiting = std::multimap<std::pair<bool, int64_t>, Request>;  // whoever comes first has false
    Waiting::iterator FindNext();
    void GiveToLatest(Waiting::iterator turn);
    void Next();

    int places;
    const int mostForOne;  // account: others needn't wait for the slowest of its requests
    const Order order;
    int64_t present = 0, arrivals = 0;
    Lines accounts, addresses;
    Waiting waiting;
    bool hadFirst = false;  // the last turn was of somebody who comes first
};

}  // namespace cloud
