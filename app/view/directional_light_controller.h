// The sun and the light around it: five presets, two angles and the sky that a project was given.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>

#include "app/view/light_environment_settings.h"
#include "app/view/light_mode.h"
#include "app/view/light_settings.h"
#include "engine/graphics/light.h"

namespace app {

struct DirectionalLightData;
struct LocationAndTimeDirectional;
struct RenderHdrData;

class DirectionalLightController final : public engine::Component {
public:
    static constexpr const char* defaultHdrId = "0HDR";                           // the built-in sky
    static constexpr float defaultSunInclination = 130, defaultSunRotation = 15;  // elevation and azimuth
    static constexpr float defaultSkyBoxExposure = 0.6f;

    // What a project stores. Setting these changes no light.
    LightMode lastMode = LightMode::sunny;
    std::string lastHdriId = defaultHdrId;
    float semiRadialSliderValue = defaultSunInclination, radialSliderValue = defaultSunRotation;

    // --- Presets: applied at once, never undone. The callback hears the preset's elevation and azimuth ---
    using SliderChange = std::function<void(float elevation, float azimuth)>;
    void SetLightMode(LightMode mode, SliderChange onSliderChange = nullptr);
    LightMode GetLightMode() const { return lastMode; }

    // --- The sun, in degrees ---
    void SetXAxisRotation(float rot);  // elevation
    void SetYAxisRotation(float rot);  // azimuth
    void SetSunColor(engine::Color newColor);
    void AdjustIntensityIndoors();
    void AdjustIntensityOutdoors();

    // --- Projects ---
    void ResetEnvironment();  // what a new project stores
    std::shared_ptr<DirectionalLightData> GetData() const;
    void ConfigureDirectionalLight(const std::shared_ptr<DirectionalLightData>& record);  // none: no change

    // --- For the description of a scene to be rendered ---
    std::shared_ptr<RenderHdrData> GetRenderHdriData() const;
    std::shared_ptr<LocationAndTimeDirectional> GetRenderLocationAndTime() const;  // towards the sun

    void OnStart() override;
};

}  // namespace app
