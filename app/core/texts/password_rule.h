// What people may choose as a password: the registration tells them, and the service takes no other.
#pragma once

#include "app/core/texts/character.h"

namespace app {

constexpr size_t SHORTEST_PASSWORD = 8, LONGEST_PASSWORD = 16;  // in characters, as the texts say

inline bool IsGoodPassword(std::string_view password) {
    const size_t length = CountCharacters(password);
    return length >= SHORTEST_PASSWORD && length <= LONGEST_PASSWORD;
}

}  // namespace app
