// Every key of the editor, and what it does. What has the focus comes first and has its own: Enter and Space
// press it, Tab and, in lists, the arrows go on from there.
#pragma once

#include "engine/input/input.h"

namespace app {

struct Key {
    const char* code;             // its place on the keyboard, or a shortcut by the letter on its key
    const char* other = nullptr;  // another one that does the same

    bool IsHeld() const { return engine::Input::IsHeld(code) || (other && engine::Input::IsHeld(other)); }
    // In this frame. Whoever asks first has it, so that one press does one thing.
    bool Take() const { return engine::Input::Use(code) || (other && engine::Input::Use(other)); }
};

namespace keys {

// Leaves one thing, the topmost: a popup, a page over the editor, a drag, a thing that is being placed, a
// panel, what is selected, and then the walk, the presentation or the panorama.
inline constexpr Key LEAVE{"Escape"};
inline constexpr Key UP{"BrowserBack"};                // by one level, within a panel
inline constexpr Key CONFIRM{"Enter", "NumpadEnter"};  // the filled button of a popup
inline constexpr Key REMOVE{"Delete"};                 // what is selected
inline constexpr Key UNDO{"Control+z"};
inline constexpr Key REDO{"Control+y", "Control+Shift+z"};

// --- On a walk ---
inline constexpr Key AHEAD{"KeyW", "ArrowUp"};
inline constexpr Key BACK{"KeyS", "ArrowDown"};
inline constexpr Key LEFT{"KeyA", "ArrowLeft"};
inline constexpr Key RIGHT{"KeyD", "ArrowRight"};
inline constexpr Key ONE_PICTURE{"Digit1"};
inline constexpr Key TWO_PICTURES{"Digit2"};  // one for each eye

}  // namespace keys

}  // namespace app
