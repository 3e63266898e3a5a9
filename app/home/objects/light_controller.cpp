/*
 * Switches, dims and tints a lamp: its Light components and the glowing parts of its model change
 * together. TurnLight, SetLightIntensity and SetColorTemperature each apply one value and remember
 * it in a field, and both switching and tinting end in SetColorToEmissiveMaterial, which reads the
 * remembered temperature. Records are written from these fields and read back through the same
 * setters, in an order that matters because TurnLight also changes the mode.
 */
#include "app/home/objects/light_controller.h"

#include <algorithm>
#include <array>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/material_json.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/records/object_data.h"
#include "app/home/render_nodes/render_view.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Color;
using engine::Light;
using engine::LightKind;
using engine::MeshRenderer;
using engine::ShadowCasting;

static constexpr float GLOW = 1.5f;         // of bulbs
static constexpr float SHADE_GLOW = 0.32f;  // brighter than the wall behind it; by day it hardly shows

static const Warmth& WarmthOf(LightTemp temperature) {
    // The order of LightTemp must stay that of WARMTHS, so Warm, which is 0, finds 3000 kelvin. A
    // number out of range would make at() throw; TemperatureOf keeps stored ones within it.
    return WARMTHS.at(static_cast<size_t>(temperature));
}

void LightController::OnCreated() {
    TurnLight(true);
    SetLightIntensity(1);
    SetColorTemperature(LightTemp::Neutral, true);
}

void LightController::AddBulb(engine::Vector3 place) {
    engine::SceneObject& bulb = engine::Scene::Create("Bulb", &Owner());
    bulb.pose.SetPosition(place);
    // The copy takes over the first light's settings as they are now. Being below the owner, the
    // new bulb is found by Lights() from then on and follows every later change.
    bulb.Add<Light>(*Get<Light>()).SetEnabled(LastStatus);
}

std::vector<Light*> LightController::Lights() const {
    // Searched anew on each call, so bulbs added meanwhile are included. Those in inactive objects
    // count too, or they would come back with outdated settings.
    return Owner().GetAllBelow<Light>(engine::Inactive::Include);
}

void LightController::TurnLight(bool isOn) {
    for (Light* light : Lights()) light->SetEnabled(isOn);
    LastStatus = isOn;
    // This overwrites whatever mode was there, also one that came from a record.
    mode = isOn ? EACH_PIXEL : AUTOMATIC;
    SetColorToEmissiveMaterial(isOn);
}

void LightController::SetLightIntensity(float value) {
    // The lights get the scaled value, the field keeps the plain one: an intensity of 1 is stored
    // as 1 and shines with 0.08 thousand candela.
    for (Light* light : Lights()) light->SetIntensity(value * LAMPLIGHT);
    CurrentIntensity = value;
}

// The flag only decides how the materials look; it neither switches the lights nor changes
// LastStatus. A temperature chosen while the lamp is off is kept and used when TurnLight comes
// through the same method.
void LightController::SetColorTemperature(LightTemp lightTemp, bool isOn) {
    CurrentTemp = lightTemp;
    SetColorToEmissiveMaterial(isOn);
}

// --- Bulbs ---

static std::shared_ptr<ObjectJson> ProductOf(const engine::SceneObject& lamp) {
    // A lamp in neither kind of entity has no product, and its materials are then left alone.
    if (const auto* standing = lamp.GetAbove<Object3dEntity>()) return standing->m_objectJson;
    if (const auto* hanging = lamp.GetAbove<WallObject3dEntity>()) return hanging->m_objectJson;
    return nullptr;
}

// Calls the action with the lamp's own copies of those materials that are of a kind. Another lamp of the same
// model keeps its colours.
template <class Action>
static void ChangeMaterials(const ObjectJson& product, MeshRenderer& surface, const char* kind,
                            const Action& action) {
    for (const auto& record : product.low.materialJson) {
        if (!record || !HasAnyWord(record->filters.subType, {kind})) continue;
        for (int part = 0; part < static_cast<int>(surface.SharedMaterials().size()); ++part) {
            const auto shared = surface.SharedMaterial(part);
            // The id may stand anywhere in the material's name. The own copy is requested only
            // after a match, so the other parts keep sharing theirs.
            if (shared && shared->name.find(record->_id) != std::string::npos)
                action(*surface.OwnMaterial(part));
        }
    }
}

void LightController::SetColorToEmissiveMaterial(bool isOn) {
    auto* surface = Owner().GetAbove<MeshRenderer>();
    if (!surface) return;
    // Set before the product is looked up, so it also applies to lamps without one. While lit, the
    // lamp's body doesn't block its own light but still casts a shadow in the sun.
    surface->SetCastsShadows(isOn ? ShadowCasting::OfSunOnly : ShadowCasting::On);
    const auto product = ProductOf(Owner());
    if (!product) return;
    const float kelvin = WarmthOf(CurrentTemp).kelvin;
    const Color white = engine::WhiteOf(kelvin);
    // Off means plain white without emission, and the rest is skipped. Lit, the emission is the
    // colour times the glow: a channel of 0.8 with GLOW becomes 1.2.
    const auto tint = [&](engine::Material& material, Color color, float glow) {
        material.SetColor(isOn ? color : Color::White());
        material.SetKeyword("_EMISSION", isOn);
        if (!isOn) return;
        material.SetColor({color.r * glow, color.g * glow, color.b * glow, glow}, "_EmissionColor");
        for (Light* light : Lights()) light->SetKelvin(kelvin);
    };
    ChangeMaterials(*product, *surface, "emisor", [&](engine::Material& bulb) { tint(bulb, white, GLOW); });
    ChangeMaterials(*product, *surface, "_albedoemisor", [&](engine::Material& shade) {
        // Half way to pure white, so the shade is tinted less than the bulb: a channel of 0.6
        // becomes 0.8, and its emission 0.8 * 0.32 = 0.256.
        tint(shade, Color::Lerp(white, Color::White(), 0.5f), SHADE_GLOW);
    });
}

// --- Records ---

LightData LightController::GetLightData() const {
    return {.type = type,
            .range = Get<Light>()->Range(),
            .lightTemp = static_cast<int32_t>(CurrentTemp),
            .mode = mode,
            .intensity = CurrentIntensity,
            .turnStatus = LastStatus};
}

static LightTemp TemperatureOf(const LightData& lightData) {
    // Numbers outside 0 to 2 fall back to Neutral, so a stored 7 gives 4000 kelvin.
    const bool isTemperature =
        lightData.lightTemp >= 0 && lightData.lightTemp <= static_cast<int32_t>(LightTemp::Cold);
    return isTemperature ? static_cast<LightTemp>(lightData.lightTemp) : LightTemp::Neutral;
}

void LightController::SetLightData(const LightData& lightData) {
    Light& light = *Get<Light>();
    // The position in this list is the number in the file. An unknown one such as 5 shines as a
    // point light, but the field keeps the 5 and GetLightData writes it back unchanged.
    constexpr std::array KINDS = {LightKind::Spot, LightKind::Sun, LightKind::Point};
    type = lightData.type;
    const bool isKind = type >= 0 && type < static_cast<int32_t>(KINDS.size());
    light.SetKind(isKind ? KINDS[static_cast<size_t>(type)] : LightKind::Point);
    light.SetRange(lightData.range);
    SetLightIntensity(lightData.intensity);
    TurnLight(lightData.turnStatus);
    // Must follow TurnLight, which has just replaced the mode by its own.
    mode = lightData.mode;
    SetColorTemperature(TemperatureOf(lightData), LastStatus);
}

std::shared_ptr<RenderLightSettings> LightController::GetRenderLightData() const {
    auto settings = std::make_shared<RenderLightSettings>();
    settings->status = LastStatus ? "on" : "off";
    settings->color = WarmthOf(CurrentTemp).name;
    settings->intensity = CurrentIntensity;
    return settings;
}

std::shared_ptr<RenderLightSettings> LightController::GetRenderLightData(const LightData* lightData) {
    // This controller belongs to no object, so its fields are filled directly; the setters would
    // look for lights. For null the defaults of the fields remain: on, neutral and an intensity of
    // 1.
    LightController coming;
    if (lightData) {
        coming.CurrentIntensity = lightData->intensity;
        coming.CurrentTemp = TemperatureOf(*lightData);
        coming.LastStatus = lightData->turnStatus;
    }
    return coming.GetRenderLightData();
}

}  // namespace app
