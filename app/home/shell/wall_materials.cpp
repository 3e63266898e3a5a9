/*
 * Loads a wall's materials, with one routine for each face. All three go through Load, which gets
 * the record to read and the setter to call as pointers to members. The setter runs only if the
 * wall and that record are still in place when the material arrives.
 */
#include "app/home/shell/wall_materials.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/settings_sections.h"
#include "app/home/records/material_data.h"
#include "app/home/records/wall_data.h"
#include "app/home/shell/surface_material.h"
#include "app/home/shell/wall_entity.h"

namespace app {

using engine::Material;
using engine::Shared;

engine::Routine WallMaterials::SetFrontWallMaterial() {
    return Load(&WallData::frontMaterial, &WallEntity::SetNewFrontMaterial);
}
engine::Routine WallMaterials::SetBackWallMaterial() {
    return Load(&WallData::backMaterial, &WallEntity::SetNewBackMaterial);
}
engine::Routine WallMaterials::SetFrameWallMaterial() {
    return Load(&WallData::frameMaterial, &WallEntity::SetNewFrameMaterial);
}

engine::Routine WallMaterials::Load(std::shared_ptr<MaterialData> WallData::*face, SetFace setFace) {
    const std::shared_ptr<MaterialData> record = (*_wallEntity.GetWallData()).*face;
    // The record is taken before this wait: if the face gets another in the meantime, the pointers
    // differ below and this load is dropped.
    co_await engine::EndOfFrame();
    DefaultMaterials defaults;
    ConfigurationInstaller::Instance().InstallSettings(defaults);
    // Another material comes with a record of its own.
    const auto show = [wall = engine::Ref(_wallEntity), record, face,
                       setFace](const Shared<Material>& material) {
        if (wall && material && (*wall->GetWallData()).*face == record) ((*wall).*setFace)(material);
    };
    LoadSurfaceMaterial(record, defaults.wallMaterialId, show);
}

}  // namespace app
