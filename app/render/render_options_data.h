// What an edition wants its renders to look like: the light for each hour and kind of room, and the settings
// that all pictures share.
#pragma once

#include "app/render/render_scene_data.h"
#include "app/rooms/location_type.h"
#include "app/view/light/light_mode.h"

namespace app {

struct CyclesEnvironmentOptions {
    LightMode EnvironmentMode = LightMode::sunny;
    app::LocationType LocationType = app::LocationType::Interior;
    float filmExposure = 0;
    engine::Text colorLook;
    float iblLayerIntensity = 1;
    engine::Text envType = "ImageBased";
    RenderSunTemperature sun;

    CyclesRenderEnvironment CreateEnvironmentNode() const;  // with sky and sun as they are now

    ZELMORA_RECORD(CyclesEnvironmentOptions, EnvironmentMode, LocationType, filmExposure, colorLook,
                   iblLayerIntensity, envType, sun)
};

struct CyclesRenderOptionsData : RenderOptionsData {
    std::vector<CyclesEnvironmentOptions> EnvironmentOptionsList;
    engine::Text dependenciesType, axisSetup;
    CyclesRenderSettings renderSettings, previewRenderSettings;

    // The edition's, or the built-in ones where it has none.
    static const CyclesRenderOptionsData& Installed();
    // The first one when there is none for that light and room.
    const CyclesEnvironmentOptions& GetEnvironmentMode(LightMode mode, LocationType locationType) const;

    ZELMORA_DERIVED_RECORD(CyclesRenderOptionsData, RenderOptionsData, EnvironmentOptionsList,
                           dependenciesType, axisSetup, renderSettings, previewRenderSettings)
};

}  // namespace app
