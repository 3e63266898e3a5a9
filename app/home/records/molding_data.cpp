/*
 * Makes, reads and copies the records of baseboards and cornices, each with a material and a copy
 * of the default settings. Files may hold just an idMaterial, so the material is created when it
 * is first asked for. Copies duplicate the nested records, so that painting one molding leaves the
 * other as it was.
 */
#include "app/home/records/molding_data.h"

#include "app/core/settings/configuration_installer.h"

namespace app {

static std::shared_ptr<DefaultMaterials> NewDefaultMaterials() {
    auto materials = std::make_shared<DefaultMaterials>();
    materials->sectionName = engine::RecordClass::Of<DefaultMaterials>().Name();
    return materials;
}

// Each call makes a new object, so a record that keeps it isn't changed by later settings.
std::shared_ptr<DefaultMaterials> InstalledDefaultMaterials() {
    auto materials = NewDefaultMaterials();
    ConfigurationInstaller::Instance().InstallSettings(*materials);
    return materials;
}

template <class Record>
static std::shared_ptr<Record> CopyOf(const std::shared_ptr<Record>& record) {
    return record ? std::make_shared<Record>(*record) : nullptr;
}

std::shared_ptr<MoldingData> MoldingData::Make() {
    auto data = New<MoldingData>();
    data->moldingId = MoldingsId::none;
    data->automaticMaterial = true;
    // The installed settings aren't read here, unlike in the other Make.
    data->_defaultMaterials = NewDefaultMaterials();
    data->InitializeMaterial();
    return data;
}

std::shared_ptr<MoldingData> MoldingData::Make(MoldingsId moldingId, bool automaticMaterial) {
    auto data = New<MoldingData>();
    data->moldingId = moldingId;
    data->automaticMaterial = automaticMaterial;
    data->_defaultMaterials = InstalledDefaultMaterials();
    data->material = MaterialData::Make(data->_defaultMaterials->baseboardMaterialId);
    return data;
}

void MoldingData::InitializeMaterial() {
    if (material) return;
    // A record read from a file may come without defaults, and its material then has no default
    // id.
    material = MaterialData::Make(_defaultMaterials ? _defaultMaterials->baseboardMaterialId
                                                    : engine::OptionalText());
    if (!idMaterial.empty()) material->materialId = idMaterial;
}

// Not const, as it may create the material. The reference points into this record and shows later
// changes to it.
const engine::OptionalText& MoldingData::GetMaterialId() {
    InitializeMaterial();
    return material->materialId.empty() ? idMaterial : material->materialId;
}

// The record leaves out the id of the default material, and the floor's mustn't stand in for that.
void MoldingData::SetMaterial(const engine::Material& chosen) {
    material->SetData(chosen);
    // If the default is chosen, SetData leaves materialId empty; with "oak" still here,
    // GetMaterialId would answer "oak".
    idMaterial = engine::OptionalText();
}

void MoldingData::CopyMoldingData(const MoldingData* other) {
    if (!other) return;
    // The record's own id stays, so the molding keeps its identity and takes over only the
    // contents.
    moldingId = other->moldingId;
    idMaterial = other->idMaterial;
    automaticMaterial = other->automaticMaterial;
    material = CopyOf(other->material);
    _defaultMaterials = CopyOf(other->_defaultMaterials);
}

std::shared_ptr<MoldingData> MoldingData::DeepClone() const {
    // This copy still shares both nested records with the original until the next two lines
    // replace them. The id is copied as well.
    auto clone = std::make_shared<MoldingData>(*this);
    clone->material = CopyOf(material);
    clone->_defaultMaterials = _defaultMaterials ? CopyOf(_defaultMaterials) : NewDefaultMaterials();
    return clone;
}

std::shared_ptr<MoldingEntityData> MoldingEntityData::DeepClone() const {
    const auto clone = [](const std::shared_ptr<MoldingData>& molding) {
        // A molding that is absent stays absent in the copy.
        return molding ? molding->DeepClone() : nullptr;
    };
    auto copy = std::make_shared<MoldingEntityData>();
    copy->frontFaceBaseboard = clone(frontFaceBaseboard);
    copy->frontCeilingCornice = clone(frontCeilingCornice);
    copy->backCeilingCornice = clone(backCeilingCornice);
    copy->backFaceBaseboard = clone(backFaceBaseboard);
    return copy;
}

}  // namespace app
