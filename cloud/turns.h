// For what only so many may do at a time. Whoever asks for much at once waits behind themselves, not before
// others.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <random>
#include <string>
#include <utility>
#include <vector>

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
    using HasGone = std::function<bool()>;
    // Where anybody can send any number of requests under names of their own, only chance keeps them from
    // being in everybody's way.
    enum class Order { FirstCome, Chance };
    explicit Turns(int places, Order order = Order::FirstCome)
        : places(places), mostForOne((places + 1) / 2), order(order) {}

    // It may begin at once. Where chance decides, whoever has gone takes nobody's turn: they begin with the
    // next one who hasn't, and have nothing left to do but to end.
    void Wait(
        const Asker& asker, Begin begin, HasGone hasGone = [] { return false; });
    void End(const Asker& asker);  // after each that has begun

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
        Begin begin;
        HasGone hasGone;
    };

    static const std::string& NameOf(const Asker& asker);
    int64_t Join(Line& line, int64_t distance) const;
    static void Leave(Lines& lines, const std::string& name);
    using Waiting = std::multimap<std::pair<bool, int64_t>, Request>;  // whoever comes first has false
    bool MayBegin(const Waiting::value_type& one) const;
    Waiting::iterator FindNext();
    Waiting::iterator Draw(Waiting::iterator begin, Waiting::iterator end);
    Waiting::iterator Pick(const std::vector<Waiting::iterator>& longestFirst);
    void Start(Waiting::iterator one);
    void StartGone();
    void Next();

    int places;
    const int mostForOne;  // account: others needn't wait for the slowest of its requests
    const Order order;
    int64_t present = 0;
    Lines accounts, addresses;
    Waiting waiting;
    bool hadFirst = false;  // the last turn was of somebody who comes first
    std::minstd_rand chance{std::random_device()()};
};

}  // namespace cloud
