#include "app/editing/dragging/entity_transform_controller.h"

#include "app/commands/job_manager.h"
#include "app/editing/actions/entity_popup_scene_buttons_controller.h"
#include "app/editing/dragging/movable_entity_component.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/high_light_controller.h"
#include "app/editing/picking/scene_pick.h"
#include "app/home/plan/screen_scale.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/placement/lines_renderer_controller.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/sprite_renderer.h"

namespace app {

using engine::Vector3;

static constexpr float HINT_SECONDS = 4;

// --- The selection ---

void EntityTransformController::OnCreated() {
    SceneEvents::OnSelectionCleared.Add(this, &EntityTransformController::ClearEntitiesSelected);
}

void EntityTransformController::AddEntitySelected(Entity& entity) {
    if (auto* component = entity.GetEntityComponent<MovableEntityComponent>()) AddOnce(_entities, *component);
}

void EntityTransformController::ClearEntitySelected(Entity& entity) {
    const auto* component = entity.GetEntityComponent<MovableEntityComponent>();
    if (!ContainMovableEntity(component)) return;
    if (_dragged) ScenePointer::Instance()->BreakOff();
    std::erase(_entities, component);
}

void EntityTransformController::ClearEntitiesSelected() {
    if (_dragged) ScenePointer::Instance()->BreakOff();
    _entities.clear();
}

bool EntityTransformController::ContainMovableEntity(const MovableEntityComponent* component) const {
    return component && Contains(_entities, component);
}

// --- The drag ---

static Vector3 PointerOnGround() {
    const engine::Ray ray =
        SceneCameraManager::mainCamera->Get<engine::Camera>()->ScreenPointToRay(InputUtils::position());
    return ray.At(-ray.origin.y / ray.direction.y);
}

static bool IsPlanShown() {
    const auto* cameras =
        SceneCameraManager::mainCamera ? SceneCameraManager::mainCamera->Get<SceneCameraManager>() : nullptr;
    return cameras && !cameras->cameraInTransition && cameras->currentMode && cameras->currentMode->IsPlan();
}

// The ends of a selected wall have circles to drag them by.
static bool HasCircle(const VertexEntity* corner) {
    return corner && corner->circleSprite->IsEnabled();
}

// The middle half of a short wall is left to the wall.
static float ReachOf(const VertexEntity& corner) {
    constexpr float FINGER = 22;  // interface units: half of what one needs
    float reach = FINGER * MetresPerUnit(*engine::Camera::Main(), corner.GetPosition());
    for (const auto& wall : corner.GetAttachedWalls()) {
        const VertexEntity* other = wall->GetOppositeVertex(corner);
        if (HasCircle(other))
            reach = std::min(reach, Vector3::Distance(corner.GetPosition(), other->GetPosition()) / 4);
    }
    return reach;
}

static const VertexEntity* CornerBesideFinger(Vector3 press) {
    if (!InputUtils::isMobile()) return nullptr;
    const VertexEntity* nearest = nullptr;
    float least = engine::INFINITE;
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        if (!HasCircle(&corner)) continue;
        const Vector3 place = corner.GetPosition();
        const float distance = Vector3::Distance({press.x, place.y, press.z}, place);
        if (distance >= std::min(least, ReachOf(corner))) continue;
        least = distance;
        nearest = &corner;
    }
    return nearest;
}

static MovableEntityComponent* CornerUnderPointer(Vector3 press) {
    const engine::SceneObject* element = PickFromScene(InputUtils::RayThrough(InputUtils::position()), true);
    const auto* corner = element ? element->GetAbove<VertexEntity>() : nullptr;
    if (!HasCircle(corner)) corner = CornerBesideFinger(press);
    return corner ? corner->GetEntityComponent<MovableEntityComponent>() : nullptr;
}

bool EntityTransformController::TakesPress() {
    if (_entities.empty() || !IsPlanShown()) return false;
    _originalPressDownPosition = PointerOnGround();
    _pressed = CornerUnderPointer(_originalPressDownPosition);
    if (_pressed) return true;
    const auto pressed = std::find_if(_entities.begin(), _entities.end(), [&](const auto& one) {
        return one && one->IsEntitySelected(_originalPressDownPosition);
    });
    _pressed = pressed == _entities.end() ? nullptr : *pressed;
    return bool(_pressed);
}

void EntityTransformController::StartDrag() {
    _dragged = std::exchange(_pressed, nullptr);
    if (!_dragged) return;
    hasDragged = true;
    HintPopupController::Instance()->CloseHintPopup();
    EntityPopupSceneButtonsController::Instance()->CloseEntityPopup();
    _dragged->Movement2DStart(_originalPressDownPosition);
}

void EntityTransformController::Drag() {
    if (_dragged) _dragged->Movement2DUpdate(PointerOnGround());
}

void EntityTransformController::EndDrag() {
    const auto dragged = std::exchange(_dragged, nullptr);
    if (!dragged) return ShowSelectionAgain();
    if (const std::string hint = dragged->GetValidationFeedBack(); !hint.empty()) {
        HintPopupController::Instance()->Refuse(hint, HINT_SECONDS);
        dragged->ReturnToOriginalPosition();
    } else if (JobCommand command = dragged->GetEndMovementCommand()) {
        JobManager::Instance()->AddJob(std::move(command));
        // Walls that have become one have hidden their lengths.
        if (const auto* room = dragged->Get<Location>()) room->GetLocationBehaviour()->ShowMeasurements();
    }
    ShowSelectionAgain();
    // In line with another wall, a wall may have become a part of that one.
    const auto isGone = [](const auto& one) { return !one || !one->Owner().IsActive(); };
    if (std::any_of(_entities.begin(), _entities.end(), isGone))
        EditionManager::Instance()->DeselectSelectedObject();
}

void EntityTransformController::CancelDrag() {
    if (const auto dragged = std::exchange(_dragged, nullptr)) dragged->ReturnToOriginalPosition();
    ShowSelectionAgain();
}

void EntityTransformController::ShowSelectionAgain() {
    LinesRendererController::Instance()->HideLines();
    HightLightController::Instance()->ShowAgain();
    EntityPopupSceneButtonsController::Instance()->ShowEntityPopup();
}

}  // namespace app
