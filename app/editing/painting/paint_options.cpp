/*
 * Reads colour, grain, finish and the presence of a picture from one material, so that they can be
 * put on another, such as one just fetched.
 */
#include "app/editing/painting/paint_options.h"

#include "app/catalogue/assets/material_builder.h"

namespace app {

void PaintOptions::SetMaterial(const engine::Material& material) {
    color = material.GetColor().WithAlpha(1);  // its wall may have faded
    normal = material.GetNumber(MATERIAL_BUMP_SCALE);
    roughness = material.GetNumber(MATERIAL_GLOSSINESS);
    hasAlbedo = HasPicture(material);
}

void PaintOptions::ApplyOptions(engine::Material& material) const {
    material.SetColor(color);
    material.SetNumber(normal, MATERIAL_BUMP_SCALE);
    material.SetNumber(roughness, MATERIAL_GLOSSINESS);
    // A picture is only ever taken off here: with hasAlbedo set, the material keeps whatever it
    // came with.
    if (!hasAlbedo) TakePictureOff(material);
}

}  // namespace app
