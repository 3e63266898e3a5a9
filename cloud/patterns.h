// Surfaces that repeat without a seam, and skies, painted from a colour or two.
#pragma once

#include <string>

#include "cloud/picture.h"

namespace cloud {

bool IsPattern(const std::string& name);
float PatternSize(const std::string& name);  // metres after which it repeats in each direction
Picture DrawPattern(const std::string& name, const engine::Color& color, int size);  // all of it
// As lists show it: from near, and wider than high.
Picture DrawPatternTile(const std::string& name, const engine::Color& color, int width);

// The drops of rough paint as a normal map, which repeats like the patterns.
Picture DrawRoughness(int size);

struct Sky {
    engine::Color top, horizon, sun;
    float sunHeight = 0, sunTurn = 0;  // degrees above the horizon, and clockwise from the picture's middle
};
Picture DrawSky(const Sky& sky, int width);  // a whole turn wide, from straight up to straight down

}  // namespace cloud
