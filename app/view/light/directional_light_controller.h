// The sun and the light around it: five presets, two angles and the sky that a project was given.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "app/view/light/light_mode.h"
#include "engine/graphics/texture.h"
#include "engine/math/color.h"
#include "engine/object/component.h"
#include "engine/time/event.h"

namespace engine {
class Light;
}

namespace app {

struct DirectionalLightData;
struct HdriMaterialJson;
struct LocationAndTimeDirectional;
struct RenderHdrData;

// Stands beside SkyboxController.
class DirectionalLightController final : public engine::Component {
public:
    static constexpr const char* defaultHdrId = "0HDR";  // the built-in sky
    static constexpr float defaultSunInclination = 130, defaultSunRotation = 15;

    // The sun was turned, as every preset and every project does.
    engine::Event<> OnTurned;

    // What a project stores. Setting these changes no light.
    LightMode lastMode = LightMode::sunny;
    std::string lastHdriId = defaultHdrId;
    float semiRadialSliderValue = defaultSunInclination;  // the sun's elevation; above 90 it stands behind
    float radialSliderValue = defaultSunRotation;         // its azimuth

    // --- Presets ---
    // Applied at once, never undone; the sun keeps its azimuth.
    void SetLightMode(LightMode mode);
    LightMode GetLightMode() const { return lastMode; }
    // In sunlight where it is night, which comes back afterwards: nobody else sees the day.
    void ByDay(const std::function<void()>& action);

    // --- The sun ---
    void SetXAxisRotation(float rot);  // elevation
    void SetYAxisRotation(float rot);  // azimuth; the sky turns with the sun
    void SetSunColor(engine::Color newColor);
    void AdjustIntensityIndoors();
    void AdjustIntensityOutdoors();

    // --- The sky ---
    using SkyReady = std::function<void(const engine::Shared<engine::Texture>& picture)>;
    // The project's from now on. Its picture shows once it has arrived, unless another one is wanted by then;
    // without any, the built-in sky does.
    void ChooseSky(const HdriMaterialJson& sky, const SkyReady& onArrived);

    // --- Projects ---
    void ResetEnvironment();  // what a new project stores
    void StartNewDay();       // and shows
    std::shared_ptr<DirectionalLightData> GetData() const;
    void ConfigureDirectionalLight(const std::shared_ptr<DirectionalLightData>& record);  // none: no change

    std::shared_ptr<RenderHdrData> GetRenderHdriData() const;
    std::shared_ptr<LocationAndTimeDirectional> GetRenderLocationAndTime() const;

    // Brings sky, ground and exposure in line with the preset and the film.
    void ShowDaylight();

    void OnCreated() override { SetLightMode(lastMode); }

private:
    static engine::Light& Sun();
    void ShowMoment(LightMode moment);  // the sun stays where it stands
    void SetSunShare(float share);
    void TurnSun();
    void SetLoadedSkybox();
    void ShowSky(const HdriMaterialJson& sky, const SkyReady& onArrived = {});

    float sunShare = 0.8f;
};

}  // namespace app
