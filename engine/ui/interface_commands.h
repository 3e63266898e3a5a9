// What Display::ShowInterface() is told. web/src/interface/commands.ts has the same words; its build compares
// them.
#pragma once

#include <cstdint>

namespace engine {

// Each command is one of these words, the element's number and what stands beside it, a word each unless it
// is text. Positions are in interface units from the lower left corner of the parent, colours 0xRRGGBBAA,
// times in seconds, angles in degrees. An element exists from its first Place to its Remove; what isn't
// mentioned stays as it was.
enum class InterfaceCommand : uint32_t {
    // It alone: those below it are named by themselves.
    Remove = 1,
    // parent (0: the page), x, y, width, height, pivot x, y, scale x, y, rotation, masks what is below
    Place = 2,
    // count, numbers of its children in the order of drawing
    Children = 3,
    // in the scene; then: in sight; then: 16 numbers, the matrix from its plane to the screen, column by
    // column
    Canvas = 4,
    // opacity, catches the pointer, keeps what lies behind out of reach
    Group = 5,
    // colour, fade, catches the pointer, radius, outline's width, colour and gap, shadow, fill, arc's
    // thickness, start
    // and sweep, texture (0: none); then: keeps its aspect, area in pixels of the texture: x, y, width,
    // height, borders:
    // left, bottom, right, top
    Box = 6,
    // name, solid, colour, fade
    Icon = 7,
    // marked text, size, line height, weight, align, overflow, belongs to a control's name, colour, fade
    Text = 8,
    // name, enabled, ControlKind and what belongs to it
    Control = 9,
    // an aspect that is gone: Group, Box, Icon, Text or Control
    Clear = 10,
    // The keyboard's focus is to be there; element 0: nowhere.
    Focus = 11,
    // In place of the element the texture's number; is a file (PNG, JPEG; else pixels), width, height, array
    // of bytes
    Texture = 12,
    DropTexture = 13,
};

enum class ControlKind : uint32_t {
    Button = 1,  // chosen
    Toggle = 2,  // ToggleKind, on
    Slider = 3,  // value, least, greatest, step
    Field = 4,   // FieldKind, text, whether the host has to take it over, placeholder, refused, limit, size,
                 // line height, weight, colour, placeholder's colour, padding: left, right, top, bottom
    Dropdown = 5,  // value, count, options
};

enum class ToggleKind : uint32_t { Switch, Checkbox, Option };
enum class FieldKind : uint32_t { Text, Password, Email, Number, Search, Lines };
enum class Shadow : uint32_t { None, Raised, Floating, Popup };
enum class Overflow : uint32_t { Wrap, Ellipsis, Show };

// Switches within a marked text. No text that people type contains them.
namespace mark {
inline constexpr char BOLD = '\x01', BOLD_END = '\x02';
inline constexpr char STRUCK = '\x03', STRUCK_END = '\x04';
inline constexpr char UNDERLINED = '\x05', UNDERLINED_END = '\x06';
inline constexpr char LINK = '\x0E', LINK_TEXT = '\x0F',
                      LINK_END = '\x10';  // LINK name LINK_TEXT text LINK_END
}  // namespace mark

}  // namespace engine
