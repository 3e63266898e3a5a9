/*
 * Answers questions about the current frame from the engine's list of touches, keeping nothing
 * between calls. The questions about one finger or two go through LastOf, which gives null for any
 * other number, so a second finger ends what one finger was doing. Whether something lies on the
 * interface is judged either by where a touch began or by where it is now, and the methods differ
 * in this.
 */
#include "app/ui/pointer/input_utils.h"

#include <algorithm>

#include "engine/graphics/camera.h"
#include "engine/host.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"

namespace app {

using engine::Input;
using engine::Touch;
using engine::Vector2;

static constexpr float TAP_MOVEMENT = 1;
static constexpr double TAP_SECONDS = 1;
static constexpr float PICK_MOVEMENT = 4;  // fingers tremble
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
    // A finger at (200, 300) carries its object at (165, 335); with a mouse, or no touch, it stays
    // at the pointer.
    const bool isFree = Input::Touches().empty() || Input::IsByMouse();
    return isFree ? position() : position() + BESIDE_FINGER;
}

engine::Ray InputUtils::RayThrough(Vector2 position) {
    return engine::Camera::Main()->ScreenPointToRay(position);
}

// The mean of the movements, not the movement of a mean position. Fingers going 3 left and 3 right
// give 0, so a pinch doesn't shift anything. Without fingers the sum is returned undivided.
Vector2 InputUtils::movement() {
    const auto touches = Input::Touches();
    Vector2 sum;
    for (const Touch& touch : touches) sum += touch.movement;
    return touches.empty() ? sum : sum / static_cast<float>(touches.size());
}

// --- One finger ---

bool InputUtils::isPressDown() {
    const Touch* touch = LastOf(1);
    // Covers two answers: false without exactly one finger, true in the frame in which it began.
    if (!touch || touch->phase == Touch::Phase::Began) return touch;
    // A short tap thus counts twice, as it begins and as it ends: lifted after 0.4 seconds and a
    // movement of 0.5 it answers true again, after 1.2 seconds it doesn't.
    return touch->phase == Touch::Phase::Ended && touch->strayed < TAP_MOVEMENT &&
           touch->seconds < TAP_SECONDS && !engine::Interface::IsPointerOver();
}

bool InputUtils::isHoldDown() {
    // Leaves out the first frame, which belongs to isPressDown, and the end, which belongs to
    // isPressUp.
    const Touch* touch = LastOf(1);
    return touch && !touch->IsOver() && touch->phase != Touch::Phase::Began;
}

bool InputUtils::isPressUp() {
    const Touch* touch = LastOf(1);
    return touch && touch->IsOver();
}

bool InputUtils::IsTapOnScene() {
    // Has no time limit and allows a movement of up to 4, more than isPressDown does. The
    // interface is asked about twice: where the finger went down and where the pointer is now.
    const Touch* touch = LastOf(1);
    return touch && touch->phase == Touch::Phase::Ended && touch->wasAlone && !touch->onInterface &&
           touch->strayed <= PICK_MOVEMENT && !IsPointerOverInterface();
}

bool InputUtils::IsPressWithoutPointer() {
    return Input::Touches().empty();
}

// --- Two ---

bool InputUtils::isPressDownRight() {
    const Touch* second = LastOf(2);
    // True for as long as the second finger rests, not just once; while it moves the answer is
    // false.
    return second && (second->phase == Touch::Phase::Began || second->phase == Touch::Phase::Stationary);
}

bool InputUtils::isPressUpRight() {
    const Touch* second = LastOf(2);
    // Looks at the last finger alone: lifting the first of the two doesn't count.
    return second && second->IsOver();
}

float InputUtils::twoFingerDistance() {
    const Touch* second = LastOf(2);
    return second ? Vector2::Distance(second->position, Input::Touches().front().position) : 0;
}

// --- The interface ---

bool InputUtils::IsPointerOverGameObject() {
    // Without touches this is false, while IsPointerOverInterface may still be true for a pointer
    // that presses nothing.
    const auto touches = Input::Touches();
    return !touches.empty() && touches.front().onInterface;
}

bool InputUtils::IsPointerOverInterface() {
    return engine::Interface::IsPointerOver();
}

bool InputUtils::IsAnyTouchOverInterface() {
    const auto touches = Input::Touches();
    // Goes by where the fingers are now, not where they began; without fingers it is false.
    return std::any_of(touches.begin(), touches.end(),
                       [](const Touch& touch) { return engine::Interface::IsPointerOver(touch.position); });
}

}  // namespace app
