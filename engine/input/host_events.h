// What a host tells the engine about people's hands. Positions are interface units from the lower left.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>

#include "engine/math/vector.h"

namespace engine {

struct PointerEvent {
    enum class Kind { Down, Move, Up, Cancel };
    enum class Tool { Mouse, Touch };
    Kind kind = Kind::Move;
    Tool tool = Tool::Mouse;
    int id = 0;      // tells fingers apart
    int button = 0;  // of the mouse: 0 left, 1 middle, 2 right
    Vector2 position;
    // When the hand did it, on the clock of Device::Now(). Without, it is when a frame hears of it.
    std::optional<double> time = std::nullopt;
};

struct WheelEvent {
    Vector2 position;
    float turns = 0;     // away from the user is positive
    bool pinch = false;  // on a touch pad; it never scrolls
};

struct KeyEvent {
    // The key's place on the keyboard, such as "KeyW" or "Enter". A shortcut comes besides, as a key of its own,
    // by the letter on its key: "Control+z" or "Control+Shift+z", on a Mac also for Command.
    std::string code;
    bool down = false;
    bool typing = false;  // the text field or button with the focus uses it
};

// Something done to one element by other means than the pointer: keyboard, text input, assistive technology.
struct ElementEvent {
    enum class Kind { Press, Type, Commit, Focus, Blur, Choose };
    Kind kind = Kind::Press;
    uint32_t element = 0;
    std::string text;  // the field's whole text; of a pressed link its name
    float value = 0;   // the number of the chosen entry, or the slider's value
};

using HostEvent = std::variant<PointerEvent, WheelEvent, KeyEvent, ElementEvent>;

}  // namespace engine
