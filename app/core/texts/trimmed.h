// A text without the blanks around it: pasted ones bring some along, and keyboards of phones add one to each
// word that they guess.
#pragma once

#include <string>

namespace app {

inline std::string Trimmed(const std::string& text) {
    constexpr const char* BLANKS = " \t\r\n";
    const size_t begin = text.find_first_not_of(BLANKS);
    return begin == std::string::npos ? "" : text.substr(begin, text.find_last_not_of(BLANKS) + 1 - begin);
}

}  // namespace app
