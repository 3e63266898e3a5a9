// The countries that people may live in, for addresses and telephone numbers.
#pragma once

#include <vector>

#include "engine/io/record.h"

namespace app {

struct Regions {
    engine::OptionalText name, shortCode;
    ZELMORA_RECORD(Regions, name, shortCode)
};

struct Country {
    engine::OptionalText countryName, countryShortCode, dialCode;
    std::vector<Regions> regions;
    ZELMORA_RECORD(Country, countryName, countryShortCode, dialCode, regions)

    std::string GetNameLanguage() const;  // in the user's language; records keep the other one
};

class LocationHelper {
public:
    static const std::vector<Country>& GetCountriesDataInApp();
    static std::vector<const Country*> GetCountriesByName();  // as the user reads them
};

}  // namespace app
