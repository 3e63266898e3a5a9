#include "app/view/materials/wall_materials.h"

#include "app/commands/job_manager.h"
#include "app/commands/material_wall_location_job_command.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/settings_sections.h"
#include "app/projects/material_data.h"
#include "app/rooms/location_behaviour.h"
#include "app/scene/shell/surface_material.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/shell/wall_faces.h"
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
    const engine::MeshRenderer* face = _wallEntity.GetWallFaces().GetRenderer();
    if (!material || !face) return;
    JobManager::Instance()->AddJob(
        std::make_shared<MaterialWallLocationJobCommand>(face->SharedMaterial(), material, _wallEntity));
}

void WallMaterials::SetMaterialOfActiveRoom(const Shared<Material>& material) {
    if (!_wallEntity.GetLocationBehaviour()) return SetMaterialOfActiveFace(material);
    _wallEntity.GetLocationBehaviour()->ExecuteActionOnSameFaceAsWall(
        [&material](WallEntity& wall) { wall.GetWallMaterials().SetMaterialOfActiveFace(material); },
        _wallEntity.GetWallFaces().IsFrontFaceActive());
}

}  // namespace app
