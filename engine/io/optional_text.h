// A string that also knows whether there is one, as the members of stored records do.
#pragma once

#include <string>
#include <string_view>
#include <utility>

namespace engine {

// An absent text reads as an empty one and equals it; only IsAbsent() tells them apart. `= {}` makes it
// absent.
class OptionalText : public std::string {
public:
    OptionalText() = default;
    OptionalText(std::string text) : std::string(std::move(text)), present(true) {}
    OptionalText(std::string_view text) : std::string(text), present(true) {}
    OptionalText(const char* text) : std::string(text), present(true) {}

    bool IsAbsent() const { return !present && empty(); }

private:
    bool present = false;
};

}  // namespace engine
