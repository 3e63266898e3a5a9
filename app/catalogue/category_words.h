// How the catalogue's Spanish words are compared: whatever the case of their letters, but with their accents.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/core/texts/lower_case.h"
#include "engine/io/optional_text.h"

namespace app {

// Decoration that isn't for sale. Lists only show it when they are asked for it.
constexpr const char* PROPS = "atrezo";

// The texts that `wanted` is compared with must be in lower case already.
bool HasAllWords(const std::vector<engine::OptionalText>& subType, const std::vector<std::string>& wanted);
bool HasAnyWord(const std::vector<engine::OptionalText>& subType, const std::vector<std::string>& wanted);
bool ContainsText(std::string_view field, const std::string& wanted);
bool AnyContainsText(const std::vector<engine::OptionalText>& subType, const std::string& wanted);

}  // namespace app
