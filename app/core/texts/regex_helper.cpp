#include "app/core/texts/regex_helper.h"

namespace app {

namespace {

// ASCII only, whatever the process's locale.
bool IsLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}
bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}
bool IsOneOf(char c, std::string_view characters) {
    return characters.find(c) != std::string_view::npos;
}

// Digits and those characters only.
bool IsNumeric(std::string_view text, std::string_view others) {
    for (const char c : text) {
        if (!IsDigit(c) && !IsOneOf(c, others)) return false;
    }
    return true;
}

// At least one letter or one of those characters, and nothing else.
bool IsAlphabetic(std::string_view text, std::string_view others) {
    for (size_t i = 0; i < text.size(); ++i) {
        // À to ÿ are all that begins with this byte and goes on with one from 0x80 to 0xBF.
        const bool isAccented = text[i] == '\xC3' && i + 1 < text.size() && (text[i + 1] & 0xC0) == 0x80;
        if (isAccented) {
            ++i;
        } else if (!IsLetter(text[i]) && !IsOneOf(text[i], others)) {
            return false;
        }
    }
    return !text.empty();
}

}  // namespace

bool RegexHelper::CheckAlphabetFormat(std::string_view text) {
    return IsAlphabetic(text, "");
}
bool RegexHelper::CheckAlphabetSpacesFormat(std::string_view text) {
    return IsAlphabetic(text, " ");
}
bool RegexHelper::CheckAlphanumericFormat(std::string_view text) {
    return IsAlphabetic(text, "0123456789");
}
bool RegexHelper::CheckAlphanumericSpacesFormat(std::string_view text) {
    return IsAlphabetic(text, "0123456789 ");
}
bool RegexHelper::CheckAlphanumericTextFormat(std::string_view text) {
    return IsAlphabetic(text, "0123456789, ");
}
bool RegexHelper::CheckDigitsFormat(std::string_view digits) {
    return IsNumeric(digits, "");
}
bool RegexHelper::CheckDigitsSpacesFormat(std::string_view digits) {
    return IsNumeric(digits, " ");
}
bool RegexHelper::CheckFloatFormat(std::string_view text) {
    return IsNumeric(text, ". ");
}

// ([a-zA-Z0-9._%-]+@[a-zA-Z0-9.-]+\.[a-zA-Z]{2,4})*
// A backtracking engine takes exponential time for some texts, so all the places in the pattern where the
// text so far may have led are followed side by side, one bit each.
bool RegexHelper::CheckEmailFormat(std::string_view email) {
    enum : unsigned {
        START = 1,
        NAME = 2,
        AT = 4,
        DOMAIN_NAME = 8,
        DOT = 16,
        ENDING_1 = 32,
        ENDING_2 = 64,
        ENDING_3 = 128,
        ENDING_4 = 256,
        COMPLETE = START | ENDING_2 | ENDING_3 | ENDING_4  // where the next address may begin
    };
    unsigned places = START;
    for (const char c : email) {
        unsigned next = 0;
        const bool isLetter = IsLetter(c), isWord = isLetter || IsDigit(c);
        if ((places & (COMPLETE | NAME)) && (isWord || IsOneOf(c, "._%-"))) next |= NAME;
        if ((places & NAME) && c == '@') next |= AT;
        if ((places & (AT | DOMAIN_NAME)) && (isWord || IsOneOf(c, ".-"))) next |= DOMAIN_NAME;
        if ((places & DOMAIN_NAME) && c == '.') next |= DOT;
        if (isLetter) next |= (places & (DOT | ENDING_1 | ENDING_2 | ENDING_3)) << 1;
        places = next;
    }
    return (places & COMPLETE) != 0;
}

}  // namespace app
