#include "cloud/turns.h"

#include <algorithm>

namespace cloud {

// Between two requests of an account, and two accounts of an address, behind which many people may sit. Each
// turn that is over brings those who still wait nearer by one.
static constexpr int64_t OF_ACCOUNT = 1000, OF_ADDRESS = 16;

const std::string& Turns::NameOf(const Asker& asker) {
    return asker.account.empty() ? asker.address : asker.account;
}

int64_t Turns::Join(Line& line, int64_t distance) const {
    line.last = line.count++ == 0 ? present : std::max(present, line.last + distance);
    return line.last;
}

void Turns::Leave(Lines& lines, const std::string& name) {
    const auto line = lines.find(name);
    if (--line->second.count == 0) lines.erase(line);
}

void Turns::Wait(const Asker& asker, Begin begin) {
    Line& account = accounts[NameOf(asker)];
    const bool isOnlyOne = account.count == 0;
    const int64_t turn =
        std::max(Join(addresses[asker.address], isOnlyOne ? OF_ADDRESS : 0), Join(account, OF_ACCOUNT));
    const bool comesFirst = asker.comesFirst && isOnlyOne;
    waiting.emplace(std::pair(!comesFirst, turn),
                    Request{&account, asker.address, isOnlyOne ? ++arrivals : 0, std::move(begin)});
    Next();
}

void Turns::End(const Asker& asker) {
    Leave(addresses, asker.address);
    --accounts[NameOf(asker)].begun;
    Leave(accounts, NameOf(asker));
    ++places;
    Next();
}

// Whoever comes first has every other turn at most: there may always be somebody.
Turns::Waiting::iterator Turns::FindNext() {
    const auto others = waiting.lower_bound({true, 0});
    const auto find = [this](Waiting::iterator begin, Waiting::iterator end) {
        const auto next = std::find_if(
            begin, end, [this](const auto& one) { return one.second.account->begun < mostForOne; });
        return next == end ? waiting.end() : next;
    };
    const auto first = find(waiting.begin(), others), other = find(others, waiting.end());
    const bool isOthersTurn = first == waiting.end() || (hadFirst && other != waiting.end());
    return isOthersTurn ? other : first;
}

// Whoever had it waits for the other's.
void Turns::GiveToLatest(Waiting::iterator turn) {
    auto latest = turn;
    for (auto one = waiting.begin(); one != waiting.end(); ++one) {
        const Request& request = one->second;
        if (one->first.first == turn->first.first && request.address == turn->second.address &&
            request.arrival > latest->second.arrival && request.account->begun < mostForOne)
            latest = one;
    }
    std::swap(turn->second, latest->second);
}

void Turns::Next() {
    if (places == 0) return;
    const auto next = FindNext();
    if (next == waiting.end()) return;
    if (order == Order::LatestFirst) GiveToLatest(next);
    --places;
    hadFirst = !next->first.first;
    present = std::max(present, next->first.second) + 1;
    ++next->second.account->begun;
    const auto begin = std::move(next->second.begin);
    waiting.erase(next);
    begin();
}

}  // namespace cloud
