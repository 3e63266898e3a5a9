#include "app/core/texts/character.h"

#include <cstdint>

namespace app {

char32_t CharacterAt(std::string_view text, size_t start, size_t& length) {
    const auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0u; };
    const unsigned first = byte(start);
    length = first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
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

}  // namespace app
