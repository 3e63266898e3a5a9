// Arguments of panels and popups: each kind says what it expects in which place.
#pragma once

#include <any>
#include <string>
#include <type_traits>
#include <vector>

namespace app {

using Options = std::vector<std::any>;

// The option at an index, or the fallback when it is missing or of another type. Asked for std::string, it
// also takes a literal.
template <class T>
T OptionAt(const Options& options, size_t index, T fallback = {}) {
    if (index >= options.size()) return fallback;
    if (const T* found = std::any_cast<T>(&options[index])) return *found;
    if constexpr (std::is_same_v<T, std::string>) {
        if (const auto* literal = std::any_cast<const char*>(&options[index])) return *literal;
    }
    return fallback;
}

}  // namespace app
