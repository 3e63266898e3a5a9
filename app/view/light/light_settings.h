// Where the sun stands and how it colours the scene.
#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"

namespace app {

struct LightSettings {
    engine::Vector2 lightRotation;  // degrees: elevation, azimuth
    engine::Color lightColorTemperature;
};

}  // namespace app
