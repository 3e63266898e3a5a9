#include "engine/input/input.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace engine {
namespace {

using Kind = PointerEvent::Kind;
using Phase = Touch::Phase;

class InputTest : public testing::Test {
protected:
    InputTest() { Input::Reset(); }

    static void Mouse(Kind kind, int button, Vector2 position = {}) {
        Input::Receive(PointerEvent{kind, PointerEvent::Tool::Mouse, 0, button, position});
    }
    static void Finger(Kind kind, int id, Vector2 position) {
        Input::Receive(PointerEvent{kind, PointerEvent::Tool::Touch, id, 0, position});
    }
    // The touches of the next frame: number and phase.
    static std::vector<std::pair<int, Phase>> Next() {
        Input::Sample();
        std::vector<std::pair<int, Phase>> seen;
        for (const Touch& touch : Input::Touches()) seen.emplace_back(touch.id, touch.phase);
        return seen;
    }
    using Seen = std::vector<std::pair<int, Phase>>;
};

TEST_F(InputTest, ATouchGoesThroughItsPhasesOneAFrame) {
    Finger(Kind::Down, 40, {10, 10});
    Finger(Kind::Move, 40, {12, 10});
    Finger(Kind::Up, 40, {12, 14});
    EXPECT_EQ(Next(), Seen({{0, Phase::Began}}));
    EXPECT_EQ(Input::Touches()[0].position, (Vector2{10, 10})) << "on what it has pressed";
    EXPECT_EQ(Next(), Seen({{0, Phase::Ended}}));
    EXPECT_EQ(Input::Touches()[0].movement, (Vector2{2, 4}));
    EXPECT_EQ(Next(), Seen());
}

// In a slow frame, that is.
TEST_F(InputTest, WhatIsHeardOfAtOnceIsStillSeenStepByStep) {
    Finger(Kind::Down, 1, {10, 10});
    Finger(Kind::Move, 1, {20, 10});
    Finger(Kind::Move, 1, {50, 10});
    Finger(Kind::Up, 1, {50, 10});
    EXPECT_EQ(Next(), Seen({{0, Phase::Began}}));
    EXPECT_EQ(Next(), Seen({{0, Phase::Moved}}));
    EXPECT_EQ(Input::Touches()[0].movement, (Vector2{40, 0}));
    EXPECT_EQ(Next(), Seen({{0, Phase::Ended}}));

    for (int tap = 0; tap < 2; ++tap) {
        Finger(Kind::Down, 1, {10, 10});
        Finger(Kind::Up, 1, {10, 10});
    }
    for (int tap = 0; tap < 2; ++tap) {
        EXPECT_EQ(Next(), Seen({{0, Phase::Began}}));
        EXPECT_EQ(Next(), Seen({{0, Phase::Ended}}));
    }

    Finger(Kind::Down, 1, {10, 10});
    Finger(Kind::Move, 1, {50, 10});
    Finger(Kind::Down, 2, {90, 10});
    Finger(Kind::Up, 2, {90, 10});
    Finger(Kind::Up, 1, {50, 10});
    EXPECT_EQ(Next(), Seen({{0, Phase::Began}}));
    EXPECT_EQ(Next(), Seen({{0, Phase::Moved}})) << "it drags before the other one comes";
    EXPECT_EQ(Next(), Seen({{0, Phase::Stationary}, {1, Phase::Began}}));
    EXPECT_EQ(Next(), Seen({{0, Phase::Ended}, {1, Phase::Ended}}));
}

TEST_F(InputTest, ATouchIsAsLongAsTheHandMadeItHoweverLateItIsHeardOf) {
    const auto finger = [](Kind kind, double time) {
        Input::Receive(PointerEvent{kind, PointerEvent::Tool::Touch, 1, 0, {}, time});
    };
    finger(Kind::Down, 7);
    finger(Kind::Up, 7.25);
    Next();
    EXPECT_EQ(Input::Touches()[0].beganTime, 7);
    Next();
    EXPECT_EQ(Input::Touches()[0].seconds, 0.25);
}

TEST_F(InputTest, TheLeftButtonIsAFingerAndTheRightOneTwo) {
    Mouse(Kind::Down, 0);
    EXPECT_EQ(Next(), Seen({{0, Phase::Began}}));
    Mouse(Kind::Down, 2);
    EXPECT_EQ(Next(), Seen({{0, Phase::Stationary}, {1, Phase::Began}}));
    Mouse(Kind::Up, 2);
    EXPECT_EQ(Next(), Seen({{0, Phase::Stationary}, {1, Phase::Ended}}));
    Mouse(Kind::Up, 0);
    EXPECT_EQ(Next(), Seen({{0, Phase::Ended}}));

    Mouse(Kind::Down, 2);
    EXPECT_EQ(Next(), Seen({{0, Phase::Began}, {1, Phase::Began}}));
    Mouse(Kind::Move, 0, {5, 5});
    EXPECT_EQ(Next(), Seen({{0, Phase::Moved}, {1, Phase::Moved}}));
    Mouse(Kind::Up, 2, {5, 5});
    EXPECT_EQ(Next(), Seen({{0, Phase::Ended}, {1, Phase::Ended}}));
}

TEST_F(InputTest, TheMiddleButtonIsAKeyThatIsNeverPressedAndLetGoInOneFrame) {
    Mouse(Kind::Down, 1);
    Mouse(Kind::Up, 1);
    EXPECT_EQ(Next(), Seen());
    EXPECT_TRUE(Input::WasPressed("MouseMiddle") && Input::IsHeld("MouseMiddle"));
    Next();
    EXPECT_FALSE(Input::IsHeld("MouseMiddle"));
}

TEST_F(InputTest, FingersAndWheelPinch) {
    Finger(Kind::Down, 1, {100, 100});
    Finger(Kind::Down, 2, {200, 100});
    Next();
    Finger(Kind::Move, 2, {250, 100});
    Next();
    EXPECT_FLOAT_EQ(Input::Pinch(), 1.5f);
    Finger(Kind::Cancel, 1, {100, 100});
    Finger(Kind::Up, 2, {250, 100});
    EXPECT_EQ(Next(), Seen({{0, Phase::Cancelled}, {1, Phase::Ended}}));
    Next();
    EXPECT_FLOAT_EQ(Input::Pinch(), 1);
    Input::Receive(WheelEvent{{}, 2, true});
    Next();
    EXPECT_GT(Input::Pinch(), 1);
    EXPECT_EQ(Input::Wheel(), 0) << "it never scrolls";
}

TEST_F(InputTest, AFieldKeepsItsKeysForItself) {
    const auto key = [](const char* code, bool down, bool typing) {
        Input::Receive(KeyEvent{code, down, typing});
    };
    key("KeyZ", true, true);
    Next();
    EXPECT_FALSE(Input::WasPressed("KeyZ") || Input::IsHeld("KeyZ"));
    key("KeyZ", false, true);

    // Pressed and let go between two frames: it still arrives as a held and a pressed key.
    key("KeyZ", true, false);
    key("KeyZ", true, false);
    key("KeyZ", false, false);
    Next();
    EXPECT_TRUE(Input::IsHeld("KeyZ") && Input::WasPressed("KeyZ"));
    Next();
    EXPECT_FALSE(Input::IsHeld("KeyZ") || Input::WasPressed("KeyZ"));
}

}  // namespace
}  // namespace engine
