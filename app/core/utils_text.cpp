#include "app/core/texts/character.h"
#include "app/core/utils.h"
#include "engine/math/random.h"

namespace app {

std::string Utils::GetAnUID() {
    constexpr std::string_view SYMBOLS = "abcdef0123456789";
    std::string id(10, ' ');
    for (char& symbol : id) symbol = SYMBOLS[static_cast<size_t>(engine::Random::Below(16))];
    return id;
}

namespace {

// The letter below an accent, for what is composed of an ASCII letter and marks; else 0.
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
    if (c >= 0xC0 && c - 0xC0 < LATIN.size()) letter = LATIN[c - 0xC0];
    if (c >= 0x1E00 && c - 0x1E00 < LATIN_ADDITIONAL.size()) letter = LATIN_ADDITIONAL[c - 0x1E00];
    if (c == 0x212A) letter = 'K';  // the signs of kelvin and ångström are such letters, too
    if (c == 0x212B) letter = 'A';
    return letter == '.' ? '\0' : letter;
}

bool IsWhiteSpace(char32_t c) {
    return c == ' ' || (c >= '\t' && c <= '\r') || c == 0x85 || c == 0xA0 || c == 0x1680 ||
           (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
           c == 0x3000;
}

bool StaysInFileName(char32_t c) {
    return (c >= '0' && c <= ':') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '(' ||
           c == ')' || IsWhiteSpace(c);
}

}  // namespace

engine::Bytes Utils::ConvertStringToBytes(const std::string& param) {
    return {param.begin(), param.end()};
}

void Utils::ValidateFileNameChars(std::string& renderName) {
    std::string valid;
    size_t length = 0;
    for (size_t i = 0; i < renderName.size(); i += length) {
        const char32_t c = CharacterAt(renderName, i, length);
        if (const char letter = LetterWithoutAccents(c)) {
            valid += letter;
        } else if (StaysInFileName(c)) {
            valid.append(renderName, i, length);
        }
    }
    renderName = valid;
}

std::string Utils::RandomString(int length) {
    static constexpr std::string_view CHARACTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string text;
    for (int i = 0; i < length; ++i) {
        text += CHARACTERS[static_cast<size_t>(engine::Random::Below(static_cast<int>(CHARACTERS.size())))];
    }
    return text;
}

void Utils::OpenURL(const std::string& url) {
    engine::Host::Current().device.OpenAddress(url);
}

}  // namespace app
