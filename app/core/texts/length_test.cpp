/*
 * Checks ReadLength with typed texts that are read once in metres and once in centimetres, and
 * with texts that must give nothing.
 */
#include "app/core/texts/length.h"

#include <gtest/gtest.h>

#include <vector>

namespace app {
namespace {

TEST(ReadLength, TakesWhatPeopleAndDrawingsSayAndNothingElse) {
    struct Case {
        const char* typed;
        std::optional<float> metres, centimetres;
    };
    const std::vector<Case> cases = {{"2.5", 2.5f, 2.5f},       {"2,5", 2.5f, 2.5f}, {"12", 12.0f, 12.0f},
                                     {" 3 ", 3.0f, 3.0f},       {"0", 0.0f, 0.0f},   {"5,00 m", 5.0f, 500},
                                     {"3m", 3.0f, 300},         {"3 M", 3.0f, 300},  {"90cm", 0.9f, 90},
                                     {"90,5 CM", 0.905f, 90.5f}};
    for (const auto& [typed, metres, centimetres] : cases) {
        EXPECT_EQ(ReadLength(typed), metres) << typed;
        EXPECT_EQ(ReadLength(typed, LengthUnit::Centimetre), centimetres) << typed;
    }
    // The empty text and "2.500,5", which becomes "2.500.5", hold no forbidden character, so the
    // number parser has to refuse them. "3 mm" loses one m as its unit and fails on the other.
    for (const char* typed :
         {"", " ", "m", "cm", ",", "-3", "+3", "3 0", "3 mm", "1e2", "2.500,5", "tres", "nan"})
        EXPECT_EQ(ReadLength(typed), std::nullopt) << typed;
}

}  // namespace
}  // namespace app
