/*
 * Shows the home as a flat plan from straight above, to be dragged and zoomed. SceneCameraManager
 * starts and ends the mode, but calls BlendProjection in other modes too, since flatness has to
 * travel back to 0 after leaving. UpdateCamera only decides whether a drag is on, and
 * LateUpdateCamera then turns the pointer's way into metres. Drags and zooms both shift the camera
 * through MoveBy, which applies the bounds. The scale is the orthographic size, half of the height
 * seen, and is kept in the shared camera.
 */
#include "app/view/cameras/pan_camera_controller.h"

#include "app/home/plan/plan_marks.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/static_resources.h"
#include "app/home/templates.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "app/home/world_manager.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/beside_panels.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/view/floor_plan_canvas.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/environment.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"

namespace app {

using engine::Camera;
using engine::Input;
using engine::Layers;
using engine::Matrix4;
using engine::Quaternion;
using engine::Transform;
using engine::Vector2;
using engine::Vector3;

// Half of the height seen, like the other zooms, so at a widening of 1 a tiny home still gets a
// plan 11 metres high.
static constexpr float SMALLEST_PLAN = 5.5f;  // however small the home is
static constexpr Range PINCHED{1.0001f, 10};  // how near and far fingers bring it

static Quaternion StraightDown() {
    return Quaternion::Euler(90, 0, 0);
}

engine::Bounds PanCameraController::Drawing() {
    engine::Bounds drawing = Home();
    if (FloorPlanCanvas::Instance()->IsVisible()) drawing.Include(FloorPlanCanvas::Instance()->GetBounds());
    return drawing;
}

PlanView PanCameraController::WholeHome(const engine::Rect& free, const engine::Bounds& drawing) {
    return FreeView::Fit(drawing, SMALLEST_PLAN * Widening(), free);
}

// The upper end is the largest of three sizes. If the usual limit is 10.5, the whole home needs 14
// and the camera stands at 16, the limit is 16: zooming out then does nothing, and the view isn't
// pulled in by a jump. As people come nearer, the limit sinks with them, down to 14.
Range PanCameraController::Zooms(Range usual) {
    const Range zooms = Widened(usual);
    return {zooms.min, std::max({zooms.max, WholeHome().size, MainCamera().OrthographicSize()})};
}

Matrix4 PanCameraController::MatrixLerp(const Matrix4& from, const Matrix4& to, float time) {
    Matrix4 result;
    for (size_t i = 0; i < result.m.size(); ++i) result.m[i] = engine::Lerp(from.m[i], to.m[i], time);
    return result;
}

// --- Coming and going ---

void PanCameraController::AwakeCamera() {
    ActiveCameraPhysicalProperties(false);
    LieFlat();
    ShowPlan(true);
}

// The picture isn't orthographic yet when coming from another mode. Setting isCurrent only turns
// the direction of BlendProjection, which calls ArriveInPlan at the end. The size is set here
// already because the blend aims at it. The camera toggle gets false here and true again in
// EndSmoothTransition.
void PanCameraController::StartCamera() {
    isCurrent = true;
    ActiveCameraPhysicalProperties(false);
    SetCameraFocalLength(MAIN_FOCAL_LENGTH);
    MainCamera().SetOrthographicSize(WholeHome().size);
    auto& walls = *Scenery::Instance().m_wallTransparencyController;
    walls.SwitchSkybox(false);
    SceneEvents::Trigger_IdleEditing();
    ShowPlan(true);
    SceneEvents::Trigger_ActiveCorrectCameraToggle(Button());
    walls.ApplyFullTransparencyForWallsCeilingCornices();
    walls.ApplyFullTransparencyForAllCeilingFrame();
    UIEvents::Trigger_EnableDisableCameraToggleInTransition(false);
}

void PanCameraController::EndSmoothTransition() {
    // Whoever keeps the pose of another mode brings a tilted one; plans are only seen from straight above.
    if (Quaternion::Angle(manager.Pose().Rotation(), StraightDown()) > 0.1f) {
        // After a flight the camera already looks straight down and stays put. With a kept pose
        // the manager doesn't place it, and SetTransform ignores that pose here, so the tilted
        // camera has to be moved now.
        manager.PlaceCamera(GetTransform());
    }
    UIEvents::Trigger_EnableDisableCameraToggleInTransition(true);
}

// Flatness is left as it is, so that BlendProjection can lead the picture back to the lens from
// there.
void PanCameraController::EndCamera() {
    isCurrent = isPanning = false;
    MainCamera().SetOrthographic(false);
    ShowPlan(false);
}

// The height doesn't change the scale of a flat plan, but BlendProjection divides by it on the
// way.
CameraPositionAndRotation PanCameraController::GetTransform() const {
    const Vector3 above = WholeHome().camera;
    return {{above.x, cameraPosBoundsY.max, above.z}, StraightDown()};
}

CameraView PanCameraController::Beside(const CameraView& view, const engine::Rect& before,
                                       const engine::Rect& now, float widening) const {
    // Both offsets are measured at their own scale: a view of size 5 widened by 1.2 gets size 6,
    // so heights of 10 and 12 metres are passed. The difference is in the camera's own axes, and
    // the rotation turns it into the world's.
    const float size = std::max(view.size * widening, cameraZoomBounds.min);
    const Vector3 step = BesidePanels::Aside(before, 2 * view.size) - BesidePanels::Aside(now, 2 * size);
    return {{view.pose.position + view.pose.rotation * step, view.pose.rotation}, size};
}

// A plan is lit evenly, whatever the sun does, and from above: ceilings would keep the light out.
void PanCameraController::ShowPlan(bool plan) {
    const uint32_t ceilings = Layers::Mask({"Ceiling"});
    // Only the ceiling bit changes, so the layers that LieFlat or another mode has chosen remain.
    MainCamera().SetLayers(plan ? MainCamera().Layers() & ~ceilings : MainCamera().Layers() | ceilings);
    StaticResources::Instance()->m_directionalLight->SetCastsShadows(!plan);
    engine::Environment::SetFilm(plan ? engine::Film::Plan : engine::Film::Room);
    Scenery::Instance().m_dirLightController->ShowDaylight();
    // Its lines leave out the corners, where the walls themselves show.
    const auto& wall = *StaticResources::Instance()->m_WallEntityPrefab->Get<WallEntity>();
    const engine::Color color =
        plan ? WallTypeController::GetWallTypeLineRendererColor(WallType::Default) : WallSectionColor();
    wall.m_frameRenderer->SharedMaterial()->SetColor(color);
    // Those that have been faded don't share its material any longer.
    for (WallEntity& one : WorldManager::Instance()->hierarchyIterator->GetWalls())
        one.SetSectionColor(color);
}

// --- The projection ---

// Both ways, so that leaving the mode again at once turns the change round.
void PanCameraController::BlendProjection(float step) {
    // The second condition matters when the mode is left and entered again before the next call:
    // flatness is still 1, but EndCamera has switched orthographic off, and ArriveInPlan must run
    // once more.
    const float goal = isCurrent ? 1 : 0;
    if (flatness == goal && MainCamera().IsOrthographic() == isCurrent) return;
    // Clamped at both ends, so a step of 1 finishes the change at once. A frame of 0.016 seconds
    // gives a step of 0.02, which makes 50 frames for the whole way.
    flatness = isCurrent ? std::min(flatness + step, 1.0f) : std::max(flatness - step, 0.0f);
    if (flatness == 1) return ArriveInPlan();
    Camera& camera = MainCamera();
    if (flatness == 0) return camera.ResetProjection();

    // Divided by its distance from the ground, the lens's projection shows the ground in the plan's scale,
    // which then changes evenly.
    Matrix4 lens = Matrix4::Perspective(camera.FieldOfView(), camera.Aspect(), camera.Near(), camera.Far());
    // Scaling a whole projection matrix doesn't alter its picture, but it does alter the mixture.
    // From 12.5 metres up, the ground has a w of 12.5, which becomes 1 as in the orthographic
    // matrix. The lower limit of 1 avoids dividing by zero or by a tiny height.
    for (float& number : lens.m) number /= std::max(manager.Pose().Position().y, 1.0f);
    const Matrix4 plan =
        Matrix4::Orthographic(camera.OrthographicSize(), camera.Aspect(), camera.Near(), camera.Far());
    camera.SetProjection(MatrixLerp(lens, plan, flatness));
}

// LieFlat makes the camera orthographic, which lets BlendProjection return early from the next
// frame on.
void PanCameraController::ArriveInPlan() {
    LieFlat();
    PlanMarks::Instance().SetPickable(true);
    Scenery::Instance().m_wallTransparencyController->CameraInsideRoom();
    NotifyZoomValueHasChanged();
}

void PanCameraController::LieFlat() {
    Camera& camera = MainCamera();
    camera.SetOrthographic(true);
    camera.SetLayers((camera.Layers() | Layers::Mask({"TopView", "Ruler"})) & ~Layers::Mask({"OrbitView"}));
}

// --- Zoom ---

void PanCameraController::CameraZooming(float scroll) {
    if (PopupManager::isAnyPopupOpened) return;
    ZoomAbout(FreeView::OnScreen().Center(), Zooms().Clamp(MainCamera().OrthographicSize() - scroll));
}

void PanCameraController::Pinch(Vector2 place, float spread) {
    // A share of the present size, so the same pinch feels alike near and far: a spread of 0.1
    // takes 8 to 7.2.
    ZoomAbout(place, Zooms(PINCHED).Clamp(MainCamera().OrthographicSize() * (1 - spread)));
}

void PanCameraController::ZoomAbout(Vector2 place, float size) {
    // Must be read before the new size is set. On a screen 1000 pixels high, going from size 6 to
    // 5 shrinks a pixel from 0.012 to 0.010 metres. A point 200 pixels right of the axis was 2.4
    // metres away and is now 2.0, so the camera moves 0.4 to the right. Where MoveBy is held back
    // by the bounds, the point slips a little.
    const float nearer = MainCamera().OrthographicSize() - size;
    MainCamera().SetOrthographicSize(size);
    MoveBy((place - FreeView::Axis()) * (nearer * 2 / MainCamera().PixelSize().y));
    NotifyZoomValueHasChanged();
}

void PanCameraController::NotifyZoomValueHasChanged() {
    ZoomValue::NotifyZoomValueHasChanged();
    constexpr float USUAL_HEIGHT = 800;  // of a screen; a lower one shows as much on fewer pixels
    // A screen 400 pixels high gives 2, and one of 800 or more gives 1.
    const float lowness = std::max(USUAL_HEIGHT / MainCamera().PixelSize().y, 1.0f);
    const float farness = std::max(Widening(), MainCamera().OrthographicSize() / cameraZoomBounds.max);
    PlanMarks::Instance().SetZoom(Percentage(), farness * lowness);
}

// Measured in the usual range, which doesn't grow with the home as that of Zooms does.
float PanCameraController::Percentage() const {
    return Widened(cameraZoomBounds).ShareOf(MainCamera().OrthographicSize());
}

// --- Dragging ---

static bool IsHeldByMouse() {
    return Input::Touches().empty() && Input::IsHeld("MouseMiddle");
}

void PanCameraController::UpdateCamera() {
    // Releases are looked at first, so that they win over a press in the same frame. When no
    // branch applies, isPanning keeps its value, which carries a drag from frame to frame.
    if (InputUtils::isPressUp() || InputUtils::isPressUpRight() ||
        (Input::Touches().empty() && !IsHeldByMouse())) {
        isPanning = false;
    } else if (Input::WasPressed("MouseMiddle")) {
        isPanning = !engine::Interface::IsPointerOver();
    } else if ((InputUtils::isPressDown() || (InputUtils::isPressDownRight() && !Input::IsByMouse())) &&
               !InputUtils::IsPointerOverGameObject()) {
        isPanning = true;
    }
}

void PanCameraController::MoveBy(Vector2 way) {
    Transform& pose = manager.Pose();
    // Seen from straight above, the camera's up direction lies level, so moving up the screen
    // slides over the ground and keeps the height.
    pose.SetPosition(Slid(pose.Position(), pose.Right() * way.x + pose.Up() * way.y,
                          {cameraPosBoundsX, cameraPosBoundsY, cameraPosBoundsZ}, Drawing()));
}

void PanCameraController::LateUpdateCamera() {
    // The cursor is remembered even while nothing is dragged. Otherwise the first frame of a drag
    // would leap by all that the mouse had moved since the last one.
    const Vector2 cursor = InputUtils::position(), moved = cursor - std::exchange(cursorOrigin, cursor);
    if (!isPanning) return;
    const Camera& camera = MainCamera();
    // Metres per pixel, negative because the camera goes against the finger to carry the plan
    // along. At size 5 on 1000 pixels, 50 pixels to the right move the camera half a metre to the
    // left.
    MoveBy((IsHeldByMouse() ? moved : InputUtils::movement()) *
           (-camera.OrthographicSize() * 2 / camera.PixelSize().y));
}

}  // namespace app
