#include "app/core/texts/lower_case.h"

#include <algorithm>
#include <clocale>
#include <cwctype>
#include <utility>

#include "app/core/texts/character.h"

namespace app {
namespace {

// The letters of all languages, whatever the device's own one is.
wint_t LowerCaseLetter(wint_t letter) {
    if (letter < 0x80) return letter >= 'A' && letter <= 'Z' ? letter - 'A' + 'a' : letter;
    static const locale_t everyLetter = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return everyLetter ? towlower_l(letter, everyLetter) : std::towlower(letter);
}

}  // namespace

std::string LowerCase(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    size_t length = 0;
    for (size_t i = 0; i < text.size(); i += length) {
        const char32_t letter = CharacterAt(text, i, length);
        const wint_t lower = LowerCaseLetter(static_cast<wint_t>(letter));
        // Accented Latin letters take two bytes in both cases, as Greek and Cyrillic ones do.
        if (length == 1 && letter < 0x80) {
            result += static_cast<char>(lower);
        } else if (length == 2 && lower >= 0x80 && lower < 0x800) {
            result += static_cast<char>(0xC0 | lower >> 6);
            result += static_cast<char>(0x80 | (lower & 0x3F));
        } else {
            result.append(text, i, length);
        }
    }
    return result;
}

std::string WithoutAccents(std::string_view text) {
    // Letters of their own, which people type like these where their keyboard has none.
    constexpr std::pair<char32_t, char> ALIKE[] = {{U'ø', 'o'}, {U'ł', 'l'}, {U'đ', 'd'}, {U'ı', 'i'},
                                                   {U'æ', 'a'}, {U'œ', 'o'}, {U'ð', 'd'}, {U'þ', 't'}};
    const std::string lower = LowerCase(text);
    std::string plain;
    plain.reserve(lower.size());
    size_t length = 0;
    for (size_t i = 0; i < lower.size(); i += length) {
        if (!(lower[i] & 0x80)) {  // nearly all, when thousands of texts are searched
            plain += lower[i];
            length = 1;
            continue;
        }
        const char32_t c = CharacterAt(lower, i, length);
        const auto* alike = std::find_if(std::begin(ALIKE), std::end(ALIKE),
                                         [&](const auto& letter) { return letter.first == c; });
        if (const char letter = LetterWithoutAccents(c)) {
            plain += letter;
        } else if (alike != std::end(ALIKE)) {
            plain += alike->second;
        } else if (c < 0x300 || c >= 0x370) {  // else an accent that stands by itself, after its letter
            plain.append(lower, i, length);
        }
    }
    return plain;
}

std::vector<std::string> LowerCase(const std::vector<std::string>& words) {
    std::vector<std::string> result;
    for (const std::string& word : words) result.push_back(LowerCase(word));
    return result;
}

}  // namespace app
