// Texts compared whatever the case of their letters, in all languages.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace app {

std::string LowerCase(std::string_view text);
std::vector<std::string> LowerCase(const std::vector<std::string>& words);
// In lower case, and whatever the accents of Latin letters.
std::string WithoutAccents(std::string_view text);

}  // namespace app
