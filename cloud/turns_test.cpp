/*
 * Checks in which order Turns lets requests begin. The fixture has a single place and records each
 * asker as they begin; ending one lets the next begin, so the record grows until nobody waits. Two
 * further tests make their own Turns, one where chance decides and one with four places.
 */
#include "cloud/turns.h"

#include <gmock/gmock.h>

#include <climits>
#include <vector>

namespace cloud {
namespace {

using testing::ElementsAre;

// One place: each has it until Next().
class TurnsTest : public testing::Test {
protected:
    void Ask(const std::string& address, const std::string& account, bool comesFirst = false) {
        const Asker asker{address, account, comesFirst};
        turns.Wait(asker, [this, asker] { begun.push_back(asker); });
    }
    // Ends the earliest that is still running. End begins the next request before it returns,
    // which adds to `begun`.
    void Next() {
        const Asker asker = begun.at(ended++);
        turns.End(asker);
    }
    std::vector<std::string> All() {
        while (ended < begun.size()) Next();
        return Names();
    }
    std::vector<std::string> Names() const {
        std::vector<std::string> accounts;
        for (const Asker& asker : begun) accounts.push_back(asker.account);
        return accounts;
    }

    Turns turns{1};
    std::vector<Asker> begun;
    size_t ended = 0;
};

TEST_F(TurnsTest, WhoeverAsksForMuchAtOnceWaitsBehindThemselves) {
    // The first begins at turn 0, the others get 1000, 2000 and 3000. The colleague shares the
    // address and gets 17, the stranger from elsewhere 1.
    for (int i = 0; i < 4; ++i) Ask("here", "greedy");
    Ask("here", "colleague");
    Ask("elsewhere", "other");
    EXPECT_THAT(All(), ElementsAre("greedy", "other", "colleague", "greedy", "greedy", "greedy"));
}

TEST_F(TurnsTest, ManyNamesFromOneAddressComeOneAfterTheOther) {
    for (const char* name : {"a", "b", "c", "d"}) Ask("here", name);
    Next();
    Ask("elsewhere", "other");
    Ask("elsewhere", "known", true);
    EXPECT_THAT(All(), ElementsAre("a", "b", "known", "other", "c", "d"));
}

TEST_F(TurnsTest, HowMuchOneAsksForDoesntMatterToOthersOfTheirAddress) {
    // Only an account's first request moves its address on by 16, so the colleague gets 32 while
    // the second requests of both others wait for 1000.
    for (int i = 0; i < 200; ++i) Ask("here", i % 2 == 0 ? "" : "greedy");
    Ask("here", "colleague");
    auto accounts = All();
    accounts.resize(3);
    EXPECT_THAT(accounts, ElementsAre("", "greedy", "colleague"));
}

TEST_F(TurnsTest, WhoeverIsKnownComesFirstWithOneRequestAtATime) {
    Ask("elsewhere", "present");
    // Only the first of these comes first; the others find one of their account waiting and get
    // 1001 and 2001, behind the 16 of "new".
    for (int i = 0; i < 3; ++i) Ask("here", "known", true);
    Ask("elsewhere", "new");
    EXPECT_THAT(All(), ElementsAre("present", "known", "new", "known", "known"));
}

TEST_F(TurnsTest, ThoseWhoComeFirstKeepOutNobody) {
    const auto askAgain = [&] { Ask(begun[ended - 1].address, begun[ended - 1].account, true); };
    for (const char* name : {"a", "b", "c"}) Ask(name, name, true);
    for (const char* name : {"new", "newer"}) Ask("elsewhere", name);
    while (ended < 5) {
        Next();
        askAgain();
    }
    // The last round has let a sixth begin.
    begun.resize(5);
    EXPECT_THAT(Names(), ElementsAre("a", "new", "b", "newer", "c"));
}

// How many turns others have at an address before somebody new has one, where a crowd waits already, another
// one keeps coming and leaves before the next turn.
int TurnsBeforeNewcomer(int staying, int coming) {
    Turns turns(1, Turns::Order::Chance);
    std::vector<std::string> begun;
    int names = 0, gone = 0, others = 0;
    const auto ask = [&](const std::string& name, int number) {
        // Passing ones have gone once `gone` exceeds their number; INT_MAX never does.
        turns.Wait(
            {"here", name}, [&begun, name] { begun.push_back(name); },
            [&gone, number] { return number < gone; });
    };
    const auto come = [&] {
        gone = names;
        for (const int last = names + coming; names < last; ++names)
            ask("passing " + std::to_string(names), names);
    };
    for (int i = 0; i <= staying; ++i) ask("staying " + std::to_string(i), INT_MAX);
    come();
    ask("newcomer", INT_MAX);
    for (size_t ended = 0; others < 1000; ++others) {
        come();
        // `present` is fixed beforehand because End adds to `begun`. Those who have gone begin
        // before the one whose turn it is, so that one is at the back.
        for (const size_t present = begun.size(); ended < present; ++ended) turns.End({"here", begun[ended]});
        if (begun.back() == "newcomer") break;
    }
    return others;
}

TEST(Turns, WhereChanceDecidesNoCrowdIsInAnybodysWay) {
    // As the latest, the newcomer is one of three equally likely choices each turn. In the next
    // case they are the one who has waited longest, with the same chance; in the last they are
    // neither at first.
    EXPECT_LT(TurnsBeforeNewcomer(2000, 0), 100);
    EXPECT_LT(TurnsBeforeNewcomer(0, 60), 100);
    EXPECT_LT(TurnsBeforeNewcomer(60, 60), 1000);
}

TEST(Turns, AnAccountNeverHasAllPlaces) {
    Turns turns(4);
    int greedy = 0, others = 0;
    for (int i = 0; i < 10; ++i) turns.Wait({"here", "greedy"}, [&] { ++greedy; });
    for (int i = 0; i < 10; ++i) turns.Wait({"here", "other " + std::to_string(i)}, [&] { ++others; });
    // One account may have (4 + 1) / 2 = 2 of the four places, though eight more of its requests
    // wait.
    EXPECT_EQ(greedy, 2);
    EXPECT_EQ(others, 2);
    turns.End({"here", "greedy"});
    EXPECT_EQ(greedy + others, 5);
}

TEST_F(TurnsTest, NobodyWaitsForEver) {
    for (int i = 0; i < 3; ++i) Ask("here", "patient");
    // The account "new" is the same throughout, so its requests queue too: 1, 1001, 2001. The
    // patient ones keep their 1000 and 2000 and begin in between.
    for (int i = 0; i < 3000; ++i) {
        Ask("address " + std::to_string(i), "new");
        Next();
    }
    const auto isPatient = [](const Asker& asker) { return asker.account == "patient"; };
    EXPECT_EQ(std::count_if(begun.begin(), begun.end(), isPatient), 3);
}

}  // namespace
}  // namespace cloud
