/*
 * Parses the embedded countries on the first call and returns a reference to that same list
 * afterwards.
 */
#include "app/core/location_helper.h"

#include "embedded/COUNTRIES.h"
#include "engine/io/record_json.h"

namespace app {

const std::vector<Country>& LocationHelper::GetCountriesDataInApp() {
    static const auto countries = engine::ReadJson<std::vector<Country>>(embedded::COUNTRIES).value;
    return countries;
}

}  // namespace app
