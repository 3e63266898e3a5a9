#include "cloud/turns.h"

#include <algorithm>

namespace cloud {

// Between two requests of an account, and of an address, behind which many people may sit. Each turn that is
// over brings those who still wait nearer by one.
static constexpr int64_t OF_ACCOUNT = 1000, OF_ADDRESS = 16;

int64_t Turns::Join(Line& line, int64_t distance) const {
    line.last = line.count++ == 0 ? present : std::max(present, line.last + distance);
    return line.last;
}

void Turns::Leave(Lines& lines, const std::string& name) {
    const auto line = lines.find(name);
    if (--line->second.count == 0) lines.erase(line);
}

void Turns::Wait(const Asker& asker, Begin begin) {
    int64_t turn = Join(addresses[asker.address], OF_ADDRESS);
    Line* account = asker.account.empty() ? nullptr : &accounts[asker.account];
    if (account) turn = std::max(turn, Join(*account, OF_ACCOUNT));
    const bool comesFirst = asker.comesFirst && account && account->count == 1;
    waiting.emplace(std::pair(!comesFirst, turn), Request{account, std::move(begin)});
    Next();
}

void Turns::End(const Asker& asker) {
    Leave(addresses, asker.address);
    if (!asker.account.empty()) {
        --accounts[asker.account].begun;
        Leave(accounts, asker.account);
    }
    ++places;
    Next();
}

void Turns::Next() {
    if (places == 0) return;
    const auto next = std::find_if(waiting.begin(), waiting.end(), [this](const auto& one) {
        const Line* account = one.second.account;
        return !account || account->begun < mostForOne;
    });
    if (next == waiting.end()) return;
    --places;
    present = std::max(present, next->first.second) + 1;
    if (next->second.account) ++next->second.account->begun;
    const auto begin = std::move(next->second.begin);
    waiting.erase(next);
    begin();
}

}  // namespace cloud
