/*
 * Decodes UTF-8 one character at a time and finds base letters by table. The length from
 * CharacterAt is at least 1, even for damaged bytes, so a loop that adds it always advances.
 */
#include "app/core/texts/character.h"

#include <cstdint>

namespace app {

char32_t CharacterAt(std::string_view text, size_t start, size_t& length) {
    // Beyond the end this gives 0, which is no continuation byte, so a character cut off there
    // counts as damaged.
    const auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0u; };
    const unsigned first = byte(start);
    length = first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    // Masks off the length bits. For C3 A9, C3 & 1F is 3, and 3 << 6 | 29 gives E9, the letter é.
    char32_t c = length == 1 ? first : first & (0x7Fu >> length);
    for (size_t i = 1; i < length; ++i) {
        if ((byte(start + i) & 0xC0) != 0x80 || first < 0xC2) {
            length = 1;
            return 0xFFFD;
        }
        c = c << 6 | (byte(start + i) & 0x3F);
    }
    return c;
}

char LetterWithoutAccents(char32_t c) {
    // One letter for each character from U+00C0, and from U+1E00; a dot where there is none.
    static constexpr std::string_view LATIN =
        "AAAAAA.CEEEEIIII.NOOOOO..UUUUY..aaaaaa.ceeeeiiii.nooooo..uuuuy.yAaAaAaCcCcCcCcDd..EeEeEeEe"
        "EeGgGgGgGgHh..IiIiIiIiI...JjKk.LlLlLl....NnNnNn...OoOoOo..RrRrRrSsSsSsSsTtTt..UuUuUuUuUuUu"
        "WwYyYZzZzZz.................................Oo.............Uu............................A"
        "aIiOoUuUuUuUuUu.AaAa....GgKkOoOo..j...Gg..NnAa....AaAaEeEeIiIiOoOoRrRrUuUuSsTt..Hh......Aa"
        "EeOoOoOoOoYy";
    static constexpr std::string_view LATIN_ADDITIONAL =
        "AaBbBbBbCcDdDdDdDdDdEeEeEeEeEeFfGgHhHhHhHhHhIiIiKkKkKkLlLlLlLlMmMmMmNnNnNnNnOoOoOoOoPpPpRr"
        "RrRrRrSsSsSsSsSsTtTtTtTtUuUuUuUuUuVvVvWwWwWwWwWwXxXxYyZzZzZzhtwy......AaAaAaAaAaAaAaAaAaAa"
        "AaAaEeEeEeEeEeEeEeEeIiIiOoOoOoOoOoOoOoOoOoOoOoOoUuUuUuUuUuUuUuYyYyYyYy";
    char letter = '.';
    // Positions are offsets from the first code point, so é, E9 - C0 = 41, finds 'e'. Plain ASCII
    // matches neither table and gives 0.
    if (c >= 0xC0 && c - 0xC0 < LATIN.size()) letter = LATIN[c - 0xC0];
    if (c >= 0x1E00 && c - 0x1E00 < LATIN_ADDITIONAL.size()) letter = LATIN_ADDITIONAL[c - 0x1E00];
    if (c == 0x212A) letter = 'K';  // the signs of kelvin and ångström are such letters, too
    if (c == 0x212B) letter = 'A';
    return letter == '.' ? '\0' : letter;
}

}  // namespace app
