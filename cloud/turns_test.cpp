#include "cloud/turns.h"

#include <gmock/gmock.h>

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
    for (int i = 0; i < 200; ++i) Ask("here", i % 2 == 0 ? "" : "greedy");
    Ask("here", "colleague");
    auto accounts = All();
    accounts.resize(3);
    EXPECT_THAT(accounts, ElementsAre("", "greedy", "colleague"));
}

TEST_F(TurnsTest, WhoeverIsKnownComesFirstWithOneRequestAtATime) {
    Ask("elsewhere", "present");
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
    begun.resize(5);
    EXPECT_THAT(Names(), ElementsAre("a", "new", "b", "newer", "c"));
}

TEST(Turns, WhereTheLatestComesFirstNobodyWaitsBehindManyNames) {
    Turns turns(1, Turns::Order::LatestFirst);
    std::vector<std::string> begun;
    const auto ask = [&](const std::string& address, const std::string& account, bool comesFirst = false) {
        turns.Wait({address, account, comesFirst}, [&begun, account] { begun.push_back(account); });
    };
    ask("here", "a");
    for (const char* name : {"b", "c", "c", "c"}) ask("here", name);
    ask("elsewhere", "other");
    ask("here", "newcomer");
    ask("here", "known", true);
    for (const char* account : {"a", "known", "other", "newcomer", "c", "b", "c", "c"}) {
        ASSERT_EQ(begun.back(), account);
        turns.End({begun.back() == "other" ? "elsewhere" : "here", begun.back()});
    }
}

TEST(Turns, AnAccountNeverHasAllPlaces) {
    Turns turns(4);
    int greedy = 0, others = 0;
    for (int i = 0; i < 10; ++i) turns.Wait({"here", "greedy"}, [&] { ++greedy; });
    for (int i = 0; i < 10; ++i) turns.Wait({"here", "other " + std::to_string(i)}, [&] { ++others; });
    EXPECT_EQ(greedy, 2);
    EXPECT_EQ(others, 2);
    turns.End({"here", "greedy"});
    EXPECT_EQ(greedy + others, 5);
}

TEST_F(TurnsTest, NobodyWaitsForEver) {
    for (int i = 0; i < 3; ++i) Ask("here", "patient");
    for (int i = 0; i < 3000; ++i) {
        Ask("address " + std::to_string(i), "new");
        Next();
    }
    const auto isPatient = [](const Asker& asker) { return asker.account == "patient"; };
    EXPECT_EQ(std::count_if(begun.begin(), begun.end(), isPatient), 3);
}

}  // namespace
}  // namespace cloud
