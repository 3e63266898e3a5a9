/*
 * Turns an engine material, or the record of a chosen surface, into what the render service gets.
 * Both ways boil down to an id, a colour, a picture flag and one number, which meet in a single
 * lookup. An id among the catalogue's paints becomes a paint record that carries the palette
 * entry's own id; other ids pass through in a plain record.
 */
#include "app/home/render_nodes/render_material.h"

#include <algorithm>

#include "app/catalogue/assets/material_builder.h"
#include "app/catalogue/data_provider.h"
#include "app/core/utils.h"
#include "app/home/records/material_data.h"
#include "engine/graphics/material.h"

namespace app {

static const ColorsJson* FindColor(const MaterialLow& paint, engine::Color color) {
    const auto found = std::find_if(paint.colors.begin(), paint.colors.end(), [&](const ColorsJson& one) {
        // Transparency plays no part: the shown colour is compared as if opaque. An entry whose
        // hex text gives no colour matches nothing.
        return engine::Color::FromHex(one.color) == color.WithAlpha(1);
    });
    return found == paint.colors.end() ? nullptr : &*found;
}

std::shared_ptr<RenderMaterial> RenderMaterial::WithId(const std::string& id) {
    auto plain = std::make_shared<RenderMaterial>();
    plain->materialId = id;
    return plain;
}

static std::shared_ptr<RenderMaterial> Painted(const std::string& id, engine::Color shown, bool hasPicture,
                                               float glossiness) {
    const auto paint = DataProvider::Instance().allPaintMaterialsData->Find(id);
    if (!paint || !paint->low) return RenderMaterial::WithId(id);
    const ColorsJson* color = FindColor(*paint->low, shown);
    // A colour outside the palette falls back to the white entry; without one, the paint keeps the
    // id that was asked for.
    if (!color) color = FindColor(*paint->low, engine::Color::White());
    auto painted = std::make_shared<RenderPaintMaterial>();
    painted->materialId = color ? color->reference_id : engine::OptionalText(id);
    painted->materialBumpFactor = hasPicture ? 1 : 0;
    painted->materialIsShiny = glossiness < 1;
    return painted;
}

std::shared_ptr<RenderMaterial> RenderMaterial::Of(const engine::Material& material) {
    return Painted(Utils::GetMaterialNameId(material), material.GetColor(), HasPicture(material),
                   material.GetNumber("_Glossiness"));
}

std::shared_ptr<RenderMaterial> RenderMaterial::Of(const MaterialData& choice,
                                                   const engine::OptionalText& defaultId) {
    return Painted(choice.ExistData() ? choice.materialId : defaultId,
                   engine::Color::FromHex(choice.mainColor).value_or(engine::Color::White()),
                   choice.hasAlbedo, choice.roughness);
}

}  // namespace app
