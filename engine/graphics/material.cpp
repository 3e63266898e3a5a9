#include "engine/graphics/material.h"

#include <array>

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

// What a property is worth that has never been set.
constexpr std::array<std::pair<std::string_view, float>, 9> USUAL_NUMBERS = {{
    {"_Glossiness", 0.5f},
    {"_BumpScale", 1},
    {"_Cutoff", 0.5f},
    {"_Exposure", 1},
    {"_Fill", 2},
    {"_SrcBlend", ONE},
    {"_DstBlend", ZERO},
    {"_ZWrite", 1},
    {"_Mode", 0},
}};

draw::Look LookOf(std::string_view shader) {
    if (shader.starts_with("Skybox")) return draw::Look::Sky;
    if (shader == "Dissolve") return draw::Look::Dissolve;
    for (const std::string_view plain : {"Unlit", "Sprites", "UI"}) {
        if (shader.starts_with(plain)) return draw::Look::Unlit;
    }
    return draw::Look::Lit;
}

}  // namespace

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
    const auto found = numbers.find(property);
    if (found != numbers.end()) return found->second;
    for (const auto& [name, usual] : USUAL_NUMBERS) {
        if (name == property) return usual;
    }
    return 0;
}

void Material::SetNumber(float number, std::string_view property) {
    Set(numbers.try_emplace(std::string(property), GetNumber(property)).first->second, number, EVERYTHING);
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
    numbers.clear();
    textures.clear();
    keywords.clear();
}

// Materials may also be blended by setting the factors one by one, so these count and not the mode's name.
BlendMode Material::GetBlendMode() const {
    if (HasKeyword("_ALPHATEST_ON")) return BlendMode::Cutout;
    if (GetNumber("_DstBlend") == ZERO) return BlendMode::Opaque;
    return GetNumber("_SrcBlend") == SOURCE_ALPHA ? BlendMode::Fade : BlendMode::Transparent;
}

void Material::Tell(CommandBuffer& changes, uint32_t) {
    const auto map = [&](std::string_view property) { return Name(changes, GetTexture(property)); };
    const bool glows = HasKeyword("_EMISSION");
    const draw::Material told{
        .number = Number(),
        .look = static_cast<uint32_t>(LookOf(shader)),
        .blend = static_cast<uint32_t>(GetBlendMode()),
        .writesDepth = GetNumber("_ZWrite") != 0,
        .doubleSided = doubleSided,
        .order = drawOrder,
        .color = GetColor(),
        .emission = glows ? GetColor("_EmissionColor") : Color::Black(),
        .roughness = GetNumber("_Glossiness"),
        .metallic = GetNumber("_Metallic"),
        .bump = GetNumber("_BumpScale"),
        .cutoff = GetNumber("_Cutoff"),
        .fill = GetNumber("_Fill"),
        .colorMap = map(TEXTURE),
        .roughnessMap = map("_SpecGlossMap"),
        .normalMap = map("_BumpMap"),
        .emissionMap = glows ? map("_EmissionMap") : 0,
        .tiling = tiling,
        .offset = offset,
        .rotation = GetNumber("_Rotation"),
        .exposure = GetNumber("_Exposure"),
    };
    draw::Put(changes, told);
}

}  // namespace engine
