/*
 * Turns a preset, two angles and a chosen sky into settings of the sun, the environment, the
 * ground and the skyboxes. Presets pass through ShowMoment, which ends in ShowDaylight for what
 * also depends on the share of sunlight; angles pass through TurnSun, which tells listeners. When
 * a project is opened, the preset must come before the angles, because SetLightMode overwrites the
 * elevation.
 */
#include "app/view/light/directional_light_controller.h"

#include <algorithm>
#include <cmath>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/data_provider.h"
#include "app/home/current_project.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/render_nodes/render_view.h"
#include "app/home/static_resources.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/light/daylight.h"
#include "app/view/light/light_events.h"
#include "app/view/light/skybox_controller.h"
#include "engine/graphics/environment.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Color;
using engine::Environment;

static constexpr float NIGHT_AMBIENT = 0.35f;
static constexpr float DAY_REFLECTIONS = 1, NIGHT_REFLECTIONS = 0.5f;
static constexpr float DAY_SKY = 0.6f, NIGHT_SKY = 0.1f;  // exposure of the sky's picture
static constexpr Color PAPER{0.961f, 0.965f, 0.969f};     // what a plan is drawn on
static constexpr float INDOORS = 1, OUTDOORS = 0.8f;      // shares of the sunlight

// What a screen makes of light, and back.
static float ChannelOf(float light) {
    // The sRGB curve, straight near black and a power above. Light over 1 isn't cut off but
    // follows the power, which Share relies on.
    return light < 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}
static float LightOf(float channel) {
    return channel < 0.04045f ? channel / 12.92f : std::pow((channel + 0.055f) / 1.055f, 2.4f);
}
// The colour of a share of the light that has this one.
static Color Share(float share, Color of = Color::White()) {
    // The share is taken of the light and not of the channel: half of white comes out at about
    // 0.735.
    return {ChannelOf(LightOf(of.r) * share), ChannelOf(LightOf(of.g) * share),
            ChannelOf(LightOf(of.b) * share)};
}

static float DayAmbient() {
    return InputUtils::isMobile() ? 0.7f : 1;
}

engine::Light& DirectionalLightController::Sun() {
    return *StaticResources::Instance()->m_directionalLight;
}

// --- Presets ---

void DirectionalLightController::SetLightMode(LightMode mode) {
    // Read before ShowMoment overwrites it, since the event reports both presets.
    const LightMode previous = lastMode;
    ShowMoment(mode == LightMode::defaultMode ? LightMode::sunny : mode);
    SetXAxisRotation(Daylight::Of(lastMode).elevation);
    UIEvents::Trigger_LightToggleEvent(previous, lastMode);
}

void DirectionalLightController::ShowMoment(LightMode moment) {
    lastMode = moment;
    const Daylight& light = Daylight::Of(lastMode);
    SetSunColor(light.sun);
    // One preset has a sunlight of 0, which switches the light off altogether.
    Sun().SetEnabled(light.sunlight > 0);

    const bool isNight = lastMode == LightMode::night;
    // Has to precede ShowDaylight, which divides by this exposure.
    Get<SkyboxController>()->SetSkyboxExposure(isNight ? NIGHT_SKY : DAY_SKY);
    // Renders go by the ambient intensity. Here the rooms themselves tell how much light comes from all
    // sides, so the gradient gives back what the intensity takes.
    const float ambient = isNight ? NIGHT_AMBIENT : DayAmbient();
    Environment::SetAmbientIntensity(ambient);
    // At night 0.35 times a light of 2.86 makes 1 again, as 0.7 times 1.43 does on a mobile device
    // by day.
    Environment::SetGradient({Share(1 / ambient), Share(1 / ambient), Share(1 / ambient)});
    Environment::SetReflectionIntensity(isNight ? NIGHT_REFLECTIONS : DAY_REFLECTIONS);
    ShowDaylight();
}

// Goes through ShowMoment and not SetLightMode, so the angles stay and neither LightToggleEvent
// nor OnTurned is raised. The action must finish its work before it returns: whatever it puts off
// happens at night again.
void DirectionalLightController::ByDay(const std::function<void()>& action) {
    const LightMode moment = lastMode;
    if (moment == LightMode::night) ShowMoment(LightMode::sunny);
    action();
    if (moment == LightMode::night) ShowMoment(moment);
}

void DirectionalLightController::ShowDaylight() {
    const Daylight& light = Daylight::Of(lastMode);
    Sun().SetIntensity(light.sunlight * sunShare);
    // Comparing floats exactly works because sunShare is only ever given one of the two constants
    // or its initial 0.8, which counts as outdoors.
    Environment::SetExposure(sunShare == INDOORS ? light.exposure : light.outsideExposure);
    const auto& skies = *Get<SkyboxController>();
    skies.m_defaultSkybox->SetColor(light.sky);
    skies.m_defaultSkybox->SetNumber(light.skylight, "_Exposure");
    // The chosen sky keeps its exposure, by which renders go, so here its colour makes it as bright.
    skies.m_otherSkybox->SetColor(Share(light.skylight / skies.GetSkyboxExposure(), light.sky));
    // The film is looked up here and not watched, so the ground follows a change of film only
    // after another call.
    const bool isPlan = Environment::GetFilm() == engine::Film::Plan;
    StaticResources::Instance()->m_ground->SharedMaterial()->SetColor(isPlan ? PAPER : light.ground);
}

// --- The sun ---

void DirectionalLightController::SetXAxisRotation(float rot) {
    semiRadialSliderValue = rot;
    TurnSun();
}

void DirectionalLightController::SetYAxisRotation(float rot) {
    radialSliderValue = rot;
    TurnSun();
    Get<SkyboxController>()->SetSkyboxRotation(-rot);
}

void DirectionalLightController::TurnSun() {
    // Both angles are written from the fields, so that changing one keeps the other. Listeners are
    // told afterwards and find the new direction.
    Sun().Pose().SetEulerAngles({semiRadialSliderValue, radialSliderValue, 0});
    OnTurned.Raise();
}

void DirectionalLightController::SetSunColor(Color newColor) {
    Sun().SetColor(newColor);
}

void DirectionalLightController::AdjustIntensityIndoors() {
    SetSunShare(INDOORS);
}
void DirectionalLightController::AdjustIntensityOutdoors() {
    SetSunShare(OUTDOORS);
}

void DirectionalLightController::SetSunShare(float share) {
    sunShare = share;
    ShowDaylight();
}

// --- Projects ---

void DirectionalLightController::ResetEnvironment() {
    lastMode = LightMode::sunny;
    semiRadialSliderValue = defaultSunInclination;
    radialSliderValue = defaultSunRotation;
    lastHdriId = defaultHdrId;
}

void DirectionalLightController::StartNewDay() {
    ResetEnvironment();
    SetLightMode(LightMode::defaultMode);
    // SetLightMode turns the sun but not the sky; this call brings the sky round too.
    SetYAxisRotation(defaultSunRotation);
}

std::shared_ptr<DirectionalLightData> DirectionalLightController::GetData() const {
    auto data = Data::New<DirectionalLightData>();
    data->hdrToggleId = lastHdriId;
    data->lightMode = static_cast<int32_t>(lastMode);
    data->sliderRotation = {semiRadialSliderValue, std::fabs(radialSliderValue)};
    return data;
}

void DirectionalLightController::ConfigureDirectionalLight(
    const std::shared_ptr<DirectionalLightData>& record) {
    if (!record) return;
    // Checked before the cast, because the preset picks a row of a table. It takes defaultMode for
    // the highest value, so a preset added behind that one would be refused here.
    const bool isKnown =
        record->lightMode >= 0 && record->lightMode <= static_cast<int32_t>(LightMode::defaultMode);
    SetLightMode(isKnown ? static_cast<LightMode>(record->lightMode) : LightMode::defaultMode);
    // For example, {200, 40} is read as an elevation of 40 and an azimuth of 200, and {-30, 50} as
    // 50 and 30, while {60, 100} stays as it is.
    auto [elevation, azimuth] = record->sliderRotation;
    // Some files have the two the other way round.
    if (elevation > 180 || elevation < 0)
        std::tie(elevation, azimuth) = std::pair(std::fabs(azimuth), std::fabs(elevation));
    lastHdriId = record->hdrToggleId;
    SetXAxisRotation(elevation);
    SetYAxisRotation(azimuth);
    SetLoadedSkybox();
}

// --- The sky ---

void DirectionalLightController::ChooseSky(const HdriMaterialJson& sky, const SkyReady& onArrived) {
    lastHdriId = sky._id;
    // Marked here and not in ShowSky, since opening a project takes that way too and is no change.
    CurrentProject::Instance().projectHasChanges = true;
    ShowSky(sky, onArrived);
}

void DirectionalLightController::SetLoadedSkybox() {
    // The built-in sky goes up first and stays if the id isn't in the catalogue, or until the
    // download arrives.
    Get<SkyboxController>()->SetDefaultSkyboxTexture();
    const auto& skies = DataProvider::Instance().currentHdriMaterialsData->materialsInfo;
    const auto sky =
        std::find_if(skies.begin(), skies.end(), [this](const auto& one) { return one->_id == lastHdriId; });
    if (sky != skies.end()) ShowSky(**sky);
}

void DirectionalLightController::ShowSky(const HdriMaterialJson& sky, const SkyReady& onArrived) {
    // By the time the picture arrives, the controller may be gone or another sky wanted. If A is
    // chosen, then B, and A arrives last, its callback still runs but B stays on show.
    const auto show = [self = engine::Ref(*this), id = sky._id,
                       onArrived](const engine::Shared<engine::Texture>& picture) {
        if (onArrived) onArrived(picture);
        if (self && self->lastHdriId == id) self->Get<SkyboxController>()->SetSkyboxTexture(picture);
    };
    AssetResourceHandler::DownloadTextureById(sky.low.GetTexturePlatform(), sky._id, show);
}

// --- Renders ---

std::shared_ptr<RenderHdrData> DirectionalLightController::GetRenderHdriData() const {
    return std::make_shared<RenderHdrData>(
        RenderHdrData{lastHdriId, Environment::AmbientIntensity(), Environment::ReflectionIntensity()});
}

std::shared_ptr<LocationAndTimeDirectional> DirectionalLightController::GetRenderLocationAndTime() const {
    // The light shines along its forward axis, so the reverse points to the sun.
    return std::make_shared<LocationAndTimeDirectional>(LocationAndTimeDirectional{-Sun().Pose().Forward()});
}

}  // namespace app
