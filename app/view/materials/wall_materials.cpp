#include "app/view/materials/wall_materials.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/settings_sections.h"
#include "app/projects/material_data.h"
#include "app/scene/shell/surface_material.h"
#include "app/scene/shell/wall_entity.h"

namespace app {

using engine::Material;
using engine::Shared;

engine::Routine WallMaterials::SetFrontWallMaterial(MaterialData materialData) {
    return Load(std::move(materialData), &WallEntity::SetNewFrontMaterial);
}
engine::Routine WallMaterials::SetBackWallMaterial(MaterialData materialData) {
    return Load(std::move(materialData), &WallEntity::SetNewBackMaterial);
}
engine::Routine WallMaterials::SetFrameWallMaterial(MaterialData materialData) {
    return Load(std::move(materialData), &WallEntity::SetNewFrameMaterial);
}

engine::Routine WallMaterials::Load(MaterialData materialData, SetFace setFace) {
    co_await engine::EndOfFrame();
    DefaultMaterials defaults;
    ConfigurationInstaller::Instance().InstallSettings(defaults);
    const auto show = [wall = engine::Ref(_wallEntity), setFace](const Shared<Material>& material) {
        if (wall && material) ((*wall).*setFace)(material);
    };
    LoadSurfaceMaterial(std::make_shared<MaterialData>(std::move(materialData)), defaults.wallMaterialId,
                        show);
}

}  // namespace app
