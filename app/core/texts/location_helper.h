// The countries that people may live in, for addresses and telephone numbers.
#pragma once

#include <vector>

#include "engine/io/record.h"

namespace app {

struct Regions {
    engine::Text name, shortCode;
    ZELMORA_RECORD(Regions, name, shortCode)
};

struct Country {
    engine::Text countryName, countryShortCode, dialCode;
    std::vector<Regions> regions;
    ZELMORA_RECORD(Country, countryName, countryShortCode, dialCode, regions)
};

class LocationHelper {
public:
    static const std::vector<Country>& GetCountriesDataInApp();  // by name
};

}  // namespace app
