/*
 * Fills a small crowd to its limits and checks who is sent away, and in which order. Each guest's
 * leave callback writes its name into left, while the guest itself lives on in the fixture, as a
 * connection might for a moment.
 */
#include "cloud/crowd.h"

#include <gmock/gmock.h>

#include <memory>
#include <vector>

namespace cloud {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class CrowdTest : public testing::Test {
protected:
    Crowd::Guest& Enter(const std::string& address, const std::string& name) {
        guests.push_back(
            std::make_unique<Crowd::Guest>(crowd, address, [this, name] { left.push_back(name); }));
        return *guests.back();
    }

    // Four connections and 1000 bytes. Declared before the guests, because their destructors still
    // use it.
    Crowd crowd{{4, 1000}};
    std::vector<std::string> left;
    std::vector<std::unique_ptr<Crowd::Guest>> guests;
};

TEST_F(CrowdTest, TheAddressWithMostConnectionsGivesOneBack) {
    Enter("home", "upload").SetAsking(true);
    auto& busy = Enter("many", "busy");
    busy.SetAsking(true);
    auto& active = Enter("many", "active");
    Enter("many", "silent");
    EXPECT_THAT(left, IsEmpty());
    // Puts active behind silent. With the newcomer there are five, three of them from many: busy
    // is asking, so silent goes, and active after it.
    active.IsHeard();
    Enter("elsewhere", "newcomer");
    EXPECT_THAT(left, ElementsAre("silent"));
    Enter("abroad", "another");
    EXPECT_THAT(left, ElementsAre("silent", "active")) << "who asks for something stays longer";
    guests.clear();
    for (int i = 0; i < 4; ++i) Enter("home", "later");
    EXPECT_EQ(left.size(), 2u) << "those who have gone by themselves take no place";
}

TEST_F(CrowdTest, AmongAddressesWithEquallyManyWhoeverAsksForNothingLeaves) {
    Enter("a", "busy").SetAsking(true);
    for (const char* address : {"b", "c", "d"}) Enter(address, "silent at " + std::string(address));
    // All five addresses have one connection each. Busy has been silent for longest but is asking,
    // so the next in line leaves.
    Enter("e", "newcomer");
    EXPECT_THAT(left, ElementsAre("silent at b"));
}

TEST_F(CrowdTest, WhoeverLeavesMuchUntakenMakesRoomForOthers) {
    Enter("home", "download").Hold(300);
    Enter("many", "first").Hold(300);
    Enter("many", "second").Hold(300);
    auto& last = Enter("elsewhere", "last");
    // Makes exactly 1000, which is still within the limit.
    last.Hold(100);
    EXPECT_THAT(left, IsEmpty());
    // 1100 in all. The address many holds 600 of it, so its first guest leaves and 800 remain.
    last.Hold(200);
    EXPECT_THAT(left, ElementsAre("first"));
    last.Hold(0);
    // Now 600 and the 300 of second make 900. Were the 600 added to the earlier 300, the sum would
    // be 1200 and somebody would leave.
    guests[0]->Hold(600);
    EXPECT_EQ(left.size(), 1u);
}

}  // namespace
}  // namespace cloud
