// The light that comes from everywhere.
#pragma once

#include "engine/math/vector.h"

namespace app {

struct LightEnvironmentSettings {
    engine::Vector3 environmentLightingColors;  // greys of sky, horizon and ground, in percent
    float reflectionsIntensityMultiplier = 1;
};

}  // namespace app
