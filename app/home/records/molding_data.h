// The baseboards and ceiling cornices of a wall.
#pragma once

#include "app/core/settings/settings_sections.h"
#include "app/home/moldings/moldings_id.h"
#include "app/home/records/material_data.h"

namespace app {

// The default materials that are set up now, for a record to remember.
std::shared_ptr<DefaultMaterials> InstalledDefaultMaterials();

struct MoldingData : Data {
    MoldingsId moldingId = MoldingsId::baseboardBisel;
    engine::OptionalText idMaterial;  // the floor's that it follows; all that older files have
    std::shared_ptr<MaterialData> material;
    bool automaticMaterial = false;  // a baseboard follows the floor, a cornice the ceiling
    std::shared_ptr<DefaultMaterials> _defaultMaterials;

    static std::shared_ptr<MoldingData> Make();  // no profile, automatic material
    static std::shared_ptr<MoldingData> Make(MoldingsId moldingId, bool automaticMaterial);

    void InitializeMaterial();  // unless it has one
    const engine::OptionalText& GetMaterialId();
    void SetMaterial(const engine::Material& chosen);  // of its own, whatever it followed before
    void CopyMoldingData(const MoldingData* other);    // none changes nothing
    std::shared_ptr<MoldingData> DeepClone() const;

    ZELMORA_DESCRIBE(MoldingData, "MoldingData") {
        fields.Extends<Data>();
        ZELMORA_FIELDS(moldingId, idMaterial, material, automaticMaterial)
        fields.AddToGraph("_defaultMaterials", &MoldingData::_defaultMaterials);
    }
};

struct MoldingEntityData {
    std::shared_ptr<MoldingData> frontFaceBaseboard, frontCeilingCornice, backCeilingCornice,
        backFaceBaseboard;

    std::shared_ptr<MoldingEntityData> DeepClone() const;

    ZELMORA_RECORD(MoldingEntityData, frontFaceBaseboard, frontCeilingCornice, backCeilingCornice,
                   backFaceBaseboard)
};

}  // namespace app
