/*
 * Builds the surfaces that rays meet from the catalogue's JSON records. Make finds a record by id,
 * first among materials and then among paints, and fills in colour, numbers and flags; TextureOf
 * fetches pictures from the shop, and AddGrain paints wood or cloth where no picture came.
 * AddGrain has to run after both, since it looks at the texture and at the shade flag. A record of
 * the wrong shape ends in a default surface, not in an exception.
 */
#include "cloud/rendering/surface.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "cloud/rendering/waves.h"

namespace cloud::rendering {
namespace {

using Json = Shop::Json;

constexpr float WHITEST = 0.88f;  // even fresh paint takes some of the light

// The catalogue writes numbers as texts, or not at all.
float NumberIn(const Json& record, const char* name, float usual) {
    const auto found = record.find(name);
    if (found == record.end() || !found->is_string() || found->get_ref<const std::string&>().empty())
        return usual;
    // Reads as far as the text is a number: "0.5m" gives 0.5, and a text without digits gives 0
    // rather than the usual value.
    const float number = std::strtof(found->get_ref<const std::string&>().c_str(), nullptr);
    return std::isfinite(number) ? number : usual;
}

// --- What finishes without a texture lack ---

// A metre wide, with the fibres along x.
float WoodAt(float x, float y) {
    const float bent = y + 0.02f * Waves(x, y, 3, 5);
    // The sum runs from 0.8 to 1.12; Paint cuts off what is above 1.
    return 0.8f + 0.16f * Waves(x, bent, 2, 26) + 0.1f * Waves(x, bent, 5, 110) +
           0.06f * Waves(x, y, 12, 250);
}

// A quarter of a metre wide.
float ClothAt(float x, float y) {
    return 0.6f * Waves(x, y, 48, 48) + 0.4f * Waves(x, y, 90, 90);
}

constexpr int GRAIN_SIDE = 512;

Vector3 ThreadsAt(float x, float y) {
    constexpr float STEP = 1.f / GRAIN_SIDE;
    const float here = ClothAt(x, y);
    // The slopes towards the next texel on the right and the next one above. A step of 0.25
    // between texels leans the direction by 45 degrees.
    return Vector3{here - ClothAt(x + STEP, y), here - ClothAt(x, y + STEP), 0.25f}.Normalized();
}

}  // namespace

bool HasWord(const Json& record, std::initializer_list<const char*> words) {
    const auto filters = record.find("filters");
    if (filters == record.end() || !filters->contains("subType")) return false;
    const Json& list = filters->at("subType");
    return std::any_of(list.begin(), list.end(), [&](const Json& one) {
        // An entry has to equal a word entirely, and one that isn't a text throws, which Make
        // catches.
        return std::find(words.begin(), words.end(), one.get<std::string>()) != words.end();
    });
}

// Wood and cloth are told from plastic by their grain.
void Finisher::AddGrain(Surface& surface, const Json& material) const {
    // Painted once, at the first call, and shared by the surfaces from then on.
    static const auto WOOD = Texture::Paint(GRAIN_SIDE, Texture::Kind::Colors,
                                            [](float x, float y) { return Vector3::One() * WoodAt(x, y); });
    static const auto CLOTH = Texture::Paint(GRAIN_SIDE, Texture::Kind::Colors, [](float x, float y) {
        return Vector3::One() * (0.85f + 0.15f * ClothAt(x, y));
    });
    static const auto THREADS = Texture::Paint(GRAIN_SIDE, Texture::Kind::Directions, ThreadsAt);
    if (surface.texture) return;
    if (HasWord(material, {"madera"})) {
        surface.texture = WOOD;
        surface.tiling = {1, 1};
        surface.roughness = std::min(surface.roughness, 0.5f);
    } else if (HasWord(material, {"tela"}) && !surface.isShade) {
        surface.texture = CLOTH;
        surface.normals = THREADS;
        surface.relief = 0.8f;
        surface.tiling = {4, 4};
    }
}

std::shared_ptr<const Texture> Finisher::TextureOf(const Json& material, const char* use,
                                                   Texture::Kind kind) {
    const Json::json_pointer place("/low/" + std::string(use) + "/android/etc2/high");
    const std::string name = material.value(place, "");
    // The id is asked for only when there is a name, so a record without pictures may lack it.
    const auto file = name.empty() ? std::nullopt : shop.File("materials", material.at("_id"), name);
    return file ? Texture::Read(*file, kind) : nullptr;
}

Surface Finisher::Make(const std::string& id, bool isSmooth) try {
    Surface surface;
    auto material = shop.Record("materials", id);
    std::optional<engine::Color> color;
    const bool isPaint = !material && (material = shop.PaintWith(id));
    if (!material || !material->contains("low")) return surface;
    const Json& low = material->at("low");
    if (isPaint) {
        for (const Json& one : low.at("colors")) {
            // If an id is listed twice, the last one counts.
            if (one.at("reference_id") == id)
                color = engine::Color::FromHex(one.at("color").get<std::string>());
        }
    }
    if (!color) color = engine::Color::FromHex(low.value("albedoColor", "#CCCCCC"));
    if (color) surface.color = Linear(*color) * WHITEST;
    surface.roughness = std::clamp(NumberIn(low, "roughness_value", 0.8f), 0.f, 1.f);
    surface.metallic = std::clamp(NumberIn(low, "metallic_value", 0), 0.f, 1.f);
    surface.relief = NumberIn(low, "normal_value", 0.5f);
    surface.tiling = Vector2{1, 1} * NumberIn(low, "tiling_value", 1);
    surface.isBulb = HasWord(*material, {"luzpuntual", "luz puntual"});
    surface.isShade = HasWord(*material, {"_albedoemisor"});
    const std::string mode = low.value("renderingMode", "opaque");
    // The mode alone doesn't make glass: an alpha of 0.6 or more, or a colour that can't be read,
    // leaves it solid.
    surface.isGlass = (mode == "transparent" || mode == "fade") && color && color->a < 0.6f;
    if (!isPaint || !isSmooth) {
        surface.texture = TextureOf(*material, "albedo", Texture::Kind::Colors);
        surface.normals = TextureOf(*material, "normal", Texture::Kind::Directions);
    }
    AddGrain(surface, *material);
    // Floors are varnished, fired or polished.
    if (HasWord(*material, {"suelo"}))
        surface.roughness = std::min(surface.roughness, HasWord(*material, {"ceramica"}) ? 0.25f : 0.35f);
    return surface;
} catch (const Json::exception&) {
    // What was filled in before the fault is dropped too.
    return {};
}

}  // namespace cloud::rendering
