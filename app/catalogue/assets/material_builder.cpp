#include "app/catalogue/assets/material_builder.h"

#include "app/catalogue/assets/texture_compression_loader.h"
#include "engine/io/culture.h"

namespace app {

using engine::Material;
using engine::Shared;

static constexpr const char* SHADER = "Kelvarion/CustomAutodeskInteractive";
static constexpr float USUAL_BUMP_SCALE = 0.5f;

// Texts that are no numbers leave the material as it is.
static std::optional<float> NumberIn(const engine::Text& text) {
    const auto number = engine::ReadNumber(text, engine::INVARIANT);
    return number ? std::optional(static_cast<float>(*number)) : std::nullopt;
}

static engine::BlendMode BlendModeOf(const std::string& renderingMode) {
    if (renderingMode == "cutout") return engine::BlendMode::Cutout;
    if (renderingMode == "fade") return engine::BlendMode::Fade;
    if (renderingMode == "transparent") return engine::BlendMode::Transparent;
    return engine::BlendMode::Opaque;
}

static void SetValues(Material& material, const MaterialLow& low) {
    if (!low.renderingMode.empty()) material.SetBlendMode(BlendModeOf(low.renderingMode));
    if (const auto color = engine::Color::FromHex(low.albedoColor)) material.SetColor(*color);
    material.SetNumber(USUAL_BUMP_SCALE, "_BumpScale");
    const std::pair<const engine::Text&, const char*> numbers[] = {{low.metallic_value, "_Metallic"},
                                                                   {low.roughness_value, "_Glossiness"},
                                                                   {low.normal_value, "_BumpScale"},
                                                                   {low.alpha_cutout, "_Cutoff"}};
    for (const auto& [text, property] : numbers) {
        if (const auto number = NumberIn(text)) material.SetNumber(*number, property);
    }
    if (const auto times = NumberIn(low.tiling_value)) material.SetTiling({*times, *times});
    if (low.offset_value.size() != 2) return;
    const auto x = NumberIn(low.offset_value[0]), y = NumberIn(low.offset_value[1]);
    if (x && y) material.SetOffset({*x, *y});
}

struct TextureUse {
    TexturePlatform MaterialLow::*files;
    const char *property, *keyword;
};
static constexpr TextureUse USES[] = {{&MaterialLow::roughness, "_SpecGlossMap", "_SPECGLOSSMAP"},
                                      {&MaterialLow::albedo, "_MainTex", ""},
                                      {&MaterialLow::normal, "_BumpMap", "_NORMALMAP"},
                                      {&MaterialLow::emissor, "_EmissionMap", "_EMISSION"}};

static void Wear(Material& material, const TextureUse& use, const Shared<engine::Texture>& texture) {
    material.SetTexture(texture, use.property);
    if (*use.keyword) material.SetKeyword(use.keyword, true);
    if (use.files == &MaterialLow::emissor) material.SetColor(engine::Color::White(), "_EmissionColor");
}

void BuildMaterial(const MaterialJson& record, EntitySize size,
                   std::function<void(const Shared<Material>& material)> onMaterialReady) {
    const auto material = Shared<Material>::Make(SHADER);
    material->name = record._id;
    SetValues(*material, *record.low);
    const auto awaited = std::make_shared<size_t>(std::size(USES));
    for (const TextureUse& use : USES) {
        TextureCompressionLoader::Instance().GetTexture((*record.low).*use.files, record._id,
                                                        [=, &use](const Shared<engine::Texture>& texture) {
                                                            if (texture) Wear(*material, use, texture);
                                                            if (--*awaited == 0) onMaterialReady(material);
                                                        },
                                                        size, use.files == &MaterialLow::normal);
    }
}

}  // namespace app
