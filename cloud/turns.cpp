#include "cloud/turns.h"

#include <algorithm>
#include <array>
#include <set>
#include <string_view>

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

void Turns::Wait(const Asker& asker, Begin begin, HasGone hasGone) {
    Line& account = accounts[NameOf(asker)];
    const bool isOnlyOne = account.count == 0;
    const int64_t turn =
        std::max(Join(addresses[asker.address], isOnlyOne ? OF_ADDRESS : 0), Join(account, OF_ACCOUNT));
    const bool comesFirst = asker.comesFirst && isOnlyOne;
    waiting.emplace(std::pair(!comesFirst, order == Order::Chance ? 0 : turn),  // these stay as they came
                    Request{&account, asker.address, std::move(begin), std::move(hasGone)});
    Next();
}

void Turns::End(const Asker& asker) {
    Leave(addresses, asker.address);
    --accounts[NameOf(asker)].begun;
    Leave(accounts, NameOf(asker));
    ++places;
    Next();
}

bool Turns::MayBegin(const Waiting::value_type& one) const {
    return one.second.account->begun < mostForOne;
}

// Whoever comes first has every other turn at most: there may always be somebody.
Turns::Waiting::iterator Turns::FindNext() {
    const auto others = waiting.lower_bound({true, 0});
    const auto find = [this](Waiting::iterator begin, Waiting::iterator end) {
        if (order == Order::Chance) return Draw(begin, end);
        const auto next = std::find_if(begin, end, [this](const auto& one) { return MayBegin(one); });
        return next == end ? waiting.end() : next;
    };
    const auto first = find(waiting.begin(), others), other = find(others, waiting.end());
    const bool isOthersTurn = first == waiting.end() || (hadFirst && other != waiting.end());
    return isOthersTurn ? other : first;
}

// First an address, then one of those who wait there.
Turns::Waiting::iterator Turns::Draw(Waiting::iterator begin, Waiting::iterator end) {
    std::vector<Waiting::iterator> addresses, people;
    std::set<std::string_view> known;
    for (auto one = begin; one != end; ++one) {
        if (MayBegin(*one) && known.insert(one->second.address).second) addresses.push_back(one);
    }
    if (addresses.empty()) return waiting.end();
    const std::string& address = Pick(addresses)->second.address;
    for (auto one = begin; one != end; ++one) {
        if (MayBegin(*one) && one->second.address == address) people.push_back(one);
    }
    return Pick(people);
}

// A crowd that stays isn't in the way of the latest, one that keeps coming not in that of the patient, and
// both together leave everybody a chance.
Turns::Waiting::iterator Turns::Pick(const std::vector<Waiting::iterator>& longestFirst) {
    const auto any = [this](size_t count) {
        return std::uniform_int_distribution<size_t>(0, count - 1)(chance);
    };
    const std::array choices{longestFirst.front(), longestFirst.back(),
                             longestFirst[any(longestFirst.size())]};
    return choices[any(choices.size())];
}

void Turns::Start(Waiting::iterator one) {
    --places;
    ++one->second.account->begun;
    const auto begin = std::move(one->second.begin);
    waiting.erase(one);
    begin();
}

// They don't count: whoever is next begins all the same.
void Turns::StartGone() {
    for (auto next = waiting.begin(); next != waiting.end();) {
        const auto one = next++;
        if (one->second.hasGone()) Start(one);
    }
}

void Turns::Next() {
    if (places <= 0) return;
    if (order == Order::Chance) StartGone();
    const auto next = FindNext();
    if (next == waiting.end()) return;
    hadFirst = !next->first.first;
    present = std::max(present, next->first.second) + 1;
    Start(next);
}

}  // namespace cloud
