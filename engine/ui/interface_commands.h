// What Display::ShowInterface() is told. web/src/interface/commands.ts has the same words; its build compares
// them.
#pragma once

#include <cstdint>

namespace engine {

// Each command is one of these words, the element's number and what stands beside it. Numbers are 32-bit,
// positions are in interface units from the lower left corner of the parent, colours 0xRRGGBBAA, times in
// seconds. An element exists from its first Place to its Remove; one aspect that isn't mentioned stays as it
// was.
enum class InterfaceCommand : uint32_t {
    Remove = 1,    // it alone: those below it are named by themselves
    Place = 2,     // parent (0: the page), x, y, width, height, pivot x, y, scale x, y, rotation, masks
    Children = 3,  // count, then their numbers in the order of drawing
    Canvas =
        4,  // order; in the scene: 1, then 16 numbers: matrix from its plane to the screen, column by column
    Group = 5,  // opacity, modal
    Box = 6,  // colour, fade, radius, outline width, outline colour, gap, shadow, fill, arc: thickness, from,
              // sweep
    Picture = 7,   // texture (0: none), keeps aspect, x, y, width, height in pixels, border: left, bottom,
                   // right, top
    Icon = 8,      // name, filled, colour, fade
    Text = 9,      // marked text, size, line height, weight, align (0 to 8), overflow, colour, fade
    Control = 10,  // kind, name, enabled, catches; then as the kind needs
    Focus = 11,    // moves the keyboard focus there; element 0: nowhere
    Texture = 12,  // its number, encoded (PNG, JPEG) or not, width, height, array of bytes
    DropTexture = 13,
};

// Kinds of Control and what follows.
enum class ControlKind : uint32_t {
    None = 0,      // not a control any more
    Button = 1,    // marked
    Toggle = 2,    // Toggle::Kind, on
    Slider = 3,    // value, min, max, step
    Field = 4,     // InputField::Kind, text, placeholder, refused, limit, size, line height, weight, colour,
                   // placeholder colour, padding: left, right, top, bottom
    Dropdown = 5,  // value, count, options
};

// Switches within a marked text. No text that people type contains them.
namespace mark {
inline constexpr char BOLD = '\x01', BOLD_END = '\x02';
inline constexpr char STRUCK = '\x03', STRUCK_END = '\x04';
inline constexpr char UNDERLINED = '\x05', UNDERLINED_END = '\x06';
inline constexpr char LINK = '\x0E', LINK_TEXT = '\x0F',
                      LINK_END = '\x10';  // LINK name LINK_TEXT text LINK_END
}  // namespace mark

}  // namespace engine
