/*
 * Supplies the built-in countries, named and sorted in the user's language.
 */
#include "app/core/texts/location_helper.h"

#include <algorithm>

#include "app/core/settings/built_in.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/lower_case.h"
#include "embedded/COUNTRIES.h"
#include "engine/io/record_description.h"

namespace app {

std::string Country::GetNameLanguage() const {
    return Localized("CTY_" + countryShortCode, countryName);
}

const std::vector<Country>& LocationHelper::GetCountriesDataInApp() {
    // Read once, at the first call, and kept until the program ends, so the pointers that
    // GetCountriesByName hands out stay valid.
    static const auto countries = ReadBuiltIn<std::vector<Country>>(embedded::COUNTRIES);
    return countries;
}

std::vector<const Country*> LocationHelper::GetCountriesByName() {
    std::vector<std::pair<std::string, const Country*>> named;
    for (const Country& one : GetCountriesDataInApp())  // people look for "Bélgica" before "Belice"
        named.emplace_back(WithoutAccents(one.GetNameLanguage()), &one);
    // Sorts "belgica" before "belice", where the bytes of "é" would come after "i". Equal names
    // are ordered by address, which is their order in the list.
    std::sort(named.begin(), named.end());
    std::vector<const Country*> sorted;
    for (const auto& [name, country] : named) sorted.push_back(country);
    return sorted;
}

}  // namespace app
