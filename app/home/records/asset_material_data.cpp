/*
 * Boils one stored part down to two lists of catalogue ids, one for products and one for surface
 * materials, and looks them up on request. The constructors do the choosing: they replace missing
 * choices by the defaults installed now and drop empty and repeated ids. The lookups leave out ids
 * without a record, so their results can be shorter than the lists and positions don't match.
 */
#include "app/home/records/asset_material_data.h"

#include <algorithm>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/data_provider.h"
#include "app/home/records/location_data.h"

namespace app {

static void AddOnce(std::vector<std::string>& ids, const std::string& id) {
    if (!id.empty() && std::find(ids.begin(), ids.end(), id) == ids.end()) ids.push_back(id);
}

static std::string IdOf(const std::shared_ptr<MaterialData>& material) {
    return material ? material->materialId : engine::OptionalText();
}

// The molding's own material wins over the one it follows: with an empty material id and
// idMaterial "oak" the result is "oak".
static std::string IdOf(const std::shared_ptr<MoldingData>& molding) {
    if (!molding) return "";
    const std::string id = IdOf(molding->material);
    return id.empty() ? molding->idMaterial : id;
}

// An empty id means the default material, which is read from the current settings and not from the
// copy in the record.
AssetMaterialData::AssetMaterialData(const CeilingData& ceiling) {
    const std::string own = ceiling.GetMaterialId();
    AddOnce(MaterialsId, own.empty() ? InstalledDefaultMaterials()->ceilingMaterialId : own);
}

AssetMaterialData::AssetMaterialData(const FloorData& floor) {
    const std::string own = floor.GetMaterialId();
    AddOnce(MaterialsId, own.empty() ? InstalledDefaultMaterials()->floorMaterialId : own);
}

AssetMaterialData::AssetMaterialData(const WallData& wall) {
    for (const auto& object : wall.inWallObjects) AddOnce(Asset3dIdentifiers, object->objectId);
    for (const auto& object : wall.inWallLightObjects) AddOnce(Asset3dIdentifiers, object->objectId);

    const auto defaults = InstalledDefaultMaterials();
    // A wall without moldings gets an empty set, whose null entries become empty ids that AddOnce
    // drops.
    const auto moldings = wall._moldingEntityData ? *wall._moldingEntityData : MoldingEntityData();
    // The defaults are added whatever the wall has chosen, since an empty choice on a face or
    // molding leaves no id of its own.
    for (const std::string& id :
         {std::string(defaults->wallMaterialId), IdOf(wall.frontMaterial), IdOf(wall.backMaterial),
          IdOf(wall.frameMaterial), std::string(defaults->baseboardMaterialId),
          std::string(defaults->ceilingMaterialId), IdOf(moldings.frontCeilingCornice),
          IdOf(moldings.frontFaceBaseboard)}) {
        AddOnce(MaterialsId, id);
    }
}

// Only the product's id is needed here; its model and materials are named by its catalogue record.
AssetMaterialData::AssetMaterialData(const Object3dData& object) {
    AddOnce(Asset3dIdentifiers, object.assetId);
}

ObjectJsonList AssetMaterialData::FindObjectJsonById() const {
    ObjectJsonList records;
    for (const std::string& id : Asset3dIdentifiers) {
        if (auto record = AssetResourceHandler::GetObjectJson(id)) records.push_back(std::move(record));
    }
    return records;
}

MaterialJsonList AssetMaterialData::FindMaterialJsonsById() const {
    MaterialJsonList records;
    for (const std::string& id : MaterialsId) {
        if (auto record = DataProvider::Instance().FindMaterialConstructiveJson(id))
            records.push_back(std::move(record));
    }
    return records;
}

}  // namespace app
