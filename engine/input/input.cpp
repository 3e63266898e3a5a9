/*
 * Turns the host's events into what can be asked during one frame: touches, keys, wheel and
 * element events. Receive() only queues. Sample() drops what lasted one frame, then hands the
 * events in order to the Take() overloads until one returns false; that event and all behind it
 * stay for the next Sample(). So a quick press and release fall into two frames and both can be
 * seen. Fingers and the left and right mouse buttons share one list of touches.
 */
#include "engine/input/input.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/time/clock.h"

namespace engine {
namespace {

constexpr float PINCH_OF_A_TURN = 1.1f;

template <class List>
bool Has(const List& list, std::string_view key) {
    return std::find(list.begin(), list.end(), key) != list.end();
}

}  // namespace

Touch* Input::Find(int id) {
    const auto found =
        std::find_if(touches.begin(), touches.end(), [id](const Touch& one) { return one.id == id; });
    return found == touches.end() ? nullptr : &*found;
}

Vector2 Input::PointerPosition() {
    return touches.empty() ? pointer : touches.front().position;
}

std::optional<Vector2> Input::HoverPosition() {
    if (byMouse) return pointer;
    if (touches.empty() || touches.front().IsOver()) return {};
    return touches.front().position;
}

float Input::Pinch() {
    if (touches.size() != 2) return wheelPinch;
    const Vector2 now = touches[1].position - touches[0].position;
    // Takes both movements back to get the distance before this frame: touches at x = 100 and 300,
    // the second moved by 50, give 200 / 150, a factor of about 1.33.
    const float before = (now - touches[1].movement + touches[0].movement).Length();
    return before > 0 && now.Length() > 0 ? now.Length() / before : 1;
}

int Input::Steps() {
    constexpr double QUICK_FRAME = 1.0 / 60;
    constexpr int MOST = 20;
    double seconds = Frame::RealDelta();
    // Events that had to wait can cover more time than the frame, and then that time counts. 0.05
    // seconds make 3 steps; 0.5 would make 30 and are cut to 20.
    for (const Touch& touch : touches) seconds = std::max(seconds, touch.movedFor);
    return std::clamp(static_cast<int>(std::lround(seconds / QUICK_FRAME)), 1, MOST);
}

bool Input::IsHeld(std::string_view key) {
    return Has(held, key);
}
bool Input::WasPressed(std::string_view key) {
    return Has(pressed, key);
}
bool Input::Use(std::string_view key) {
    // Whoever asks first gets the key: WasPressed() is false from then on, while IsHeld() doesn't
    // change.
    return std::erase(pressed, key) > 0;
}

void Input::Reset() {
    waiting.clear();
    touches.clear();
    elementEvents.clear();
    held.clear();
    pressed.clear();
    // A finger that is still down becomes unknown by this, and TakeFinger() ignores its later
    // moves and release.
    fingers.clear();
    pointer = {};
    byMouse = false;
    wheel = 0;
    wheelPinch = 1;
}

void Input::Receive(HostEvent event) {
    waiting.push_back(std::move(event));
}

// What follows waits for the next frame: in a slow one a finger would be gone from what it has pressed.
static bool HasBegunNow(const Touch& touch) {
    return touch.phase == Touch::Phase::Began;
}

// So do the next press and release: a drag would be over before anybody had seen it move. A tap goes on at
// once, however the finger trembles.
static bool HasDraggedNow(const Touch& touch) {
    // A slip of 6 units is a drag in the scene but still a tap on the interface. Going back to the
    // start doesn't undo it, as strayed keeps the greatest distance.
    constexpr float IN_SCENE = 4, ON_INTERFACE = 8;  // units that a tap may slip there
    return touch.phase == Touch::Phase::Moved &&
           touch.strayed > (touch.onInterface ? ON_INTERFACE : IN_SCENE);
}

void Input::Sample() {
    std::erase_if(touches, [](const Touch& touch) { return touch.IsOver(); });
    for (Touch& touch : touches) {
        touch.phase = Touch::Phase::Stationary;
        touch.movement = {};
        touch.movedFor = 0;
    }
    pressed.clear();
    elementEvents.clear();
    wheel = 0;
    wheelPinch = 1;

    size_t taken = 0;
    // A Take() that returns false must have changed nothing, because it gets the same event again.
    const auto take = [](const auto& event) { return Take(event); };
    while (taken < waiting.size() && std::visit(take, waiting[taken])) ++taken;
    waiting.erase(waiting.begin(), waiting.begin() + static_cast<std::ptrdiff_t>(taken));
}

// --- Pointers ---

bool Input::Take(const PointerEvent& event) {
    const auto isThereAny = [](auto which) { return std::any_of(touches.begin(), touches.end(), which); };
    // What was done to elements comes after the pointers within a frame.
    const bool mustWait = !elementEvents.empty() || isThereAny(HasDraggedNow);
    if (event.kind != PointerEvent::Kind::Move && mustWait) return false;
    // Two quick taps aren't two fingers.
    const bool isDown = event.kind == PointerEvent::Kind::Down;
    // The old touch stays in the list until the next Sample(), and Pinch() would count it as a
    // second finger.
    if (isDown && isThereAny([](const Touch& touch) { return touch.IsOver(); })) return false;
    const bool isMouse = event.tool == PointerEvent::Tool::Mouse;
    if (!(isMouse ? TakeMouse(event) : TakeFinger(event))) return false;
    byMouse = isMouse;
    pointer = event.position;
    return true;
}

// The right button puts down two touches at one place, or just the second when the left one
// already holds touch 0. fromRightButton tells which release ends them: a left press during a
// right one adds no touch, and its release ends none.
bool Input::TakeMouse(const PointerEvent& event) {
    const bool right = event.button == 2;
    if (event.kind == PointerEvent::Kind::Move) {
        if (std::any_of(touches.begin(), touches.end(), HasBegunNow)) return false;
        for (Touch& touch : touches) Move(touch, event);
        return true;
    }
    if (event.button == 1)
        return Take(KeyEvent{"MouseMiddle", event.kind == PointerEvent::Kind::Down, false});
    if (event.kind == PointerEvent::Kind::Down) {
        if (!Find(0)) Begin(0, event).fromRightButton = right;
        if (right && !Find(1)) Begin(1, event).fromRightButton = true;
        return true;
    }
    const auto ends = [right](const Touch& touch) {
        return touch.fromRightButton == right && !touch.IsOver();
    };
    // Checked before the loop below changes a touch, so that a refused release leaves them all as
    // they were.
    for (const Touch& touch : touches) {
        if (ends(touch) && HasBegunNow(touch)) return false;
    }
    for (Touch& touch : touches) {
        if (!ends(touch)) continue;
        // Move() must come before the new phase, since it ignores touches that are over.
        Move(touch, event);
        touch.phase =
            event.kind == PointerEvent::Kind::Cancel ? Touch::Phase::Cancelled : Touch::Phase::Ended;
    }
    return true;
}

bool Input::TakeFinger(const PointerEvent& event) {
    const auto finger = std::find_if(fingers.begin(), fingers.end(),
                                     [&event](const auto& known) { return known.first == event.id; });
    if (event.kind == PointerEvent::Kind::Down) {
        if (finger != fingers.end()) return true;
        int id = 0;
        while (Find(id)) ++id;
        fingers.emplace_back(event.id, id);
        Begin(id, event);
        return true;
    }
    Touch* touch = finger == fingers.end() ? nullptr : Find(finger->second);
    // The event of an unknown finger is used up, not refused: returning false would block the
    // queue for good.
    if (!touch) return true;
    if (HasBegunNow(*touch)) return false;
    Move(*touch, event);
    if (event.kind == PointerEvent::Kind::Move) return true;
    touch->phase = event.kind == PointerEvent::Kind::Cancel ? Touch::Phase::Cancelled : Touch::Phase::Ended;
    fingers.erase(finger);
    return true;
}

static double TimeOf(const PointerEvent& event) {
    return event.time.value_or(Frame::Began());
}

Touch& Input::Begin(int id, const PointerEvent& event) {
    Touch touch;
    for (Touch& other : touches) {
        if (!other.IsOver()) other.wasAlone = touch.wasAlone = false;
    }
    touch.id = id;
    touch.position = touch.beganAt = event.position;
    touch.beganTime = TimeOf(event);
    return touches.emplace_back(touch);
}

void Input::Move(Touch& touch, const PointerEvent& event) {
    if (touch.IsOver()) return;
    touch.movement += event.position - touch.position;
    touch.position = event.position;
    touch.strayed = std::max(touch.strayed, Vector2::Distance(touch.position, touch.beganAt));
    const double seconds = TimeOf(event) - touch.beganTime;
    // std::exchange stores the new time and returns the old one, so only the part since the last
    // event is added: events 0.010 and 0.018 seconds after the start add 0.010 and 0.008.
    touch.movedFor += seconds - std::exchange(touch.seconds, seconds);
    if (touch.phase != Touch::Phase::Began && !(touch.movement == Vector2{}))
        touch.phase = Touch::Phase::Moved;
}

// --- Wheel, keys, elements ---

bool Input::Take(const WheelEvent& event) {
    wheelAt = event.position;
    if (!event.pinch) wheel += event.turns;
    // Factors multiply, so two single turns give 1.21 just like one event of 2, and a turn back
    // gives about 0.91.
    wheelPinch *= std::pow(PINCH_OF_A_TURN, event.turns);
    return true;
}

// A release waits while its press is new in this frame, so even the shortest press is held for
// one. Typing keeps out a press but not a release, so a key that was down before a field got the
// focus doesn't stay held.
bool Input::Take(const KeyEvent& event) {
    if (!event.down) {
        if (Has(pressed, event.code)) return false;
        std::erase(held, event.code);
    } else if (!event.typing && !Has(held, event.code)) {
        held.push_back(event.code);
        pressed.push_back(event.code);
    }
    return true;
}

bool Input::Take(const ElementEvent& event) {
    elementEvents.push_back(event);
    return true;
}

}  // namespace engine
