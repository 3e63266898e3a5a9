#include "app/core/texts/location_helper.h"

#include <algorithm>

#include "app/core/settings/built_in.h"
#include "app/core/texts/character.h"
#include "app/core/texts/localization_helper.h"
#include "embedded/COUNTRIES.h"

namespace app {

std::string Country::GetNameLanguage() const {
    return LocalizationHelper::TextOr("CTY_" + countryShortCode, countryName);
}

const std::vector<Country>& LocationHelper::GetCountriesDataInApp() {
    static const auto countries = ReadBuiltIn<std::vector<Country>>(embedded::COUNTRIES);
    return countries;
}

// People look for "Bélgica" before "Belice".
static std::string WithoutAccents(const std::string& name) {
    constexpr std::string_view PLAIN = "AAAAAAACEEEEIIIIDNOOOOOxOUUUUYTsaaaaaaaceeeeiiiidnooooo/ouuuuyty";
    constexpr char32_t FIRST = 0xC0;
    std::string plain;
    size_t length = 0;
    for (size_t i = 0; i < name.size(); i += length) {
        const char32_t letter = CharacterAt(name, i, length);
        if (letter >= FIRST && letter < FIRST + PLAIN.size()) {
            plain += PLAIN[letter - FIRST];
        } else {
            plain.append(name, i, length);
        }
    }
    return plain;
}

std::vector<const Country*> LocationHelper::GetCountriesByName() {
    std::vector<std::pair<std::string, const Country*>> named;
    for (const Country& one : GetCountriesDataInApp())
        named.emplace_back(WithoutAccents(one.GetNameLanguage()), &one);
    std::sort(named.begin(), named.end());
    std::vector<const Country*> sorted;
    for (const auto& [name, country] : named) sorted.push_back(country);
    return sorted;
}

}  // namespace app
