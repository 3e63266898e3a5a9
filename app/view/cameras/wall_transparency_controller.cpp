/*
 * Decides which walls are see-through for the present camera and hands their surfaces to the
 * fader. Each view ends in SetTransparent, which stores the decision in the wall's
 * m_isWallTransparent and passes changes on to Apply; OnFrame then moves the fades forward.
 * Cornices have a switch of their own, areCornicesHidden, which Apply combines with the wall's
 * state. Because the state rests with the wall, FadeAgain can bring new or changed surfaces into
 * line without asking the camera. Being inside a room overrides the fading from outside, so that
 * is tested first.
 */
#include "app/view/cameras/wall_transparency_controller.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/rooms/wall_builder.h"
#include "app/home/scene_events.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/static_resources.h"
#include "app/home/world_manager.h"
#include "app/ui/events/editing_events.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/skybox_controller.h"
#include "app/view/light/window_lights.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"

namespace app {

using engine::Layers;
using engine::MeshRenderer;
using engine::Physics;
using engine::Vector3;

static constexpr float FLOOR_REACH = 50;  // how far below the camera a room's floor is looked for
static constexpr float SIGHT_HEIGHT = 0.3f;

static const SceneHierarchyIterator& Home() {
    return *WorldManager::Instance()->hierarchyIterator;
}
static Vector3 Eye() {
    return SceneCameraManager::mainCamera->pose.Position();
}

// Rooms without a ceiling are left out, so callers need no null check.
static std::vector<CeilingEntity*> Ceilings() {
    std::vector<CeilingEntity*> ceilings;
    for (const Location& room : Home().GetLocations()) {
        if (room.GetCeiling()) ceilings.push_back(room.GetCeiling());
    }
    return ceilings;
}

// --- Inside and outside ---

bool WallTransparencyController::IsCameraPositionInsideVertexRoom() const {
    // Height alone isn't enough, since a low camera may stand beside the home, nor is a floor
    // alone, since an orbiting camera passes over one. At 1.7 m above a floor the camera is inside
    // if buildHeight is 2.7, at 2.8 m it isn't.
    return Eye().y <= BuildMeasures::buildHeight && FloorEntity::Below(Eye(), FLOOR_REACH);
}

// Not a mere query: sky, lights, ceiling shadows, ground and grid are set for either answer, walls
// and cornices only for inside. For the bare answer there is IsCameraPositionInsideVertexRoom.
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

void WallTransparencyController::OnCreated() {
    SceneEvents::OnWallChanged.Add(this, &WallTransparencyController::FadeAgain);
    const auto look = [this](const ObjectEntity* now) {
        // The comparison must come before the assignment. Selecting the same object again then
        // costs no new look, and LookAgain already finds the new selection in place.
        const bool isOther = !(selected == now);
        selected = now;
        const auto& camera = SceneCameraManager::mainCamera;
        if (isOther && camera) camera->Get<SceneCameraManager>()->LookAgain();
    };
    SceneEvents::OnEntitySelected.Add(
        this, [look](Entity& entity) { look(dynamic_cast<const ObjectEntity*>(&entity)); });
    SceneEvents::OnSelectionCleared.Add(this, [look] { look(nullptr); });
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

// Nothing as high stands between the wall and the camera.
static bool IsNear(const WallEntity& wall, Vector3 eye) {
    // Low walls and walls with both faces switched off hide no room, so they never fade.
    if (!wall.ReachesCeiling() ||
        (!wall.GetWallFaces().isFrontFaceEnable() && !wall.GetWallFaces().isBackFaceEnable()))
        return false;
    const Vector3 middle = wall.m_frameRenderer->WorldBounds().Center();
    // The ray starts 0.3 m up at the wall's middle and climbs only another 0.3 m on its way to the
    // camera's x and z, whatever the camera's height. A high camera therefore can't look over a
    // wall that stands between.
    const Vector3 way{eye.x - middle.x, SIGHT_HEIGHT, eye.z - middle.z};
    const engine::Ray ray{{middle.x, SIGHT_HEIGHT, middle.z}, way.Normalized()};
    return !Physics::IsBlocked(ray, way.Length(), Layers::Mask({"Wall", "WallFace"}),
                               [&](const engine::SceneObject& face) {
                                   // Only another wall that reaches the ceiling blocks the view;
                                   // the wall's own faces, which the ray may touch at its start,
                                   // and low walls are passed over.
                                   const auto* other = face.GetAbove<WallEntity>();
                                   return other && other != &wall && other->ReachesCeiling();
                               });
}

// Both sides of a wall between two rooms fade together.
bool WallTransparencyController::FadesFrom(const WallEntity& wall, Vector3 eye) {
    // Gives the same answer for one wall as GetClosestWallsForFullTransparency does for all: a
    // wall goes with its merged partners, unless it is low itself.
    if (!wall.ReachesCeiling()) return false;
    const auto others = WallMergedEntityComponent::GetMergedWalls(wall);
    return IsNear(wall, eye) ||
           std::any_of(others.begin(), others.end(), [&](const auto& other) { return IsNear(*other, eye); });
}

void WallTransparencyController::GetClosestWallsForFullTransparency(bool applyOnCeilingFrame) {
    if (CameraInsideRoom()) return;
    if (applyOnCeilingFrame) {
        ApplyFullTransparencyForAllCeilingFrame();
    } else {
        SetAllCeilingFramesToOpaque();
    }
    SetCeilingCornicesToOpaque();

    // The set is complete before anything is applied, because a wall may fade on account of a
    // partner that comes later in the loop.
    std::unordered_set<const WallEntity*> near;
    for (WallEntity& wall : Home().GetWalls()) {
        if (!IsNear(wall, Eye())) continue;
        near.insert(&wall);
        for (const auto& other : WallMergedEntityComponent::GetMergedWalls(wall)) {
            if (other->ReachesCeiling()) near.insert(other.Get());
        }
    }
    areAllOpaque = false;
    SetTransparent([&](const WallEntity& wall) { return near.contains(&wall); });
}

void WallTransparencyController::DisableTransparentWalls() {
    // FadeAgain relies on this flag, so whatever makes walls transparent has to clear it and this
    // method has to set it.
    areAllOpaque = true;
    SetTransparent([](const WallEntity&) { return false; });
}

// Seen from above, the line of sight crosses the wall somewhere; there it may pass over it.
bool WallTransparencyController::Hides(const WallEntity& wall, Vector3 place, Vector3 eye) {
    if (!wall.IsWallCompleted() || wall.GetWallVisibility().GetIsHideWall()) return false;
    const auto cross = [](Vector3 a, Vector3 b) { return a.x * b.z - a.z * b.x; };
    // Solves in the floor plane for the point where the line from place to eye meets the wall,
    // with shares from 0 to 1 along each. Take a wall from (0, 0) to (4, 0) in x and z, 2.5 high,
    // a place at (2, 0.5, 2) and an eye at (2, 4.5, -6): onSight is 0.25, onWall 0.5 and the
    // height there 0.5 + 4 * 0.25 = 1.5, so the wall hides the place. With the eye at 12.5 the
    // line passes at 3.5, over it.
    const Vector3 start = wall.m_startVertex->GetPosition(), along = wall.m_endVertex->GetPosition() - start;
    const Vector3 sight = eye - place;
    const float slope = cross(sight, along);
    // Parallel lines have no single crossing, and dividing by their slope would give none either.
    if (std::fabs(slope) < 1e-6f) return false;
    const float onSight = cross(start - place, along) / slope, onWall = cross(start - place, sight) / slope;
    return onSight > 0 && onSight < 1 && onWall >= 0 && onWall <= 1 &&
           place.y + sight.y * onSight < wall.height;
}

void WallTransparencyController::ShowFloors(bool areNeeded) {
    // Stored before the camera looks again, so that this look already goes by the new value.
    showsFloors = areNeeded;
    SceneCameraManager::mainCamera->Get<SceneCameraManager>()->LookAgain();
}

void WallTransparencyController::ShowWallsAroundSelection() {
    if (!selected) return DisableTransparentWalls();
    areAllOpaque = false;
    const Vector3 place = selected->GetRendererBounds().Center();
    SetTransparent([&](const WallEntity& wall) { return Hides(wall, place, Eye()); });
}

void WallTransparencyController::SetTransparent(const std::function<bool(const WallEntity&)>& isTransparent) {
    std::vector<engine::Ref<WallEntity>> changed;
    for (WallEntity& wall : Home().GetWalls()) {
        const bool now = isTransparent(wall);
        // The exchange stores the new state and yields the old one. Unchanged walls are skipped,
        // so repeated looks neither start their fades anew nor rebuild corners.
        if (std::exchange(wall.GetWallVisibility().m_isWallTransparent, now) == now) continue;
        Apply(wall, now, Pace::Slow);
        changed.push_back(wall);
    }
    // After the loop, when all walls have their final state, since a corner concerns more than one
    // wall.
    WallBuilder::FitWallsAtCornersOf(changed);  // their ends come to light
}

void WallTransparencyController::FadeAgain(WallEntity& wall) {
    // SetTransparent reaches only walls that are in the home. One taken out while faded would
    // otherwise come back faded into a view where all are opaque.
    if (areAllOpaque) wall.GetWallVisibility().m_isWallTransparent = false;  // it was out of the home then
    Apply(wall, wall.GetWallVisibility().m_isWallTransparent, Pace::AtOnce);
}

void WallTransparencyController::Apply(const WallEntity& wall, bool hide, Pace pace) {
    for (MeshRenderer* face : wall.GetRenderers()) fader.SetHidden(*face, hide, pace);
    for (const auto place : WallMoldings::ALL) {
        const auto* molding = wall.GetWallMoldings() ? wall.GetWallMoldings()->GetMolding(place) : nullptr;
        if (!molding) continue;
        // A cornice needs both reasons gone to show: its wall must be opaque and cornices must not
        // be hidden.
        const bool isHidden = hide || (areCornicesHidden && place.kind == MoldingKind::CeilingCornice);
        for (const auto& piece : molding->GetSections()) {
            if (piece.moldingObjectRenderer) fader.SetHidden(*piece.moldingObjectRenderer, isHidden, pace);
        }
    }
    for (const auto& object : wall.GetWallAssets().GetAllAttachedWallObjects()) {
        if (object->m_meshRenderer) fader.SetHidden(*object->m_meshRenderer, hide, pace);
    }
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
    // Set before the loop because Apply reads it. Each wall passes its own state along, so
    // cornices of faded walls stay hidden when the others return.
    areCornicesHidden = hide;
    for (WallEntity& wall : Home().GetWalls())
        Apply(wall, wall.GetWallVisibility().m_isWallTransparent, Pace::Slow);
}

void WallTransparencyController::OnFrame() {
    fader.Advance(engine::Frame::Delta());
}

}  // namespace app
