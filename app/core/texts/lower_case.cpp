#include "app/core/texts/lower_case.h"

#include <clocale>
#include <cwctype>

namespace app {
namespace {

// The letters of all languages, whatever the device's own one is.
wint_t LowerCaseLetter(wint_t letter) {
    static const locale_t everyLetter = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return everyLetter ? towlower_l(letter, everyLetter) : std::towlower(letter);
}

// Accented Latin letters take two bytes in both cases, as Greek and Cyrillic ones do.
void AppendTwoByteLetter(std::string& result, unsigned char first, unsigned char second) {
    const wint_t letter = LowerCaseLetter((first & 0x1Fu) << 6 | (second & 0x3Fu));
    const bool fits = letter >= 0x80 && letter < 0x800;
    result += static_cast<char>(fits ? 0xC0 | letter >> 6 : first);
    result += static_cast<char>(fits ? 0x80 | (letter & 0x3F) : second);
}

}  // namespace

std::string LowerCase(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (c >= 'A' && c <= 'Z') {
            result += static_cast<char>(c - 'A' + 'a');
        } else if ((c & 0xE0) == 0xC0 && i + 1 < text.size()) {
            AppendTwoByteLetter(result, static_cast<unsigned char>(c), static_cast<unsigned char>(text[++i]));
        } else {
            result += c;
        }
    }
    return result;
}

std::vector<std::string> LowerCase(const std::vector<std::string>& words) {
    std::vector<std::string> result;
    for (const std::string& word : words) result.push_back(LowerCase(word));
    return result;
}

}  // namespace app
