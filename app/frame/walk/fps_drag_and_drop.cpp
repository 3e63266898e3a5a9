#include "app/frame/walk/fps_drag_and_drop.h"

#include <cmath>

#include "app/ui/events/camera_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/walking_room.h"
#include "engine/object/scene.h"
#include "engine/physics/physics.h"
#include "engine/ui/build.h"

namespace app {

using engine::Layers;
using engine::Physics;
using engine::Theme;
using engine::Vector3;

static constexpr float FIGURE = 48;
static constexpr float ABOVE_FLOOR = 0.1f;  // of the ring, in metres

static FpsCameraController& WalkCamera() {
    return *SceneCameraManager::mainCamera->Get<SceneCameraManager>()->fpsController;
}

void FPSDragAndDrop::ActivateWalkMode() {
    if (const auto place = WalkingRoom::FindPlace(WalkCamera().Start())) {
        WalkCamera().StartWalk(*place);
    } else {
        HintPopupController::Instance()->SetHintPopupLocationTextForALimitedTime("HINT_26", 4);
    }
}

static std::vector<Vector3> Ring() {
    constexpr int SIDES = 32;
    constexpr float RADIUS = 0.25f;
    std::vector<Vector3> points;
    for (int i = 0; i < SIDES; ++i) {
        const float angle = 2 * engine::PI * static_cast<float>(i) / SIDES;
        points.push_back({RADIUS * std::cos(angle), 0, RADIUS * std::sin(angle)});
    }
    return points;
}

void FPSDragAndDrop::OnCreated() {
    engine::build::Piece symbol = engine::build::Symbol(Owner(), "person-simple-walk", FIGURE);
    symbol.OutsideGroup().Hidden().Rect().SetPivot({0.5f, 0});
    figure = symbol;
    figure->SetCatchesPointer(false);

    marker = engine::Scene::Make<engine::LineRenderer>("Walker's place");
    marker->SetInWorld(false);
    marker->SetClosed(true);
    marker->SetPoints(Ring());
    marker->SetColor(Theme::Current().scene);
    marker->Owner().SetActive(false);
}

void FPSDragAndDrop::OnDestroyed() {
    if (marker) engine::Scene::Destroy(&marker->Owner());
}

// --- Dragging ---

bool FPSDragAndDrop::OnDragStart(const engine::Pointer&) {
    if (Get<engine::Button>()->IsInteractable()) ScenePointer::Instance()->TakeFromInterface(*this);
    return true;
}

void FPSDragAndDrop::StartDrag() {
    figure->Owner().SetActive(true);
}

std::optional<Vector3> FPSDragAndDrop::PlaceBelowFigure() const {
    const engine::Ray sight = InputUtils::RayThrough(InputUtils::positionOnDrag());
    const auto floor = Physics::Raycast(sight, engine::INFINITE, Layers::Mask({"Floor"}));
    if (!floor) return {};
    const Vector3 eye{floor->point.x, WalkCamera().Start().position.y, floor->point.z};
    return WalkingRoom::CanStand(eye) ? std::optional(eye) : std::nullopt;
}

void FPSDragAndDrop::Drag() {
    const auto place = PlaceBelowFigure();
    figure->Element().SetScreenPosition(InputUtils::positionOnDrag());
    figure->SetColor(place ? Theme::Current().scene : Theme::Current().medium);
    marker->Owner().SetActive(place.has_value());
    if (place) Mark(InputUtils::RayThrough(InputUtils::positionOnDrag()), *place);
}

// On top of furniture, where it can be seen.
void FPSDragAndDrop::Mark(const engine::Ray& sight, Vector3 place) {
    const auto furniture = Physics::Raycast(sight, engine::INFINITE, Layers::Mask({"Asset"}));
    marker->Pose().SetPosition(furniture ? furniture->point - sight.direction * ABOVE_FLOOR
                                         : Vector3{place.x, ABOVE_FLOOR, place.z});
}

void FPSDragAndDrop::EndDrag() {
    const auto place = PlaceBelowFigure();
    CancelDrag();
    if (!place) return;
    WalkCamera().SetTransform({*place, WalkCamera().Start().rotation});
    UIEvents::Trigger_OnCameraPanelButtonClick(CameraButtonAction::WalkMode);
}

void FPSDragAndDrop::CancelDrag() {
    figure->Owner().SetActive(false);
    marker->Owner().SetActive(false);
}

// --- Pointing at the button ---

void FPSDragAndDrop::OnPointerEnter(const engine::Pointer&) {
    const auto place = WalkingRoom::FindPlace(WalkCamera().Start());
    if (!place || ScenePointer::Instance()->IsTaken()) return;
    const Vector3 above{place->position.x, 10, place->position.z};
    Mark({above, Vector3::Down()}, place->position);
    marker->Owner().SetActive(true);
}

void FPSDragAndDrop::OnPointerExit(const engine::Pointer&) {
    if (!ScenePointer::Instance()->IsTaken()) marker->Owner().SetActive(false);
}

// The bar goes while somebody walks, and with it whoever points at the button.
void FPSDragAndDrop::OnDisabled() {
    if (marker) marker->Owner().SetActive(false);
}

}  // namespace app
