// What reaches people who can't see the screen. A host that can speak takes these over.
#pragma once

#include <functional>
#include <string>

namespace engine {

struct Voice {
    // Once they have heard what is being said now.
    static inline std::function<void(const std::string& text)> say = [](const std::string&) {};
    // The language of everything that is shown, by its two letters: texts are pronounced by it.
    static inline std::function<void(const std::string& code)> speak = [](const std::string&) {};
};

}  // namespace engine
