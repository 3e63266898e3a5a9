/*
 * Shows and hides a wall in two layers. HideWall and ShowWall switch renderers, colliders and
 * moldings for the moment, while isHide keeps the user's wish and stops ShowWall from overruling
 * it. The user's calls change both, then bring attached objects, the line, the corners and
 * adjacent moldings into step. What matters to the camera is only announced as an event.
 */
#include "app/home/shell/wall_visibility.h"

#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/rooms/wall_builder.h"
#include "app/home/scene_events.h"
#include "app/home/shell/wall_entity.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"

namespace app {

// --- By the user ---

void WallVisibility::SetHideWall() {
    HideWall();
    isHide = true;
    // Has to come after isHide has changed, since the line is switched by it.
    UpdateSurroundings();
}

void WallVisibility::SetShowWall() {
    // Must be cleared first, as ShowWall returns at once while isHide is set.
    isHide = false;
    ShowWall();
    UpdateSurroundings();
}

void WallVisibility::UpdateSurroundings() {
    for (const auto& object : _wallEntity.GetWallAssets().GetAllAttachedWallObjects())
        object->FollowWallVisibility();
    _wallEntity.m_lineRenderer->SetEnabled(!isHide);
    _wallEntity.GetWallBuilder().FitWallsAtCorners();
    // A wall has no moldings until SetData has made them.
    if (auto* moldings = _wallEntity.GetWallMoldings()) moldings->UpdateAdjacentMoldings();
}

// --- For the moment ---

void WallVisibility::SwitchMesh(bool isVisible) {
    for (engine::MeshRenderer* renderer : _wallEntity.GetRenderers()) renderer->SetEnabled(isVisible);
    _wallEntity.m_frontMeshCollider->SetEnabled(isVisible);
    _wallEntity.m_backMeshCollider->SetEnabled(isVisible);
    _wallEntity.m_wallCollider->SetEnabled(isVisible);
}

void WallVisibility::HideWall() {
    SwitchMesh(false);
    if (auto* moldings = _wallEntity.GetWallMoldings()) moldings->HideMoldings();
}

void WallVisibility::ShowWall() {
    if (isHide) return;
    SwitchMesh(true);
    if (auto* moldings = _wallEntity.GetWallMoldings()) moldings->ShowMoldings();
}

void WallVisibility::SetColliderEnabled(bool status) {
    // The list's type is spelled out because mesh and box colliders give different pointer types,
    // from which none could be deduced.
    for (engine::Collider* collider : std::initializer_list<engine::Collider*>{
             _wallEntity.m_frontMeshCollider.Get(), _wallEntity.m_backMeshCollider.Get(),
             _wallEntity.m_frameMeshCollider.Get(), _wallEntity.m_wallCollider.Get()}) {
        collider->SetEnabled(status);
    }
}

// --- For the camera ---

void WallVisibility::FadeWhatHangsOnIt() {
    SceneEvents::Trigger_WallChanged(_wallEntity);
}

}  // namespace app
