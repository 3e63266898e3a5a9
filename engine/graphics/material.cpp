#include "engine/graphics/material.h"

#include <algorithm>

#include "engine/graphics/draw_commands.h"

namespace engine {
namespace {

constexpr float ZERO = 0, ONE = 1, SOURCE_ALPHA = 5, ONE_MINUS_SOURCE_ALPHA = 10;  // blend factors, by number

struct Blending {
    BlendMode mode;
    float source, destination, writesDepth;
    int order;
    std::string_view keyword;
};
constexpr std::array BLENDINGS = {
    Blending{BlendMode::Opaque, ONE, ZERO, 1, -1, ""},
    Blending{BlendMode::Cutout, ONE, ZERO, 1, 2450, "_ALPHATEST_ON"},
    Blending{BlendMode::Fade, SOURCE_ALPHA, ONE_MINUS_SOURCE_ALPHA, 0, 3000, "_ALPHABLEND_ON"},
    Blending{BlendMode::Transparent, ONE, ONE_MINUS_SOURCE_ALPHA, 0, 3000, "_ALPHAPREMULTIPLY_ON"},
};

// In the order of what they are usually worth, below.
constexpr std::array<std::string_view, 11> NUMBER_NAMES = {
    "_Glossiness", "_BumpScale", "_Cutoff",   "_Exposure", "_Fill", "_SrcBlend",
    "_DstBlend",   "_ZWrite",    "_Metallic", "_Rotation", "_Mode"};

constexpr size_t PlaceOf(std::string_view property) {
    return std::find(NUMBER_NAMES.begin(), NUMBER_NAMES.end(), property) - NUMBER_NAMES.begin();
}
// For those that are known while this is compiled.
consteval size_t At(std::string_view property) {
    return PlaceOf(property);
}

draw::Look LookOf(std::string_view shader) {
    if (shader.starts_with("Skybox")) return draw::Look::Sky;
    if (shader == "Dissolve") return draw::Look::Dissolve;
    for (const std::string_view plain : {"Unlit", "Sprites", "UI"}) {
        if (shader.starts_with(plain)) return draw::Look::Unlit;
    }
    return draw::Look::Lit;
}

}  // namespace

const Material::Numbers Material::USUAL_NUMBERS = {0.5f, 1, 0.5f, 1, 2, ONE, ZERO, 1, 0, 0, 0};

Material::Material(std::string shader) : shader(std::move(shader)) {
    if (LookOf(this->shader) == draw::Look::Unlit && this->shader.starts_with("Sprites")) {
        SetBlendMode(BlendMode::Fade);
    }
}

void Material::SetShader(std::string newShader) {
    Set(shader, std::move(newShader), EVERYTHING);
}

Color Material::GetColor(std::string_view property) const {
    const auto found = colors.find(property);
    if (found != colors.end()) return found->second;
    return property == "_EmissionColor" ? Color::Black() : Color::White();
}

void Material::SetColor(Color color, std::string_view property) {
    Set(colors.try_emplace(std::string(property), GetColor(property)).first->second, color, EVERYTHING);
}

float Material::GetNumber(std::string_view property) const {
    return numbers.at(PlaceOf(property));
}

void Material::SetNumber(float number, std::string_view property) {
    Set(numbers.at(PlaceOf(property)), number, EVERYTHING);
}

Shared<Texture> Material::GetTexture(std::string_view property) const {
    const auto found = textures.find(property);
    return found != textures.end() && found->second ? found->second : nullptr;
}

void Material::SetTexture(Shared<Texture> texture, std::string_view property) {
    Set(textures[std::string(property)], std::move(texture), EVERYTHING);
}

void Material::SetTiling(Vector2 times) {
    Set(tiling, times, EVERYTHING);
}

void Material::SetOffset(Vector2 start) {
    Set(offset, start, EVERYTHING);
}

bool Material::HasKeyword(std::string_view keyword) const {
    return keywords.contains(keyword);
}

void Material::SetKeyword(std::string_view keyword, bool on) {
    if (HasKeyword(keyword) == on) return;
    if (on) {
        keywords.emplace(keyword);
    } else {
        keywords.erase(keywords.find(keyword));
    }
    Change(EVERYTHING);
}

void Material::SetBlendMode(BlendMode mode) {
    for (const Blending& blending : BLENDINGS) {
        if (!blending.keyword.empty()) SetKeyword(blending.keyword, blending.mode == mode);
        if (blending.mode != mode) continue;
        SetNumber(static_cast<float>(mode), "_Mode");
        SetNumber(blending.source, "_SrcBlend");
        SetNumber(blending.destination, "_DstBlend");
        SetNumber(blending.writesDepth, "_ZWrite");
        SetDrawOrder(blending.order);
    }
}

void Material::SetDrawOrder(int order) {
    Set(drawOrder, order, EVERYTHING);
}

void Material::SetDoubleSided(bool both) {
    Set(doubleSided, both, EVERYTHING);
}

Shared<Material> Material::Copy() const {
    auto copy = Shared<Material>::Make(shader);
    copy->name = name;
    copy->colors = colors;
    copy->numbers = numbers;
    copy->textures = textures;
    copy->keywords = keywords;
    copy->tiling = tiling;
    copy->offset = offset;
    copy->drawOrder = drawOrder;
    copy->doubleSided = doubleSided;
    return copy;
}

bool Material::LooksLike(const Material& other) const {
    // What has faded for a while is still made of the same.
    return shader == other.shader && GetColor().WithAlpha(1) == other.GetColor().WithAlpha(1) &&
           GetTexture() == other.GetTexture();
}

void Material::FreeContent() {
    colors.clear();
    textures.clear();
    keywords.clear();
}

// Materials may also be blended by setting the factors one by one, so these count and not the mode's name.
BlendMode Material::GetBlendMode() const {
    if (HasKeyword("_ALPHATEST_ON")) return BlendMode::Cutout;
    if (numbers[At("_DstBlend")] == ZERO) return BlendMode::Opaque;
    return numbers[At("_SrcBlend")] == SOURCE_ALPHA ? BlendMode::Fade : BlendMode::Transparent;
}

void Material::Tell(CommandBuffer& changes, uint32_t) {
    const auto map = [&](std::string_view property) { return Name(changes, GetTexture(property)); };
    const bool glows = HasKeyword("_EMISSION");
    const draw::Material told{
        .number = Number(),
        .look = static_cast<uint32_t>(LookOf(shader)),
        .blend = static_cast<uint32_t>(GetBlendMode()),
        .writesDepth = numbers[At("_ZWrite")] != 0,
        .doubleSided = doubleSided,
        .order = drawOrder,
        .color = GetColor(),
        .emission = glows ? GetColor("_EmissionColor") : Color::Black(),
        .roughness = numbers[At("_Glossiness")],
        .metallic = numbers[At("_Metallic")],
        .bump = numbers[At("_BumpScale")],
        .cutoff = numbers[At("_Cutoff")],
        .fill = numbers[At("_Fill")],
        .colorMap = map(TEXTURE),
        .roughnessMap = map("_SpecGlossMap"),
        .normalMap = map("_BumpMap"),
        .emissionMap = glows ? map("_EmissionMap") : 0,
        .tiling = tiling,
        .offset = offset,
        .rotation = numbers[At("_Rotation")],
        .exposure = numbers[At("_Exposure")],
    };
    draw::Put(changes, told);
}

}  // namespace engine
