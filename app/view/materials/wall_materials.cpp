#include "app/view/materials/wall_materials.h"

#include "app/commands/job_manager.h"
#include "app/commands/material_wall_location_job_command.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/settings_sections.h"
#include "app/projects/material_data.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/scene/shell/surface_material.h"
#include "app/scene/shell/wall_entity.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Material;
using engine::Shared;

// --- Stored materials ---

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

// --- Changes ---

void WallMaterials::SetMaterialOfActiveFace(const Shared<Material>& material) {
    const engine::MeshRenderer* face = _wallEntity.GetRenderer();
    if (!material || !face) return;
    JobManager::Instance()->AddJob(
        std::make_shared<MaterialWallLocationJobCommand>(face->SharedMaterial(), material, _wallEntity));
}

void WallMaterials::SetMaterialOfActiveRoom(const Shared<Material>& material) {
    if (!_wallEntity.GetLocationBehaviour()) return SetMaterialOfActiveFace(material);
    _wallEntity.ActionOfSameFacesOfActiveRoom(
        [&material](WallEntity& wall) { wall.GetWallMaterials().SetMaterialOfActiveFace(material); });
}

// --- All of them ---

std::vector<Shared<Material>> WallMaterials::GetMaterials(bool getAllMoldingMaterials) const {
    std::vector<Shared<Material>> materials;
    if (const WallMoldings* moldings = _wallEntity.GetWallMoldings()) {
        materials = getAllMoldingMaterials ? moldings->GetMoldingMaterials() : moldings->GetMoldingMaterial();
    }
    for (engine::MeshRenderer* face : _wallEntity.GetRenderers()) materials.push_back(face->OwnMaterial());
    return materials;
}

}  // namespace app
