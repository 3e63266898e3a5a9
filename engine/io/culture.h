// Numbers and dates as people write them, by patterns such as "#.00" and "dd/MM/yyyy".
#pragma once

#include <ctime>
#include <optional>
#include <string>
#include <string_view>

#include "engine/host.h"

namespace engine {

// What programs write for one another is the same everywhere.
inline const Culture INVARIANT{
    .language = "en", .decimalPoint = '.', .groupMark = ',', .datePattern = "MM/dd/yyyy"};

// 0 is a digit that is always written, # one that is written when there is one, a comma among them asks for
// thousands marks: 1234.5 is "1234,50" by "#.00", "1.234,5" by "#,##0.##" and "01235" by "00000" in Spanish.
// Other characters stand as they are. Halves are rounded away from zero.
std::string WriteNumber(double number, std::string_view pattern, const Culture& culture);
// The shortest text that reads back as the same number, without thousands marks.
std::string WriteNumber(float number, const Culture& culture);

// Blanks around, a sign, thousands marks and an exponent are fine; anything else is no number.
std::optional<double> ReadNumber(std::string_view text, const Culture& culture);

// yyyy, MM, dd, HH (0 to 23), hh (1 to 12), mm, ss and tt (AM or PM); other characters stand as they are.
std::string WriteDate(const std::tm& date, std::string_view pattern);
// Nothing when the text doesn't follow the pattern or there is no such day or time.
std::optional<std::tm> ReadDate(std::string_view text, std::string_view pattern);

std::tm LocalTime(std::time_t seconds = std::time(nullptr));

}  // namespace engine
