/*
 * Checks the embedded list of countries against known figures, so that a change to the data shows
 * up here.
 */
#include "app/core/texts/location_helper.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Field;
using testing::SizeIs;

TEST(LocationHelperTest, KnowsTheServedCountries) {
    const auto& countries = LocationHelper::GetCountriesDataInApp();
    EXPECT_EQ(countries.size(), 79u);
    constexpr size_t PROVINCES = 50, CITIES = 2;  // Ceuta and Melilla
    // One single country has to match all the fields at once; for Spain that includes 50 + 2 = 52
    // regions.
    EXPECT_THAT(
        countries,
        Contains(AllOf(Field(&Country::countryName, "España"), Field(&Country::countryShortCode, "ES"),
                       Field(&Country::dialCode, "+34"),
                       Field(&Country::regions, AllOf(SizeIs(PROVINCES + CITIES),
                                                      Contains(Field(&Regions::name, "Zaragoza")))))));
}

}  // namespace
}  // namespace app
