#include "app/view/cameras/beside_panels.h"

#include "app/core/broker_event_manager.h"
#include "app/home/objects/object_entity.h"
#include "app/home/scene_events.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/world_manager.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"

namespace app {

using engine::Rect;
using engine::Vector2;
using engine::Vector3;

static constexpr float SECONDS = 0.5f;  // as long as the panel takes

static Rect Between(const Rect& from, const Rect& to, float way) {
    const auto mix = [way](float a, float b) { return engine::Lerp(a, b, way); };
    return {mix(from.x, to.x), mix(from.y, to.y), mix(from.width, to.width), mix(from.height, to.height)};
}

static Vector2 Screen() {
    return engine::Host::Current().display.Shape().size;
}

Rect BesidePanels::FreeNow() {
    const Rect part = FreeView::AroundAxis();
    const Vector2 screen = Screen();
    return {part.x / screen.x, part.y / screen.y, part.width / screen.x, part.height / screen.y};
}

// How much more has to be seen for the home to fit there just as well.
static float Widening(const Rect& before, const Rect& now) {
    const auto size = [screen = Screen()](const Rect& part) {
        return PanCameraController::WholeHome(
                   {part.x * screen.x, part.y * screen.y, part.width * screen.x, part.height * screen.y})
            .size;
    };
    return size(now) / size(before);
}

// From the middle of the screen to that of a part, if the camera sees so many metres from top to bottom.
static Vector3 Aside(const Rect& part, float height) {
    const Vector2 way = part.Center() - Vector2{0.5f, 0.5f}, screen = Screen();
    return {way.x * height * screen.x / screen.y, way.y * height, 0};
}

// In shares of the screen.
static Vector2 LensShift() {
    const Vector2 screen = Screen(), way = FreeView::Axis() - screen / 2;
    return {way.x / screen.x, way.y / screen.y};
}

static Vector3 OnFloor(Vector2 position) {
    const engine::Ray ray = InputUtils::RayThrough(position);
    float distance = 0;
    engine::Plane::Through(Vector3::Zero(), Vector3::Up()).Raycast(ray, distance);
    return ray.At(distance);
}

void BesidePanels::OnCreated() {
    SceneEvents::OnEntitySelected.Add(this, [this](Entity& entity) {
        selected = dynamic_cast<ObjectEntity*>(&entity);
        tapped = InputUtils::IsTapOnScene() ? OnFloor(InputUtils::position()) : entity.GetBounds().Center();
    });
    SceneEvents::OnSelectionCleared.Add(this, [this] { selected = nullptr; });
    BrokerEventManager::editorModeOnEvent.Add(this, [this] { isNewHome = true; });
    UIEvents::OnSetShow360Mode.Add(this, [this](bool isOn) {
        isPresented = isOn;
        isDue = true;
        Aim();
    });
    FreeView::SetAimed(false);
    free = FreeNow();
    UIEvents::OnPanelShown.Add(this, [this](PanelContainer container, PanelType type) {
        if (container == PanelContainer::SIDE) Listen(type);
    });
}

// These open when something in the scene is tapped.
static bool IsAboutSelection(PanelType type) {
    switch (type) {
        case PanelType::INSPECTOR:
        case PanelType::SCALABLEINSPECTOR:
        case PanelType::WALL:
        case PanelType::MATERIAL_WALL:
        case PanelType::MATERIAL_FLOOR:
            return true;
        default:
            return false;
    }
}

void BesidePanels::Listen(PanelType type) {
    const bool wasSelection = std::exchange(isSelection, IsAboutSelection(type) && !hasRoom);
    const bool needsRoom = type != PanelType::NONE && !isSelection, frames = type == PanelType::RENDER;
    if (std::exchange(hasRoom, needsRoom) != needsRoom || isSelection || wasSelection) isDue = true;
    if (std::exchange(hasPictures, frames) != frames) isDue = true;
    Aim();
}

void BesidePanels::Aim() {
    FreeView::SetAimed(hasPictures || isPresented);
}

// --- What is selected ---

// The home stands still, unless the panel would cover what people have selected, where they have put their
// finger on it. Since then they may have pressed a button.
Rect BesidePanels::BelowFinger() const {
    constexpr float LEAST = 0.12f;  // of the screen, between that and the panel
    const Vector3 place =
        Get<engine::Camera>()->WorldToScreen(selected ? selected->Pose().Position() : tapped);
    const Rect open = FreeNow();
    Rect part = free;
    if (open.Right() < free.Right()) part.x += std::min(open.Right() - LEAST - place.x / Screen().x, 0.0f);
    if (open.y > free.y) part.y += std::max(open.y + LEAST - place.y / Screen().y, 0.0f);
    return part;
}

Rect BesidePanels::Goal() const {
    return isSelection ? belowFinger : FreeNow();
}

// --- The whole home ---

// In the last frame.
bool BesidePanels::ShowedHome() const {
    constexpr float TOLERANCE = 0.05f;  // of the screen
    const Rect part{free.x - TOLERANCE, free.y - TOLERANCE, free.width + 2 * TOLERANCE,
                    free.height + 2 * TOLERANCE};
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        const Vector3 seen = sight.Project(corner.GetPosition());
        if (!part.Contains({(seen.x + 1) / 2, (seen.y + 1) / 2})) return false;
    }
    return true;
}

// Into a window of another shape, or in place of the home before.
void BesidePanels::FitHome() {
    BeginAnew();
    auto& manager = *Get<SceneCameraManager>();
    if (manager.currentMode == manager.panController.get()) return manager.panController->Restart();
    if (manager.currentMode == manager.orbitController.get()) manager.orbitController->ShowWholeHome();
}

void BesidePanels::BeginAnew() {
    hasRoom = hasRoom || std::exchange(isSelection, false);
    free = FreeNow();
    Get<engine::Camera>()->SetLensShift(LensShift());
    isDue = false;
    way = 1;
}

// While something is dragged the home stands still below it, and follows later.
void BesidePanels::OnAfterFrame() {
    const auto& manager = *Get<SceneCameraManager>();
    if (!manager.currentMode) return;
    auto& camera = *Get<engine::Camera>();
    const bool isResized = std::exchange(screen, Screen()) != Screen();
    if ((isResized || isNewHome) && !manager.cameraInTransition &&
        WorldManager::Instance()->hierarchyIterator->GetWallsCount() > 0 &&
        (std::exchange(isNewHome, false) || ShowedHome()))
        FitHome();
    if (std::exchange(isDue, false)) {
        keepsScale = !ShowedHome();
        if (isSelection) belowFinger = BelowFinger();
        from = free;
        shiftBefore = camera.LensShift();
        way = 0;
    }
    const bool isMoving = way < 1;
    way = std::min(way + engine::Frame::Delta() / SECONDS, 1.0f);
    const float done = engine::easing::CircularOut(way);
    camera.SetLensShift(shiftBefore + (LensShift() - shiftBefore) * done);

    // Elsewhere people stand where they want to, and on its way the camera knows where it is going.
    const bool isOutside = manager.currentMode == manager.panController.get() ||
                           manager.currentMode == manager.orbitController.get();
    const Rect goal = Goal();
    if (isMoving && isOutside && !manager.cameraInTransition) {
        MoveTo(Between(from, goal, done));
    } else {
        from = free = goal;
    }
    sight = camera.Projection() *
            engine::Matrix4::Pose(Pose().Position(), Pose().Rotation(), Vector3::One()).Inverse();
}

CameraPositionAndRotation BesidePanels::Fit(const CameraPositionAndRotation& pose, Vector3 pivot,
                                            const Rect& before, const Rect& now) {
    return Fit(pose, pivot, before, now, Widening(before, now));
}

CameraPositionAndRotation BesidePanels::Fit(const CameraPositionAndRotation& pose, Vector3 pivot,
                                            const Rect& before, const Rect& now, float widening) {
    if (before == now) return pose;
    const float height = CameraBaseState::SeenHeight();
    const float depth = Vector3::Dot(pivot - pose.position, pose.rotation * Vector3::Forward());
    const float newDepth = depth * widening;
    const Vector3 step =
        Aside(before, depth * height) - Aside(now, newDepth * height) + Vector3{0, 0, depth - newDepth};
    return {pose.position + pose.rotation * step, pose.rotation};
}

void BesidePanels::MoveTo(const Rect& next) {
    const Rect before = std::exchange(free, next);
    const float widening = keepsScale ? 1 : Widening(before, next);
    auto& manager = *Get<SceneCameraManager>();
    if (manager.currentMode == manager.orbitController.get()) {
        manager.PlaceCamera(Fit({Pose().Position(), Pose().Rotation()}, manager.orbitController->Pivot(),
                                before, next, widening));
        return manager.orbitController->NotifyZoomValueHasChanged();
    }
    auto& camera = *Get<engine::Camera>();
    const float size = camera.OrthographicSize();
    camera.SetOrthographicSize(std::max(size * widening, PanCameraController::cameraZoomBounds.min));
    const Vector3 step = Aside(before, 2 * size) - Aside(next, 2 * camera.OrthographicSize());
    Pose().SetPosition(Pose().Position() + Pose().Rotation() * step);
    manager.panController->NotifyZoomValueHasChanged();
}

}  // namespace app
