// The colours, letters and states that ready-made pieces of the interface are painted with.
#pragma once

#include <optional>

#include "engine/ui/control.h"
#include "engine/ui/label.h"

namespace engine {

// Letters: size, height of a line, weight, and the level of those for titles. People who can't see the screen
// find their way by these.
namespace type {
inline constexpr TextStyle Caption{12, 15, 500};
inline constexpr TextStyle Small{12.5f, 17, 400};
inline constexpr TextStyle Body{14, 20, 400};
inline constexpr TextStyle Strong{14, 20, 700};
inline constexpr TextStyle Lead{15, 22, 400};
inline constexpr TextStyle SectionTitle{14, 20, 700, 3};
inline constexpr TextStyle PanelTitle{20, 26, 800, 2};
inline constexpr TextStyle Total{22, 30, 800};
inline constexpr TextStyle Price{26, 32, 700};
inline constexpr TextStyle PageTitle{30, 36, 800, 1};
inline constexpr TextStyle Percent{52, 60, 800};
}  // namespace type

// How a control looks in each of its states.
struct ControlLook {
    BoxLook box;
    StateColors fill;
    std::optional<StateColors> content, outline;

    void ApplyTo(Control& control, Image& image) const;
};

struct Theme {
    Color ink = Hex("18222F"), secondary = Hex("465365"), medium = Hex("647080"), mediumAlt = Hex("848F9C"),
          mediumLight = Hex("DFE0DC"), light = Hex("F5F5F2"), white = Hex("FFFFFF"), dark = Hex("0D1520");
    Color primary = Hex("1F2F4B"), primaryHover = Hex("2C4064");
    Color scene = Hex("1463E6"), sceneHover = Hex("0F56CC");    // what is touched or measured in the scene
    Color active = Hex("1250C0"), activeLight = Hex("EAF1FD");  // what is chosen in panels and bars
    Color error = Hex("BF2B20");
    Color line = medium.WithAlpha(0.24f), fieldLine = medium.WithAlpha(0.72f), scrim = dark.WithAlpha(0.56f);

    // An edition puts its own colours here before it builds its interface.
    static Theme& Current();

    ControlLook Primary() const;  // what the page is for
    ControlLook Secondary() const;
    ControlLook Scene() const;   // as the first, in blue
    ControlLook Quiet() const;   // of bars and menus: a square under the pointer, no more
    ControlLook OnDark() const;  // the same on dark ground
    ControlLook Option() const;  // in a pale frame; a blue one when chosen
    ControlLook Tile() const;    // the same, but only the frame changes
    ControlLook Field() const;

    BoxLook Card() const { return {14, 1, line}; }
    static BoxLook Floating() { return {14, 0, Color::Clear(), 0, Shadow::Floating}; }
    static BoxLook Popup() { return {20, 0, Color::Clear(), 0, Shadow::Popup}; }

private:
    static Color Hex(const char* rgb) { return *Color::FromHex(rgb); }
};

}  // namespace engine
