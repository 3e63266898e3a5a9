// The material chosen for one surface, with the paint on it.
#pragma once

#include <limits>

#include "app/home/records/data.h"

namespace engine {
class Material;
}

namespace app {

struct MaterialData : Data {
    static constexpr float NOT_SET = std::numeric_limits<float>::max();

    engine::OptionalText materialId;  // in the catalogue; empty: the surface's default material
    engine::OptionalText mainColor;   // "RRGGBB"; empty: the material's own
    float normal = 0;                 // how deep its relief is, or NOT_SET
    float roughness = 0;              // or NOT_SET
    bool hasAlbedo = false;           // the material keeps its picture
    engine::OptionalText _defaultMaterialId;

    static std::shared_ptr<MaterialData> Make(const engine::OptionalText& defaultMaterialId = {});
    // A choice that is stored even where the same material is the default one.
    static std::shared_ptr<MaterialData> MakeChosen(const engine::OptionalText& materialId);

    void SetData(const engine::Material& material);
    // Takes the id, which stays empty for the default material.
    void CheckIfDefaultMaterial(const std::string& newId);
    void ApplyPaintOptionsToMaterial(engine::Material& material) const;
    bool ExistData() const { return !materialId.empty(); }
    void CopyMaterialData(
        const MaterialData* other);  // all but the ids of record and default; none changes nothing
    std::shared_ptr<MaterialData> DeepClone() const { return std::make_shared<MaterialData>(*this); }

    ZELMORA_DESCRIBE(MaterialData, "MaterialData") {
        fields.Extends<Data>();
        ZELMORA_FIELDS(materialId, mainColor, normal, roughness, hasAlbedo)
        fields.AddToGraph("_defaultMaterialId", &MaterialData::_defaultMaterialId);
    }
};

}  // namespace app
