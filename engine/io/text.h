// Text that may be absent, as the members of stored records are: a string that also knows whether there is
// one.
#pragma once

#include <string>
#include <string_view>
#include <utility>

namespace engine {

// An absent text reads as an empty one and equals it; only IsAbsent() tells them apart. `= {}` makes it
// absent.
class Text : public std::string {
public:
    Text() = default;
    Text(std::string text) : std::string(std::move(text)), present(true) {}
    Text(std::string_view text) : std::string(text), present(true) {}
    Text(const char* text) : std::string(text), present(true) {}

    bool IsAbsent() const { return !present && empty(); }

private:
    bool present = false;
};

}  // namespace engine
