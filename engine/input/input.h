// What people's hands do in this frame. A mouse does whatever a finger does: its left button is touch 0; its
// right button stands for two fingers, touches 0 and 1; its wheel for a pinch.
#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/input/host_events.h"

namespace engine {

struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };

    int id = 0;
    Phase phase = Phase::Began;
    Vector2 position;  // interface units from the lower left of the screen
    Vector2 movement;  // since the last frame
    Vector2 beganAt;
    double beganTime = 0;  // by the hand's clock, see PointerEvent: frames may come late
    double seconds = 0;    // from then to the latest news of it
    float strayed = 0;     // the farthest that it has been from where it began
    bool wasAlone = true;  // no other finger has come since then
    double movedFor = 0;   // seconds that the hand took for its movement; news of it may have come late
    bool fromRightButton = false;
    // The touch began on the interface, which keeps it until it ends: nothing in the scene may react to it.
    bool onInterface = false;

    bool IsOver() const { return phase == Phase::Ended || phase == Phase::Cancelled; }
};

class Input {
public:
    // In the order in which they began. An ended touch stays for its last frame.
    static std::span<const Touch> Touches() { return touches; }
    // Of the first touch, or else of the mouse.
    static Vector2 PointerPosition();
    static bool IsByMouse() { return byMouse; }  // the first touch, or whatever moved last
    // Turns of the wheel over the scene, away from the user positive.
    static float Wheel() { return wheel; }
    // How many times as far apart the fingers are as in the last frame; the wheel pinches too.
    static float Pinch();
    // As many quick frames would have shown what hands do in this one. For what follows them step by step.
    static int Steps();

    // Keys by their place: "KeyW", "Escape"; "MouseMiddle" is that button. Shortcuts by their letter:
    // "Control+z". Not while they type into a field.
    static bool IsHeld(std::string_view key);
    static bool WasPressed(std::string_view key);  // in this frame
    static bool Use(std::string_view key);         // the same, and nobody else is told of it any more

    // --- For the frame ---
    static void Reset();
    static void Receive(HostEvent event);
    static void Sample();

private:
    friend class Interface;
    friend class PointerTracker;

    // Each may say that its event has to wait for the next frame, and all after it then wait too: a press,
    // its drag and its release never share a frame, or whoever looks once a frame would miss them.
    static bool Take(const PointerEvent& event);
    static bool Take(const WheelEvent& event);
    static bool Take(const KeyEvent& event);
    static bool Take(const ElementEvent& event);
    static bool TakeMouse(const PointerEvent& event);
    static bool TakeFinger(const PointerEvent& event);

    static Touch* Find(int id);
    static Touch& Begin(int id, const PointerEvent& event);
    static void Move(Touch& touch, const PointerEvent& event);
    // Where a mouse or a finger is now; none after a finger has left.
    static std::optional<Vector2> HoverPosition();

    static inline std::vector<HostEvent> waiting;
    static inline std::vector<Touch> touches;
    static inline std::vector<ElementEvent> elementEvents;
    static inline std::vector<std::string> held, pressed;
    static inline std::vector<std::pair<int, int>> fingers;  // the host's number and ours
    static inline Vector2 pointer, wheelAt;
    static inline bool byMouse = false;
    static inline float wheel = 0, wheelPinch = 1;
};

}  // namespace engine
