#include "app/core/texts/regex_helper.h"

#include <algorithm>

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

// Joined by single dots, none of them empty.
template <class Check>
bool ArePieces(std::string_view text, size_t least, const Check& check) {
    size_t count = 0;
    for (size_t start = 0; start <= text.size(); ++count) {
        const size_t end = std::min(text.find('.', start), text.size());
        const std::string_view piece = text.substr(start, end - start);
        if (piece.empty() || !check(piece)) return false;
        start = end + 1;
    }
    return count >= least;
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

// A name and a domain, each of pieces joined by single dots. The labels of a domain neither begin nor end
// with a hyphen, and the last one begins with a letter.
bool RegexHelper::CheckEmailFormat(std::string_view email) {
    const size_t at = email.find('@');
    if (at == std::string_view::npos) return false;
    const auto isName = [](std::string_view piece) {
        return std::all_of(piece.begin(), piece.end(), [](char c) {
            return IsLetter(c) || IsDigit(c) || IsOneOf(c, "-!#$%&'*+/=?^_{|}~");
        });
    };
    const auto isLabel = [](std::string_view piece) {
        return piece.front() != '-' && piece.back() != '-' &&
               std::all_of(piece.begin(), piece.end(),
                           [](char c) { return IsLetter(c) || IsDigit(c) || c == '-'; });
    };
    const std::string_view domain = email.substr(at + 1);
    return ArePieces(email.substr(0, at), 1, isName) && ArePieces(domain, 2, isLabel) &&
           IsLetter(domain[domain.rfind('.') + 1]);
}

}  // namespace app
