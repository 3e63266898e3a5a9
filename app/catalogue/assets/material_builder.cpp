/*
 * Builds a material from a catalogue record: plain values are set at once, then a texture is
 * requested for each entry of USES and put on when its callback comes. The callbacks share a
 * Progress that counts the answers, and the last one awaited hands the material to the caller and
 * says whether it is complete. A callback that comes after that still changes the same material,
 * so a texture can be supplied late.
 */
#include "app/catalogue/assets/material_builder.h"

#include "app/catalogue/assets/texture_compression_loader.h"
#include "engine/io/culture.h"

namespace app {

using engine::Material;
using engine::Shared;

static constexpr const char* SHADER = "Kelvarion/CustomAutodeskInteractive";
static constexpr float USUAL_BUMP_SCALE = 0.5f;

// Texts that are no numbers leave the material as it is.
static std::optional<float> NumberIn(const engine::OptionalText& text) {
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
    // Comes before the loop, so that a readable normal_value replaces it and 0.5 stays otherwise.
    material.SetNumber(USUAL_BUMP_SCALE, "_BumpScale");
    const std::pair<const engine::OptionalText&, const char*> numbers[] = {
        {low.metallic_value, "_Metallic"},
        {low.roughness_value, "_Glossiness"},
        {low.normal_value, "_BumpScale"},
        {low.alpha_cutout, "_Cutoff"}};
    for (const auto& [text, property] : numbers) {
        if (const auto number = NumberIn(text)) material.SetNumber(*number, property);
    }
    if (const auto times = NumberIn(low.tiling_value)) material.SetTiling({*times, *times});
    // The offset needs exactly two texts, and both must be numbers; one alone changes nothing.
    if (low.offset_value.size() != 2) return;
    const auto x = NumberIn(low.offset_value[0]), y = NumberIn(low.offset_value[1]);
    if (x && y) material.SetOffset({*x, *y});
}

// Ties a texture of the record to the shader property it fills and the keyword it switches on; an
// empty keyword means there is none to switch.
struct TextureUse {
    TexturePlatform MaterialLow::*files;
    const char *property, *keyword;
};
// Has to outlive BuildMaterial, because the callbacks keep references to these entries.
static constexpr TextureUse USES[] = {{&MaterialLow::roughness, "_SpecGlossMap", "_SPECGLOSSMAP"},
                                      {&MaterialLow::albedo, "_MainTex", ""},
                                      {&MaterialLow::normal, "_BumpMap", "_NORMALMAP"},
                                      {&MaterialLow::emissor, "_EmissionMap", "_EMISSION"}};

// Set while the picture has a file but no texture has come, so that HasPicture can tell a picture
// still on its way from one that was taken off.
static constexpr const char* AWAITS_PICTURE = "_AWAITS_MAINTEX";

bool HasPicture(const Material& material) {
    return material.GetTexture() || material.HasKeyword(AWAITS_PICTURE);
}

// Clears the keyword as well; otherwise a picture that arrives late would be put on again.
void TakePictureOff(Material& material) {
    material.SetTexture(nullptr);
    material.SetKeyword(AWAITS_PICTURE, false);
}

static void Wear(Material& material, const TextureUse& use, const Shared<engine::Texture>& texture) {
    material.SetTexture(texture, use.property);
    if (*use.keyword) material.SetKeyword(use.keyword, true);
    if (use.files == &MaterialLow::emissor) material.SetColor(engine::Color::White(), "_EmissionColor");
}

void BuildMaterial(const MaterialJson& record, EntitySize size,
                   std::function<void(const Shared<Material>& material, bool isComplete)> onMaterialReady) {
    const auto material = Shared<Material>::Make(SHADER);
    material->name = record._id;
    SetValues(*material, *record.low);
    struct Progress {
        // Starts at the full number before the first request, so that answers given within
        // GetTexture itself can't end the count early.
        size_t awaited = std::size(USES);
        bool isComplete = true;
    };
    const auto progress = std::make_shared<Progress>();
    for (const TextureUse& use : USES) {
        const TexturePlatform& files = (*record.low).*use.files;
        const bool hasFile = !TextureCompressionLoader::GetTexturePath(files, size).empty();
        const bool isPicture = use.files == &MaterialLow::albedo;
        const auto take = [=, &use](const Shared<engine::Texture>& texture) {
            const bool isLate = progress->awaited == 0;
            // Has to be worked out before the keyword is set below, since HasPicture reads it. A
            // late picture is dropped if TakePictureOff has run in the meantime.
            const bool isTakenOff = isLate && isPicture && !HasPicture(*material);
            if (texture && !isTakenOff) Wear(*material, use, texture);
            if (isPicture) material->SetKeyword(AWAITS_PICTURE, !texture && hasFile);
            if (isLate) return;
            // A lacking texture makes the material incomplete only if there is a file for it at
            // this size.
            progress->isComplete = progress->isComplete && (texture || !hasFile);
            if (--progress->awaited == 0) onMaterialReady(material, progress->isComplete);
        };
        // Asked for even without a file, because the count waits for an answer to every use.
        TextureCompressionLoader::Instance().GetTexture(files, record._id, take, size,
                                                        use.files == &MaterialLow::normal);
    }
}

}  // namespace app
