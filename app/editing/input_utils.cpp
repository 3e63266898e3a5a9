/*
 * Answers the editor's questions about the touches of the current frame: where the pointer is, how
 * far it moved, and whether one or two fingers press or lift. The questions about presses and
 * about the distance of two fingers go through LastOf(), so any other number of fingers makes them
 * false or 0. Everything is read from the engine anew at each call; only the start time in IsTap()
 * outlives a frame.
 */
#include "app/editing/input_utils.h"

#include "engine/host.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/interface.h"

namespace app {

using engine::Input;
using engine::Touch;
using engine::Vector2;

static constexpr float TAP_MOVEMENT = 1;
static constexpr double TAP_SECONDS = 1;
static constexpr Vector2 BESIDE_FINGER{-35, 35};

// The last of so many fingers, or null when there are more or fewer.
static const Touch* LastOf(size_t count) {
    const auto touches = Input::Touches();
    return touches.size() == count ? &touches.back() : nullptr;
}

bool InputUtils::isMobile() {
    return engine::Host::Current().device.IsHandheld();
}

Vector2 InputUtils::position() {
    return Input::PointerPosition();
}

Vector2 InputUtils::positionOnDrag() {
    // With fingers as the main pointer, (100, 100) becomes (65, 135); a mouse position stays as it
    // is.
    return position() + (isMobile() ? BESIDE_FINGER : Vector2{});
}

Vector2 InputUtils::movement() {
    const auto touches = Input::Touches();
    Vector2 sum;
    for (const Touch& touch : touches) sum += touch.movement;
    // The mean: one finger that moves by 4 beside one that rests gives 2. Without fingers nothing
    // is divided, as the count would be 0.
    return touches.empty() ? sum : sum / static_cast<float>(touches.size());
}

bool InputUtils::isPressDown() {
    const Touch* touch = LastOf(1);
    if (!touch) return false;
    // A quick tap away from the interface is true in two frames, when the finger goes down and
    // when it is lifted.
    return IsTap() && (touch->phase == Touch::Phase::Began || !engine::Interface::IsPointerOver());
}

// Also remembers when the finger went down.
bool InputUtils::IsTap() {
    static double beganAt = 0;
    const Touch& touch = Input::Touches().front();
    if (touch.phase == Touch::Phase::Began) {
        beganAt = engine::Frame::Time();
        return true;
    }
    // Time runs from the last start that isPressDown() was asked about, so it has to be asked in
    // the frame a finger goes down. Lifted after 0.4 s it can be a tap, after 1.2 s it can't.
    return touch.phase == Touch::Phase::Ended && engine::Frame::Time() - beganAt < TAP_SECONDS &&
           Vector2::Distance(touch.position, touch.beganAt) < TAP_MOVEMENT;
}

bool InputUtils::isPressUp() {
    const Touch* touch = LastOf(1);
    return touch && touch->IsOver();
}

bool InputUtils::isPressDownRight() {
    const Touch* second = LastOf(2);
    // Holds in every frame in which the second finger rests, but not while it moves.
    return second && (second->phase == Touch::Phase::Began || second->phase == Touch::Phase::Stationary);
}

bool InputUtils::isPressUpRight() {
    const Touch* second = LastOf(2);
    return second && second->IsOver();
}

float InputUtils::twoFingerDistance() {
    const Touch* second = LastOf(2);
    return second ? Vector2::Distance(second->position, Input::Touches().front().position) : 0;
}

bool InputUtils::IsPointerOverGameObject() {
    const auto touches = Input::Touches();
    return !touches.empty() && touches.front().onInterface;
}

bool InputUtils::IsPointerOverInterface() {
    return engine::Interface::IsPointerOver();
}

}  // namespace app
