// Reading texts letter by letter.
#pragma once

#include <algorithm>
#include <string_view>

namespace app {

inline size_t CountCharacters(std::string_view text) {
    const auto begins = [](char byte) { return (byte & 0xC0) != 0x80; };
    return static_cast<size_t>(std::count_if(text.begin(), text.end(), begins));
}

// The character of a UTF-8 text that begins at this byte, and its length in bytes. A damaged byte is U+FFFD.
char32_t CharacterAt(std::string_view text, size_t start, size_t& length);

// The letter below an accent, for what is composed of an ASCII letter and marks; else 0.
char LetterWithoutAccents(char32_t c);

}  // namespace app
