// Questions and notices to the user, one call each. The popup closes by itself before the answer arrives, and
// each answer reaches only who has asked.
//     Ask(Confirm{.title = "Borrar proyecto", .yes = "Borrar"}).Then([](Answer answer) { … });
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "app/ui/popups/popup_answer.h"
#include "engine/time/promise.h"

namespace app {

// Titles and messages may have markup, so other people's texts in them need engine::Literal(). Labels that
// are left out read "Aceptar" and "Cancelar".
struct Confirm {
    std::string title, message = {}, yes = {}, no = {};
    bool destroys = false;  // "yes" can't be taken back: the keyboard begins at "no"
};
struct TextQuestion {
    std::string title, message = {}, placeholder = {}, yes = {}, no = {};
    std::string missing = {};  // said of an empty field; otherwise a name is asked for
};
struct TwoTextsQuestion {
    std::string title, message = {}, placeholder = {}, secondPlaceholder = {}, yes = {}, no = {};
};
struct Notice {
    std::string title, message = {}, button = {};
};

engine::Promise<Answer> Ask(const Confirm& question);
engine::Promise<std::optional<std::string>> Ask(const TextQuestion& question);  // none when cancelled
using TwoTexts = std::pair<std::string, std::string>;
engine::Promise<std::optional<TwoTexts>> Ask(const TwoTextsQuestion& question);  // the same
engine::Promise<> Tell(const Notice& notice);                                    // resolves when it was read

}  // namespace app
