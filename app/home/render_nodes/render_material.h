// What meshes are made of in the scene that the render service gets: the catalogue's materials, paints and
// light.
#pragma once

#include <memory>

#include "app/home/records/records_fwd.h"
#include "engine/io/record.h"

namespace engine {
class Material;
}  // namespace engine

namespace app {

struct RenderMaterial {
    engine::OptionalText materialId;  // in the catalogue; absent for what only shines

    virtual ~RenderMaterial() = default;
    static std::shared_ptr<RenderMaterial> Of(const engine::Material& material);
    // As it was chosen for a surface, also while it is on its way to this device.
    static std::shared_ptr<RenderMaterial> Of(const MaterialData& choice,
                                              const engine::OptionalText& defaultId);
    static std::shared_ptr<RenderMaterial> WithId(const std::string& id);

    ZELMORA_RECORD(RenderMaterial, materialId)
};

// In one colour of its palette, which has an id of its own.
struct RenderPaintMaterial : RenderMaterial {
    float materialBumpFactor = 0;
    bool materialIsShiny = false;

    ZELMORA_DERIVED_RECORD(RenderPaintMaterial, RenderMaterial, materialBumpFactor, materialIsShiny)
};

// --- Light ---

struct RenderLight {
    engine::OptionalText status = "on";  // or "off"
    engine::OptionalText color;          // "warm", "neutral", "cold" or "rgb"

    virtual ~RenderLight() = default;
    ZELMORA_RECORD(RenderLight, status, color)
};

// Of a lamp.
struct RenderLightSettings : RenderLight {
    float intensity = 0;

    ZELMORA_DERIVED_RECORD(RenderLightSettings, RenderLight, intensity)
};

struct LightColor {
    float r = 0, g = 0, b = 0;

    ZELMORA_RECORD(LightColor, r, g, b)
};

struct Luminance {
    engine::OptionalText luminanceType = "lumen";  // or "luminance", "lux"
    float value = 0;

    ZELMORA_RECORD(Luminance, luminanceType, value)
};

struct RenderMaterialLuminanceSettings : RenderLight {
    LightColor colorRGB;
    Luminance emitterValues;

    ZELMORA_DERIVED_RECORD(RenderMaterialLuminanceSettings, RenderLight, colorRGB, emitterValues)
};

struct RenderEmissiveMaterial : RenderMaterial {
    std::shared_ptr<RenderLight> lightSettings;

    ZELMORA_DERIVED_RECORD(RenderEmissiveMaterial, RenderMaterial, lightSettings)
};

}  // namespace app
