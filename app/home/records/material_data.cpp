/*
 * Carries the look of a surface between its stored record and an engine material: SetData reads it
 * and ApplyPaintOptionsToMaterial writes it back. Fields that were never set leave the material's
 * own values alone.
 */
#include "app/home/records/material_data.h"

#include "app/catalogue/assets/material_builder.h"
#include "app/core/utils.h"
#include "engine/graphics/material.h"

namespace app {

using engine::Color;
using engine::Material;

static constexpr std::string_view BUMP_SCALE = "_BumpScale", GLOSSINESS = "_Glossiness";

std::shared_ptr<MaterialData> MaterialData::Make(const engine::OptionalText& defaultMaterialId) {
    auto data = New<MaterialData>();
    data->materialId = defaultMaterialId.empty() ? "" : defaultMaterialId;
    data->mainColor = "";
    // Zero is a usable value for both, so the unset state needs a marker of its own.
    data->normal = data->roughness = NOT_SET;
    data->hasAlbedo = true;
    data->_defaultMaterialId = defaultMaterialId;
    return data;
}

std::shared_ptr<MaterialData> MaterialData::MakeChosen(const engine::OptionalText& materialId) {
    // Without a default id to match, a later SetData keeps the chosen id in the record.
    auto data = Make("");
    data->materialId = materialId;
    return data;
}

void MaterialData::SetData(const Material& material) {
    CheckIfDefaultMaterial(Utils::GetMaterialNameId(material));
    mainColor = material.GetColor().ToHex();
    normal = material.GetNumber(BUMP_SCALE);
    roughness = material.GetNumber(GLOSSINESS);
    hasAlbedo = HasPicture(material);
}

void MaterialData::CheckIfDefaultMaterial(const std::string& newId) {
    // With the default "oak", "oak" is stored as empty and "pine" as "pine".
    materialId = newId == _defaultMaterialId ? "" : newId;
}

void MaterialData::ApplyPaintOptionsToMaterial(Material& material) const {
    if (const auto color = Color::FromHex(mainColor)) material.SetColor(*color);
    // NOT_SET is the largest float, so 0.5 is written and the marker itself is skipped.
    if (normal < NOT_SET) material.SetNumber(normal, BUMP_SCALE);
    if (roughness < NOT_SET) material.SetNumber(roughness, GLOSSINESS);
    if (!hasAlbedo) TakePictureOff(material);
}

void MaterialData::CopyMaterialData(const MaterialData* other) {
    if (!other) return;
    // An empty id copied here stands for this record's own default, which may differ from the
    // other's.
    materialId = other->materialId;
    mainColor = other->mainColor;
    normal = other->normal;
    roughness = other->roughness;
    hasAlbedo = other->hasAlbedo;
}

}  // namespace app
