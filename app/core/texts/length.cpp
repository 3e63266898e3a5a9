/*
 * Writes lengths in the number format of the user's culture and reads typed ones with either
 * decimal mark. Reading takes off a unit first and parses the rest in a fixed culture, so the
 * device's settings don't change the result. The conversion to the unit asked for comes last.
 */
#include "app/core/texts/length.h"

#include <algorithm>

#include "app/core/texts/lower_case.h"
#include "app/core/texts/trimmed.h"
#include "engine/io/culture.h"

namespace app {

static std::string Write(float number, const char* pattern) {
    return engine::WriteNumber(number, pattern, engine::Host::Current().device.UserCulture());
}

std::string InMetres(float length) {
    return Write(length, "0.00") + " m";
}

std::string PlainLength(float length) {
    return Write(length, "0.##");
}

std::optional<float> ReadLength(const std::string& typed, LengthUnit asked) {
    std::string number = LowerCase(Trimmed(typed));
    LengthUnit unit = asked;
    if (number.ends_with('m')) {
        // "cm" ends with "m" too, so the longer unit has to be tested for.
        unit = number.ends_with("cm") ? LengthUnit::Centimetre : LengthUnit::Metre;
        number = Trimmed(number.substr(0, number.size() - (unit == LengthUnit::Metre ? 1 : 2)));
    }
    std::replace(number.begin(), number.end(), ',', '.');
    if (number.find_first_not_of("0123456789.") != std::string::npos) return {};
    auto length = engine::ReadNumber(number, engine::INVARIANT);
    if (!length) return {};
    // "90cm" asked for in metres gives 90 / 100 = 0.9; "3m" asked for in centimetres gives 3 * 100
    // = 300.
    if (unit != asked) *length = unit == LengthUnit::Metre ? *length * 100 : *length / 100;
    return static_cast<float>(*length);
}

}  // namespace app
