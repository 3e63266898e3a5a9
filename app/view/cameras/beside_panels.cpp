#include "app/view/cameras/beside_panels.h"

#include "app/ui/panels/panel_events.h"
#include "app/view/cameras/free_view.h"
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

void BesidePanels::OnCreated() {
    FreeView::SetAimed(false);
    free = FreeNow();
    UIEvents::OnPanelShown.Add(this, [this](PanelContainer container, PanelType type) {
        if (container != PanelContainer::SIDE) return;
        const bool isOpen = type != PanelType::NONE, frames = type == PanelType::RENDER;
        if (std::exchange(hasPanel, isOpen) != isOpen) isDue = true;
        if (std::exchange(hasPictures, frames) != frames) isDue = true;
        FreeView::SetAimed(frames);
    });
}

void BesidePanels::BeginAnew() {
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
    if (std::exchange(isDue, false)) {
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
    const Rect goal = FreeNow();
    if (isMoving && isOutside && !manager.cameraInTransition) {
        MoveTo(Between(from, goal, done));
    } else {
        from = free = goal;
    }
}

CameraPositionAndRotation BesidePanels::Fit(const CameraPositionAndRotation& pose, Vector3 pivot,
                                            const Rect& before, const Rect& now) {
    if (before == now) return pose;
    const float height = CameraBaseState::SeenHeight();
    const float depth = Vector3::Dot(pivot - pose.position, pose.rotation * Vector3::Forward());
    const float newDepth = depth * Widening(before, now);
    const Vector3 step =
        Aside(before, depth * height) - Aside(now, newDepth * height) + Vector3{0, 0, depth - newDepth};
    return {pose.position + pose.rotation * step, pose.rotation};
}

void BesidePanels::MoveTo(const Rect& next) {
    const Rect before = std::exchange(free, next);
    auto& manager = *Get<SceneCameraManager>();
    if (manager.currentMode == manager.orbitController.get()) {
        manager.PlaceCamera(
            Fit({Pose().Position(), Pose().Rotation()}, manager.orbitController->Pivot(), before, next));
        return manager.orbitController->NotifyZoomValueHasChanged();
    }
    auto& camera = *Get<engine::Camera>();
    const float size = camera.OrthographicSize();
    camera.SetOrthographicSize(
        CameraBaseState::Widened(PanCameraController::cameraZoomBounds).Clamp(size * Widening(before, next)));
    const Vector3 step = Aside(before, 2 * size) - Aside(next, 2 * camera.OrthographicSize());
    Pose().SetPosition(Pose().Position() + Pose().Rotation() * step);
    manager.panController->NotifyZoomValueHasChanged();
}

}  // namespace app
