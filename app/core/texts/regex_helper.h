// Which characters a form field takes. Texts are UTF-8; an accented letter is any of À to ÿ.
#pragma once

#include <string_view>

namespace app {

class RegexHelper {
public:
    // At least one letter, digit … and nothing else.
    static bool CheckAlphabetFormat(std::string_view text);
    static bool CheckAlphabetSpacesFormat(std::string_view text);
    static bool CheckAlphanumericFormat(std::string_view text);
    static bool CheckAlphanumericSpacesFormat(std::string_view text);
    static bool CheckAlphanumericTextFormat(std::string_view text);  // also commas
    // An empty text will do, too.
    static bool CheckDigitsFormat(std::string_view digits);
    static bool CheckDigitsSpacesFormat(std::string_view digits);
    static bool CheckFloatFormat(std::string_view text);

    static bool CheckEmailFormat(std::string_view email);  // one whole address
};

}  // namespace app
