#include "app/view/cameras/wall_transparency_controller.h"

#include <algorithm>
#include <array>
#include <unordered_set>

#include "app/editing/wall_build_mode.h"
#include "app/rooms/joining/wall_merged_entity_component.h"
#include "app/rooms/location.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/rooms/wall_assets.h"
#include "app/scene/objects/wall_object_entity.h"
#include "app/scene/shell/ceiling_entity.h"
#include "app/scene/shell/floor_entity.h"
#include "app/scene/shell/molding_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/static_resources.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/skybox_controller.h"
#include "app/view/light/window_lights.h"
#include "app/view/materials/wall_materials.h"
#include "app/world_manager.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"

namespace app {

using engine::BlendMode;
using engine::Layers;
using engine::Material;
using engine::MeshRenderer;
using engine::Physics;
using engine::Shared;
using engine::Vector3;

static constexpr float FLOOR_REACH = 50;  // how far below the camera a room's floor is looked for
static constexpr float FADE_SPEED = 0.75f;
static constexpr float SIGHT_HEIGHT = 0.3f;

static const SceneHierarchyIterator& Home() {
    return *WorldManager::Instance()->hierarchyIterator;
}
static Vector3 Eye() {
    return SceneCameraManager::mainCamera->pose.Position();
}

static std::vector<CeilingEntity*> Ceilings() {
    std::vector<CeilingEntity*> ceilings;
    for (const Location& room : Home().GetLocations()) {
        if (room.GetCeiling()) ceilings.push_back(room.GetCeiling());
    }
    return ceilings;
}

// --- Inside and outside ---

bool WallTransparencyController::IsCameraPositionInsideVertexRoom() const {
    return Eye().y <= WallBuildMode::buildHeight && FloorEntity::Below(Eye(), FLOOR_REACH);
}

bool WallTransparencyController::CameraInsideRoom() {
    const bool isInside = IsCameraPositionInsideVertexRoom();
    if (isInside) {
        DisableTransparentWalls();
        SetCeilingCornicesToOpaque();
    }
    SwitchSkybox(isInside);
    StaticResources::Instance()->m_ground->SetEnabled(!isInside);
    StaticResources::Instance()->m_grid->SetEnabled(!isInside);
    return isInside;
}

void WallTransparencyController::SwitchSkybox(bool cameraInsideRoom) {
    if (cameraInsideRoom) {
        Get<SkyboxController>()->SetSkybox();
        Get<DirectionalLightController>()->AdjustIntensityIndoors();
        Get<WindowLights>()->Shine();
    } else {
        Get<SkyboxController>()->SetDefaultSkybox();
        Get<DirectionalLightController>()->AdjustIntensityOutdoors();
        Get<WindowLights>()->Fade();
    }
    // From outside, people look in where the light does.
    for (CeilingEntity* ceiling : Ceilings()) ceiling->SwitchCeilingShadows(cameraInsideRoom);
}

// --- Walls ---

static bool IsHigh(const WallEntity& wall) {
    return wall.height >= WallBuildMode::buildHeight;
}

// Nothing as high stands between the wall and the camera.
static bool IsNear(const WallEntity& wall) {
    if (!IsHigh(wall) || (!wall.isFrontFaceEnable() && !wall.isBackFaceEnable())) return false;
    const Vector3 middle = wall.m_frameRenderer->WorldBounds().Center();
    const Vector3 way{Eye().x - middle.x, SIGHT_HEIGHT, Eye().z - middle.z};
    std::array<engine::Hit, 64> buffer;
    const auto hits = Physics::RaycastAll({{middle.x, SIGHT_HEIGHT, middle.z}, way.Normalized()}, buffer,
                                          way.Length(), Layers::Mask({"Wall", "WallFace"}));
    return std::none_of(hits.begin(), hits.end(), [&](const engine::Hit& hit) {
        const auto* other = hit.object->GetAbove<WallEntity>();
        return other && other != &wall && IsHigh(*other);
    });
}

void WallTransparencyController::GetClosestWallsForFullTransparency(bool applyOnCeilingFrame) {
    if (CameraInsideRoom()) return;
    if (applyOnCeilingFrame) {
        ApplyFullTransparencyForAllCeilingFrame();
    } else {
        SetAllCeilingFramesToOpaque();
    }
    SetCeilingCornicesToOpaque();

    std::unordered_set<const WallEntity*> near;
    for (WallEntity& wall : Home().GetWalls()) {
        if (!IsNear(wall)) continue;
        near.insert(&wall);
        for (const auto& other : WallMergedEntityComponent::GetMergedWalls(wall)) {
            if (IsHigh(*other)) near.insert(other.Get());
        }
    }
    for (WallEntity& wall : Home().GetWalls()) SetTransparent(wall, near.contains(&wall));
}

void WallTransparencyController::DisableTransparentWalls() {
    for (WallEntity& wall : Home().GetWalls()) SetTransparent(wall, false);
}

void WallTransparencyController::SetTransparent(WallEntity& wall, bool transparent) {
    if (wall.m_isWallTransparent == transparent) return;
    wall.m_isWallTransparent = transparent;
    Apply(wall, Pace::Slow);
}

void WallTransparencyController::Apply(WallEntity& wall, Pace pace) {
    // Forgets what belonged to walls that are gone or look different now.
    std::erase_if(fades, [](const auto& one) { return one.second.material.IsLast(); });
    const bool hide = wall.m_isWallTransparent;
    for (const auto& material : wall.GetWallMaterials().GetMaterials(true)) Hide(material, hide, pace);
    if (areCornicesHidden) HideCornicesOf(wall, true, pace);
    for (const auto& object : wall.GetWallAssets().GetAllAttachedWallObjects()) {
        const auto& surface = object->m_meshRenderer;
        const int parts = surface ? static_cast<int>(surface->SharedMaterials().size()) : 0;
        for (int part = 0; part < parts; ++part) Hide(surface->OwnMaterial(part), hide, pace);
    }
}

void WallTransparencyController::SetMaterial(WallEntity& wall, MeshRenderer& face,
                                             const Shared<Material>& material) {
    // An undone change brings back a material that may have faded meanwhile.
    if (material) Hide(material, false, Pace::AtOnce);
    face.SetMaterial(material);
    if (wall.m_isWallTransparent) Apply(wall, Pace::AtOnce);
}

// --- Ceilings ---

void WallTransparencyController::ApplyFullTransparencyForAllCeilingFrame() {
    for (CeilingEntity* ceiling : Ceilings()) ceiling->HideCeilingFrame();
}

void WallTransparencyController::SetAllCeilingFramesToOpaque() {
    for (CeilingEntity* ceiling : Ceilings()) {
        if (ceiling->GetVisibilityStatus()) ceiling->ShowCeilingFrame();
    }
}

void WallTransparencyController::HideCornices(bool hide) {
    if (areCornicesHidden == hide) return;
    areCornicesHidden = hide;
    for (WallEntity& wall : Home().GetWalls())
        HideCornicesOf(wall, hide || wall.m_isWallTransparent, Pace::Slow);
}

void WallTransparencyController::HideCornicesOf(const WallEntity& wall, bool hide, Pace pace) {
    if (!wall.GetWallMoldings()) return;
    for (const bool isFront : {true, false}) {
        const MoldingEntity* cornice = wall.GetWallMoldings()->GetCeilingCornice(isFront);
        if (!cornice) continue;
        for (const auto& material : cornice->GetMaterials()) Hide(material, hide, pace);
    }
}

// --- Fading ---

void WallTransparencyController::Hide(const Shared<Material>& material, bool hide, Pace pace) {
    if (!material) return;
    auto known = fades.find(material->Number());
    if (known == fades.end()) {
        if (!hide) return;
        known =
            fades
                .emplace(material->Number(), Fade{material, material->GetColor().a, material->GetBlendMode()})
                .first;
        const bool isSolid =
            known->second.mode == BlendMode::Opaque || known->second.mode == BlendMode::Cutout;
        if (isSolid) material->SetBlendMode(BlendMode::Fade);
    }
    Fade& fade = known->second;
    if (fade.isHidden != hide) {
        fade.isHidden = hide;
        fade.time = 0;
    }
    isFading = true;
    if (pace == Pace::AtOnce && Step(fade, 1)) fades.erase(known);
}

void WallTransparencyController::OnFrame() {
    if (!isFading) return;
    isFading = false;
    const float time = engine::Frame::Delta() * FADE_SPEED;
    for (auto one = fades.begin(); one != fades.end();) {
        one = !one->second.material || Step(one->second, time) ? fades.erase(one) : std::next(one);
    }
}

bool WallTransparencyController::Step(Fade& fade, float time) {
    if (fade.time >= 1) return false;
    fade.time += time;
    const engine::Color color = fade.material->GetColor();
    fade.material->SetColor(
        color.WithAlpha(engine::Lerp(color.a, fade.isHidden ? 0 : fade.opacity, fade.time)));
    if (fade.time < 1) {
        isFading = true;
        return false;
    }
    if (!fade.isHidden) fade.material->SetBlendMode(fade.mode);
    return !fade.isHidden;
}

}  // namespace app
