// The light of lamps, on the walk and in photographs.
#pragma once

#include <array>

namespace app {

constexpr float LAMPLIGHT = 0.08f;  // of an intensity of one, in thousands of candela

enum class LightTemp { Warm, Neutral, Cold };

// By their numbers, as renders name them.
struct Warmth {
    const char* name;
    float kelvin;
};
constexpr std::array<Warmth, 3> WARMTHS = {{{"warm", 3000}, {"neutral", 4000}, {"cold", 5000}}};

}  // namespace app
