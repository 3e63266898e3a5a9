// What Display::ShowInterface() is told. Hosts in other languages take their words from this file.
#pragma once

#include <cstdint>

namespace engine {

// Each command is one of these words, the element's number and what stands above the word: numbers and flags
// of one word each, texts and arrays as in CommandBuffer. Positions are interface units from the parent's
// lower left corner, colours 0xRRGGBBAA, times seconds, angles degrees. An element exists from its first
// Place to its Remove; what isn't mentioned stays as it was.
enum class InterfaceCommand : uint32_t {
    // The element alone: those below it are named by themselves.
    Remove = 1,
    // parent (0: the page), x, y, width, height, pivot x, y, scale x, y, rotation, masks what is below
    Place = 2,
    // count, numbers of its children in the order of drawing
    Children = 3,
    // whether it stands in the scene; if so: whether it is in sight; if so: 16 numbers, the matrix from its
    // plane to the screen, column by column
    Canvas = 4,
    // opacity, catches the pointer, keeps what lies behind out of reach, takes pinches, name, place in a list
    // (0: it is the list), things in that list (0: there is none)
    Group = 5,
    // colour, fade, catches the pointer, radius, outline: width, colour, gap, shadow, fill, arc: thickness,
    // start, sweep, texture (0: none); if there is one: keeps its aspect, area in the texture's pixels: x, y,
    // width, height, borders: left, bottom, right, top
    Box = 6,
    // name, solid, colour, fade
    Icon = 7,
    // marked text, size, line height, weight, align, overflow, belongs to a control's name, is said as soon
    // as it changes, its level as a title, colour, fade
    Text = 8,
    // name, enabled, ControlKind and what belongs to it
    Control = 9,
    // an aspect that is gone: Group, Box, Icon, Text or Control
    Clear = 10,
    // The keyboard's focus is to be there; element 0: nowhere. The colour that marks it
    Focus = 11,
    // Here the number is the texture's: is a file (PNG or JPEG, else pixels), width, height, array of bytes
    Texture = 12,
    DropTexture = 13,
};

enum class ControlKind : uint32_t {
    Button = 1,  // chosen
    Toggle = 2,  // ToggleKind, on
    Slider = 3,  // value, least, greatest, step, the value in words (may be empty)
    Field = 4,   // FieldKind, text, whether the host has to take it over, placeholder, refused, why, limit,
                 // size, line height, weight, colour, placeholder's colour, padding: left, right, top, bottom
    Dropdown = 5,  // FieldKind, value, count, options
};

enum class ToggleKind : uint32_t { Switch, Checkbox, Option };
// What is asked for. The host shows the keyboard for it and offers what it knows of the user.
enum class FieldKind : uint32_t {
    Text,
    Password,
    NewPassword,
    ShownPassword,  // while people look at what they have typed
    Email,
    Number,
    Search,
    Lines,
    GivenName,
    FamilyName,
    DialCode,
    Phone,
    Street,
    StreetDetails,
    PostalCode,
    PostalNumber,  // where such codes have no letters
    City,
    Province,
    Country,
    Identifier,  // its letters stay as they are typed
    Shown,       // to be copied: no keyboard
};
enum class Shadow : uint32_t { None, Raised, Floating, Popup };
enum class Overflow : uint32_t { Wrap, Ellipsis, Show, TwoLines };

// Switches within a marked text. No text that people type contains them.
namespace mark {
inline constexpr char BOLD = '\x01', BOLD_END = '\x02';
inline constexpr char STRUCK = '\x03', STRUCK_END = '\x04';
inline constexpr char UNDERLINED = '\x05', UNDERLINED_END = '\x06';
// LINK name LINK_TEXT text LINK_END
inline constexpr char LINK = '\x0E', LINK_TEXT = '\x0F', LINK_END = '\x10';
}  // namespace mark

}  // namespace engine
