#include "app/home/render_nodes/render_material.h"

#include <algorithm>

#include "app/catalogue/data_provider.h"
#include "app/core/utils.h"
#include "engine/graphics/material.h"

namespace app {

static const ColorsJson* FindColor(const MaterialLow& paint, engine::Color color) {
    const auto found = std::find_if(paint.colors.begin(), paint.colors.end(), [&](const ColorsJson& one) {
        return engine::Color::FromHex(one.color) == color.WithAlpha(1);
    });
    return found == paint.colors.end() ? nullptr : &*found;
}

std::shared_ptr<RenderMaterial> RenderMaterial::WithId(const std::string& id) {
    auto plain = std::make_shared<RenderMaterial>();
    plain->materialId = id;
    return plain;
}

std::shared_ptr<RenderMaterial> RenderMaterial::Of(const engine::Material& material) {
    const std::string id = Utils::GetMaterialNameId(material);
    const auto paint = DataProvider::Instance().allPaintMaterialsData->Find(id);
    if (!paint || !paint->low) return WithId(id);
    const ColorsJson* color = FindColor(*paint->low, material.GetColor());
    if (!color) color = FindColor(*paint->low, engine::Color::White());
    auto painted = std::make_shared<RenderPaintMaterial>();
    painted->materialId = color ? color->reference_id : engine::Text(id);
    painted->materialBumpFactor = material.GetTexture() ? 1 : 0;
    painted->materialIsShiny = material.GetNumber("_Glossiness") < 1;
    return painted;
}

}  // namespace app
