// How a light preset looks: the sun, the sky and the ground, and how long the film is exposed to them.
#pragma once

#include "app/view/light/light_mode.h"
#include "engine/math/color.h"

namespace app {

struct Daylight {
    float elevation;  // of the sun, in degrees; above 90 it stands behind
    float sunlight;   // in thousands of lux
    engine::Color sun;
    float skylight;  // times that of a clear day
    engine::Color sky, ground;
    float exposure;         // inside a room
    float outsideExposure;  // where the sun shines on everything

    static const Daylight& Of(LightMode mode);
};

}  // namespace app
