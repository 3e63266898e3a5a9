#include "app/core/texts/location_helper.h"

#include "app/core/settings/built_in.h"
#include "embedded/COUNTRIES.h"

namespace app {

const std::vector<Country>& LocationHelper::GetCountriesDataInApp() {
    static const auto countries = ReadBuiltIn<std::vector<Country>>(embedded::COUNTRIES);
    return countries;
}

}  // namespace app
