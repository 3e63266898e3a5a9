/*
 * Compares a record's own words with wanted ones, either whole or as part of a text, and lowers
 * the case of the record's side alone.
 */
#include "app/catalogue/category_words.h"

#include <algorithm>

namespace app {
namespace {

// Small letters take as many bytes as large ones, so their length alone tells most words apart.
bool HasWord(const std::vector<engine::OptionalText>& subType, const std::string& word) {
    return std::any_of(subType.begin(), subType.end(), [&](const engine::OptionalText& own) {
        return own.size() == word.size() && LowerCase(own) == word;
    });
}

}  // namespace

// With nothing wanted this holds for every record, even one without words.
bool HasAllWords(const std::vector<engine::OptionalText>& subType, const std::vector<std::string>& wanted) {
    return std::all_of(wanted.begin(), wanted.end(),
                       [&](const std::string& word) { return HasWord(subType, word); });
}

// With nothing wanted this holds for no record.
bool HasAnyWord(const std::vector<engine::OptionalText>& subType, const std::vector<std::string>& wanted) {
    return std::any_of(wanted.begin(), wanted.end(),
                       [&](const std::string& word) { return HasWord(subType, word); });
}

// "suelo" is found in "Suelos", and an empty text is found in every field.
bool ContainsText(std::string_view field, const std::string& wanted) {
    return LowerCase(field).find(wanted) != std::string::npos;
}

// A record without words fails even for an empty text.
bool AnyContainsText(const std::vector<engine::OptionalText>& subType, const std::string& wanted) {
    return std::any_of(subType.begin(), subType.end(),
                       [&](const engine::OptionalText& own) { return ContainsText(own, wanted); });
}

}  // namespace app
