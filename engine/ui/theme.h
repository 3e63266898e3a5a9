// The colours, letters and states that ready-made pieces of the interface are painted with.
#pragma once

#include <optional>

#include "engine/ui/control.h"

namespace engine {

// Sizes of letters: size, height of a line, weight.
namespace type {
inline constexpr TextStyle Caption{12, 15, 500};
inline constexpr TextStyle Small{12.5f, 17, 400};
inline constexpr TextStyle Body{14, 20, 400};
inline constexpr TextStyle Strong{14, 20, 700};
inline constexpr TextStyle Lead{15, 22, 400};
inline constexpr TextStyle PanelTitle{20, 26, 800};
inline constexpr TextStyle Total{22, 30, 800};
inline constexpr TextStyle Price{26, 32, 700};
inline constexpr TextStyle PageTitle{30, 36, 800};
inline constexpr TextStyle Percent{52, 60, 800};
}  // namespace type

// How a control looks in each of its states.
struct ControlLook {
    StateColors fill;
    std::optional<StateColors> content, outline;
    BoxLook box;
    float selectedOutline = 2;
};

struct Theme {
    Color ink, secondary, medium, mediumAlt, mediumLight, light, white;
    Color scene, active, activeLight, error, primary, primaryHover, dark;
    Color line, fieldLine, scrim;

    // An edition puts its own colours here before it builds its interface.
    static Theme& Current();

    ControlLook Primary() const;  // does what the page is for
    ControlLook Secondary() const;
    ControlLook Scene() const;   // the blue one
    ControlLook Quiet() const;   // of bars and menus: nothing but a square under the pointer
    ControlLook Option() const;  // in a pale frame, chosen or not
    ControlLook Tile() const;    // the same, without a change of its texts
    BoxLook Card() const { return {14, 1, line}; }
    BoxLook Floating() const { return {14, 0, {}, 0, Shadow::Floating}; }
    BoxLook Popup() const { return {20, 0, {}, 0, Shadow::Popup}; }
};

}  // namespace engine
