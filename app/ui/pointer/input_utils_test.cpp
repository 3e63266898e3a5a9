/*
 * Checks the static questions of InputUtils in a headless application. Each test sends pointer
 * events through Do(), which lets frames pass after every one, and then compares what the
 * questions answer. Answers() joins five yes/no questions into one string, so an answer too many
 * fails a test just like a missing one.
 */
#include "app/ui/pointer/input_utils.h"

#include <gtest/gtest.h>

#include "engine/ui/build.h"
#include "headless/application.h"

namespace app {
namespace {

using Kind = engine::PointerEvent::Kind;
using Tool = engine::PointerEvent::Tool;
using engine::Vector2;

class InputUtilsTest : public testing::Test {
protected:
    void Do(Kind kind, Vector2 position, int finger = 1, Tool tool = Tool::Touch) {
        application.engine.Receive(engine::PointerEvent{kind, tool, finger, 0, position});
        application.Frames();
    }
    // Always in this order and with a blank after each word; nothing at all gives an empty string.
    static std::string Answers() {
        std::string answers;
        if (InputUtils::isPressDown()) answers += "down ";
        if (InputUtils::isHoldDown()) answers += "hold ";
        if (InputUtils::isPressUp()) answers += "up ";
        if (InputUtils::isPressDownRight()) answers += "right ";
        if (InputUtils::isPressUpRight()) answers += "rightUp ";
        return answers;
    }

    headless::Application application;
};

// A short still tap reports "down" once more at its release. 0.3 seconds and 0.5 units still
// count; 1.1 seconds are too long, and a way of 1 is already too far.
TEST_F(InputUtilsTest, AShortStillTapIsPressedTwice) {
    struct Case {
        double seconds;
        float way;
        const char* atTheEnd;
    };
    for (const auto& [seconds, way, atTheEnd] :
         {Case{0.3, 0.5f, "down up "}, {1.1, 0.5f, "up "}, {0.3, 1, "up "}}) {
        Do(Kind::Down, {100, 100});
        EXPECT_EQ(Answers(), "down ");
        application.Seconds(seconds);
        EXPECT_EQ(Answers(), "hold ");
        // The slip comes with the release itself, no Move goes before it.
        Do(Kind::Up, {100 + way, 100});
        // Whoever asks first changes nothing for the others.
        EXPECT_EQ(Answers() + Answers(), std::string(atTheEnd) + atTheEnd);
        // What the release has answered is gone after further frames.
        application.Frames();
        EXPECT_EQ(Answers(), "");
    }
}

TEST_F(InputUtilsTest, TwoFingersAreNoSingleOne) {
    Do(Kind::Down, {100, 100});
    Do(Kind::Down, {130, 140}, 2);
    EXPECT_EQ(Answers(), "right ");
    // The fingers are 30 and 40 apart, so the distance is the root of 900 + 1600.
    EXPECT_EQ(InputUtils::twoFingerDistance(), 50);
    Do(Kind::Up, {130, 140}, 2);
    EXPECT_EQ(Answers(), "rightUp ");
}

TEST_F(InputUtilsTest, OnlyAFingerHidesWhatItCarries) {
    Do(Kind::Down, {100, 100}, 0, Tool::Mouse);
    EXPECT_EQ(InputUtils::positionOnDrag(), (Vector2{100, 100}));
    Do(Kind::Up, {100, 100}, 0, Tool::Mouse);
    Do(Kind::Down, {100, 100});
    // 35 off the finger on both axes, while position() stays exact.
    EXPECT_EQ(InputUtils::positionOnDrag(), (Vector2{65, 135}));
    EXPECT_EQ(InputUtils::position(), (Vector2{100, 100}));
}

TEST_F(InputUtilsTest, TellsWhetherThePointerIsOnTheInterface) {
    auto& canvas = engine::Canvas::Make("Bars");
    // Covers x from 0 to 200: 100 is on it, 400 beside it.
    engine::build::Element(canvas, "Panel").Dock(engine::Align::Left, 200).Box(engine::Color::White());
    Do(Kind::Move, {100, 100}, 0, Tool::Mouse);
    EXPECT_TRUE(InputUtils::IsPointerOverInterface()) << "what a mouse carries needs no button";
    EXPECT_FALSE(InputUtils::IsAnyTouchOverInterface());
    Do(Kind::Down, {400, 100});
    EXPECT_FALSE(InputUtils::IsPointerOverInterface() || InputUtils::IsAnyTouchOverInterface());
    Do(Kind::Down, {100, 100}, 2);
    // The pointer is still the first finger, at 400; only the question about any touch sees the
    // second.
    EXPECT_FALSE(InputUtils::IsPointerOverInterface());
    EXPECT_TRUE(InputUtils::IsAnyTouchOverInterface());
    Do(Kind::Move, {100, 300});
    EXPECT_TRUE(InputUtils::IsPointerOverInterface());
    EXPECT_FALSE(InputUtils::IsPointerOverGameObject()) << "it began in the scene";
}

}  // namespace
}  // namespace app
