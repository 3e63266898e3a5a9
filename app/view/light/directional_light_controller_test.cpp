/*
 * Drives the controller through presets, angles and stored records, then reads back what the
 * light, the environment and the sky hold. Open plays the part of loading a project. Where a test
 * resets, it sets a preset afterwards, because the reset alone changes stored values and no light.
 */
#include "app/view/light/directional_light_controller.h"

#include <gtest/gtest.h>

#include "app/home/records/scene_entity_data.h"
#include "app/home/render_nodes/render_view.h"
#include "app/home/static_resources.h"
#include "app/view/light/daylight.h"
#include "app/view/light/skybox_controller.h"
#include "app/view/scenery.h"
#include "app/view/test_view.h"
#include "engine/graphics/environment.h"
#include "engine/graphics/light.h"

namespace app {

class Sun : public testing::Test, public TestView {
protected:
    // Members are bound after the base classes are constructed, so whatever TestView sets up
    // already exists.
    DirectionalLightController& controller = *Scenery::Instance().m_dirLightController;
    const SkyboxController& sky = *Scenery::Instance().m_skyboxController;
    const engine::Light& light = *StaticResources::Instance()->m_directionalLight;

    void Open(float elevation, float azimuth, LightMode mode = LightMode::dawn) {
        auto record = std::make_shared<DirectionalLightData>();
        record->lightMode = static_cast<int32_t>(mode);
        record->sliderRotation = {elevation, azimuth};
        controller.ConfigureDirectionalLight(record);
    }
};

TEST_F(Sun, ChangesWithThePreset) {
    // Cloudy comes before night so that night has to switch the light on again.
    controller.SetLightMode(LightMode::cloudy);
    EXPECT_FALSE(light.IsEnabled());
    controller.SetLightMode(LightMode::night);
    EXPECT_TRUE(light.IsEnabled());
    EXPECT_FLOAT_EQ(engine::Environment::AmbientIntensity(), 0.35f);
    EXPECT_LT(controller.GetRenderHdriData()->hdrReflectionsIntensity, 1);
    EXPECT_FLOAT_EQ(sky.GetSkyboxExposure(), 0.1f);
    controller.SetLightMode(LightMode::defaultMode);
    EXPECT_EQ(controller.GetLightMode(), LightMode::sunny);
    EXPECT_FLOAT_EQ(sky.GetSkyboxExposure(), 0.6f);
    EXPECT_FLOAT_EQ(controller.GetRenderHdriData()->hdrReflectionsIntensity, 1);
    EXPECT_FLOAT_EQ(engine::Environment::AmbientIntensity(), 1);
    // The device is asked only while a preset is applied, so one must follow before the ambient
    // light changes.
    application.device.isHandheld = true;
    controller.SetLightMode(LightMode::dawn);
    EXPECT_FLOAT_EQ(engine::Environment::AmbientIntensity(), 0.7f);
}

TEST_F(Sun, AChosenSkyIsAsDarkAtNightAsTheBuiltInOne) {
    constexpr float A_CHANNELS_LIGHT = 1 / 12.92f;  // of dark ones
    controller.SetLightMode(LightMode::night);
    // The night sky's blue is 1, so only the share is left in that channel: 0.0004 * 12.92 =
    // 0.00517. Dividing by 12.92 and multiplying by the exposure of 0.1 gives 0.00004, the
    // skylight of the preset.
    EXPECT_NEAR(sky.m_otherSkybox->GetColor().b * A_CHANNELS_LIGHT * sky.GetSkyboxExposure() /
                    Daylight::Of(LightMode::night).skylight,
                1, 0.01f);
}

TEST_F(Sun, StandsWhereTheProjectPutIt) {
    struct Case {
        float storedElevation, storedAzimuth, elevation, azimuth;
    };
    // The first two were stored the other way round.
    for (const auto& [storedElevation, storedAzimuth, elevation, azimuth] :
         {Case{200, 40, 40, 200}, {-30, 50, 50, 30}, {60, 100, 60, 100}}) {
        // 200 lies above 180 and -30 below 0, which is how the controller recognises a swapped
        // pair; it drops the sign as well.
        Open(storedElevation, storedAzimuth);
        EXPECT_FLOAT_EQ(controller.semiRadialSliderValue, elevation);
        EXPECT_FLOAT_EQ(controller.radialSliderValue, azimuth);
        const auto expected = engine::Quaternion::Euler(elevation, azimuth, 0) * engine::Vector3::Forward();
        EXPECT_EQ(light.Pose().Forward(), expected);
    }
}

TEST_F(Sun, LooksTheSameAfterReopening) {
    controller.SetLightMode(LightMode::sunset);
    controller.SetYAxisRotation(120);
    const auto stored = controller.GetData();
    const float skyRotation = sky.GetSkyboxRotation();
    const engine::Vector3 direction = light.Pose().Forward();

    // Moves the preset and the sun away, so that the checks of both can pass only if loading
    // brings them back.
    controller.ResetEnvironment();
    controller.SetLightMode(LightMode::defaultMode);
    controller.ConfigureDirectionalLight(stored);
    EXPECT_EQ(controller.GetLightMode(), LightMode::sunset);
    EXPECT_EQ(sky.GetSkyboxRotation(), skyRotation);
    EXPECT_EQ(light.Pose().Forward(), direction);
}

TEST_F(Sun, StartsEveryProjectAlike) {
    const engine::Vector3 first = light.Pose().Forward();
    Open(60, 100);
    controller.ResetEnvironment();
    // Turns the sun with the azimuth that the reset left in the fields and the elevation of the
    // preset.
    controller.SetLightMode(LightMode::defaultMode);
    EXPECT_EQ(light.Pose().Forward(), first);
    EXPECT_EQ(controller.GetData()->hdrToggleId, "0HDR");
}

TEST_F(Sun, TakesAnUnknownPresetForTheUsualOne) {
    // 77 would reach far past the five rows of presets if it were used as it is. The angles are
    // ordinary, so only the preset is put to the test.
    Open(60, 100, static_cast<LightMode>(77));
    EXPECT_EQ(controller.GetLightMode(), LightMode::sunny);
}

}  // namespace app
