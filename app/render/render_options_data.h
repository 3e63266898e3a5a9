// What an edition wants its renders to look like: the light for each hour and kind of room, and the settings
// that all pictures share. Its class says which engine makes them.
#pragma once

#include "app/home/rooms/location_type.h"
#include "app/render/render_scene_data.h"
#include "app/view/light/light_mode.h"

namespace app {

struct RenderOrder;

struct CyclesEnvironmentOptions {
    LightMode EnvironmentMode = LightMode::sunny;
    app::LocationType LocationType = app::LocationType::Interior;
    float filmExposure = 0;
    engine::OptionalText colorLook;
    float iblLayerIntensity = 1;
    engine::OptionalText envType = "ImageBased";
    RenderSunTemperature sun;

    CyclesRenderEnvironment CreateEnvironmentNode() const;  // with sky and sun as they are now

    ZELMORA_RECORD(CyclesEnvironmentOptions, EnvironmentMode, LocationType, filmExposure, colorLook,
                   iblLayerIntensity, envType, sun)
};

struct EngineOptionsData : RenderOptionsData {
    std::vector<CyclesEnvironmentOptions> EnvironmentOptionsList;
    engine::OptionalText axisSetup;

    // The edition's, or the built-in ones where it has none.
    static const EngineOptionsData& Installed();
    // The first one when there is none for that light and room.
    const CyclesEnvironmentOptions& GetEnvironmentMode(LightMode mode, LocationType locationType) const;
    // What the engine reads, still without the home.
    virtual std::shared_ptr<RenderSceneDataBase> CreateRenderSceneData(
        const RenderOrder& order, const CyclesRenderEnvironment& environment) const = 0;

    ZELMORA_DERIVED_RECORD(EngineOptionsData, RenderOptionsData, EnvironmentOptionsList, axisSetup)
};

struct CyclesRenderOptionsData : EngineOptionsData {
    engine::OptionalText dependenciesType;
    CyclesRenderSettings renderSettings, previewRenderSettings;

    std::shared_ptr<RenderSceneDataBase> CreateRenderSceneData(
        const RenderOrder& order, const CyclesRenderEnvironment& environment) const override;

    ZELMORA_DERIVED_RECORD(CyclesRenderOptionsData, EngineOptionsData, dependenciesType, renderSettings,
                           previewRenderSettings)
};

struct VorlaneRenderOptionsData : EngineOptionsData {
    RenderSettings renderSettings;

    std::shared_ptr<RenderSceneDataBase> CreateRenderSceneData(
        const RenderOrder& order, const CyclesRenderEnvironment& environment) const override;

    ZELMORA_DERIVED_RECORD(VorlaneRenderOptionsData, EngineOptionsData, renderSettings)
};

}  // namespace app
