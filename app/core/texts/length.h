// Lengths as people read and type them, wherever that is.
#pragma once

#include <optional>
#include <string>

namespace app {

std::string InMetres(float length);     // "4,00 m", as it was measured
std::string PlainLength(float length);  // "4,2", where the unit stands beside it or once behind several

enum class LengthUnit { Metre, Centimetre };

// In the unit that is asked for, whichever was typed: "4", "4,2", "4.2 m" and "420 cm" are metres. Nothing
// for what has a sign, thousands marks or an exponent. What is too long or too short there, the asker knows.
std::optional<float> ReadLength(const std::string& typed, LengthUnit asked = LengthUnit::Metre);

}  // namespace app
