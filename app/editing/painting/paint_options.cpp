#include "app/editing/painting/paint_options.h"

namespace app {

void PaintOptions::SetMaterial(const engine::Material& material) {
    color = material.GetColor().WithAlpha(1);  // its wall may have faded
    normal = material.GetNumber(MATERIAL_BUMP_SCALE);
    roughness = material.GetNumber(MATERIAL_GLOSSINESS);
    hasAlbedo = bool(material.GetTexture());
}

void PaintOptions::ApplyOptions(engine::Material& material) const {
    material.SetColor(color);
    material.SetNumber(normal, MATERIAL_BUMP_SCALE);
    material.SetNumber(roughness, MATERIAL_GLOSSINESS);
    if (!hasAlbedo) material.SetTexture(nullptr);
}

}  // namespace app
