// What a form field demands of its text, and what it says when the text doesn't comply.
#pragma once

#include <string>

namespace app {

enum class TextRestrictionMethod {
    None = 0,
    Alphabet = 1,
    AlphabetSpace = 2,
    Digits = 3,
    DigitsSpace = 4,
    Alphanumeric = 5,
    AlphanumericSpace = 6,
    AlphanumericText = 7,
    Email = 8,
    Float = 9,
    Empty = 10,
};

class TextRestriction {
public:
    static constexpr const char* ALPHABET_ERROR_KEY = "ERR_00";
    static constexpr const char* ALPHABET_SPACE_ERROR_KEY = "ERR_01";
    static constexpr const char* DIGITS_ERROR_KEY = "ERR_02";
    static constexpr const char* DIGITS_SPACE_ERROR_KEY = "ERR_03";
    static constexpr const char* ALPHANUMERIC_ERROR_KEY = "ERR_04";
    static constexpr const char* ALPHANUMERIC_SPACE_ERROR_KEY = "ERR_05";
    static constexpr const char* ALPHANUMERIC_TEXT_ERROR_KEY = "ERR_06";
    static constexpr const char* EMAIL_ERROR_KEY = "ERR_07";
    static constexpr const char* EMPTY_ERROR_KEY = "ERR_08";
    static constexpr const char* FLOAT_ERROR_KEY = "ERR_09";

    // `Empty` asks whether the text is empty.
    static bool CheckRestriction(const std::string& text, TextRestrictionMethod textRestrictionMethod);
    static std::string RestrictionFailText(TextRestrictionMethod textRestrictionMethod);
    static std::string GetLocation(const std::string& locationKey, const std::string& defaultText);
};

}  // namespace app
