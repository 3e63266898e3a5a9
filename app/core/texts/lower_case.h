// Texts compared whatever the case of their letters, in all languages, but with their accents.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace app {

std::string LowerCase(std::string_view text);
std::vector<std::string> LowerCase(const std::vector<std::string>& words);

}  // namespace app
