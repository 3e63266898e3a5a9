/*
 * Turns, slides and zooms a perspective camera about a pivot and then decides anew which walls
 * have to fade. UpdateCamera tells from presses whether one orbits or slides, and LateUpdateCamera
 * moves the pose accordingly. Between visits the pose is kept with the free part of the screen and
 * the aspect that it was made for, and GetTransform adapts it to those of now. A home that
 * editorModeOnEvent has marked as new gets the first look instead, once it has walls.
 */
#include "app/view/cameras/orbit_camera_controller.h"

#include "app/core/broker_event_manager.h"
#include "app/home/plan/plan_marks.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/world_manager.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/free_view.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/beside_panels.h"
#include "app/view/cameras/first_look.h"
#include "app/view/cameras/fov_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Camera;
using engine::Layers;
using engine::Quaternion;
using engine::Transform;
using engine::Vector2;
using engine::Vector3;

// A drag of 600 pixels turns by 90 degrees.
static constexpr float ORBIT_SPEED = 0.15f;  // degrees a pixel
static constexpr float ZOOM_SPEED = 5;       // metres for a zoom of one
static constexpr float SIGHT = 20;           // how far away the ground is looked for
static constexpr float TRANSPARENCY_HEIGHT_CEILING = 3, TRANSPARENCY_ANGLE = 40;

static constexpr float NEAREST = 8;  // metres from the middle of homes, however small they are

static const CameraPositionAndRotation START{{-6, 10, -6}, Quaternion::Euler(45, 45, 0)};
// Short of 90 degrees, the view keeps a level direction ahead, which Slide needs to normalize.
static const Quaternion FROM_ABOVE = Quaternion::Euler(85, 0, 0);

static bool IsHomeEmpty() {
    return WorldManager::Instance()->hierarchyIterator->GetWalls().IsEmpty();
}

static WallTransparencyController& Walls() {
    return *Scenery::Instance().m_wallTransparencyController;
}

static float Pitch(const Transform& pose) {
    const float angle = pose.EulerAngles().x;
    // Makes 350 a -10, so that looking up is negative and angles can be compared and clamped.
    return angle > 180 ? angle - 360 : angle;
}

// --- Coming and going ---

void OrbitCameraController::AwakeCamera() {
    Remember(START);
    SetPivotPosition(WorldManager::Instance()->GetRoomCenter(), PIVOT_HEIGHT);
    BrokerEventManager::editorModeOnEvent.Add(&manager, [this] { isNewHome = true; });
}

void OrbitCameraController::StartCamera() {
    PutLensOn();
    Camera& camera = MainCamera();
    camera.SetLayers((camera.Layers() | Layers::Mask({"OrbitView"})) & ~Layers::Mask({"TopView", "Ruler"}));
    PlanMarks::Instance().SetPickable(false);
    SceneEvents::Trigger_IdleEditing();
    Walls().SwitchSkybox(false);
    Walls().ApplyFullTransparencyForAllCeilingFrame();
    SceneEvents::Trigger_ActiveCorrectCameraToggle(Button());
    UIEvents::Trigger_EnableDisableCameraToggleInTransition(false);
}

void OrbitCameraController::PutLensOn() {
    ActiveCameraPhysicalProperties(true);
    SetCameraFocalLength(MAIN_FOCAL_LENGTH);
}

void OrbitCameraController::EndSmoothTransition() {
    if (manager.Pose().Position().y <= TRANSPARENCY_HEIGHT_CEILING) Walls().SetCeilingCornicesToOpaque();
    NotifyZoomValueHasChanged();
    UIEvents::Trigger_EnableDisableCameraToggleInTransition(true);
    // The mark is taken away only if there are walls, so an empty home stays new. From then on the
    // pivot stays where sliding has brought it.
    if (!IsHomeEmpty() && std::exchange(isNewHome, false))
        SetPivotPosition(WorldManager::Instance()->GetRoomCenter(), PIVOT_HEIGHT);
}

void OrbitCameraController::EndCamera() {
    CancelInputCamera();
    SetTransform();
    Walls().DisableTransparentWalls();
}

// Keeps a pose together with what it was made for; GetTransform compares that with the present to
// see what has to change.
void OrbitCameraController::Remember(const CameraPositionAndRotation& pose) {
    orbitCameraTransform = pose;
    const auto& panels = *manager.Get<BesidePanels>();
    madeFor = panels.Free();
    aspect = MainCamera().Aspect();
    showedHome = panels.ShowedHome();
}
void OrbitCameraController::SetTransform(CameraPositionAndRotation newTransform) {
    Remember(newTransform);
    // An empty home stays new, or its first look would be lost before there is anything to see.
    if (!IsHomeEmpty()) isNewHome = false;
}
void OrbitCameraController::SetTransform() {
    Remember({manager.Pose().Position(), manager.Pose().Rotation()});
}

static CameraPositionAndRotation Nearest(Quaternion rotation) {
    const auto& fitting = *Scenery::Instance().m_fovCameraController;
    return {fitting.NearestPlace(rotation, FreeView::Cut() * CameraBaseState::MainLens()), rotation};
}

CameraView OrbitCameraController::OfWholeHome() const {
    return {Nearest(manager.Pose().Rotation()), MainCamera().OrthographicSize()};
}

void OrbitCameraController::StepBack(float times) {
    // The direction to the pivot stays and the distance is multiplied: 2 takes a camera from 10 m
    // to 20 m, and less than 1 brings it nearer.
    manager.Pose().SetPosition(pivot + (manager.Pose().Position() - pivot) * times);
}

CameraView OrbitCameraController::Beside(const CameraView& view, const engine::Rect& before,
                                         const engine::Rect& now, float widening) const {
    return {BesidePanels::Fit(view.pose, pivot, before, now, widening), view.size};
}

// For a home that has been looked at, a panel may have come or gone meanwhile, or the device been turned.
CameraPositionAndRotation OrbitCameraController::GetTransform() const {
    // The order matters: a new home has no pose of its own worth adapting. A whole home seen on a
    // screen of another shape is fitted again with its old rotation, and any other pose is adapted
    // to the free part.
    if (isNewHome && !IsHomeEmpty()) return FindFirstLook();
    if (showedHome && aspect != MainCamera().Aspect()) return Nearest(orbitCameraTransform.rotation);
    return BesidePanels::Fit(orbitCameraTransform, pivot, madeFor, BesidePanels::FreeNow());
}

CameraPositionAndRotation OrbitCameraController::WholeHome(Quaternion rotation) {
    const WorldManager& world = *WorldManager::Instance();
    const Vector3 middle = world.GetRoomCenter(), ground{middle.x, 0, middle.z};
    // One metre back, with the step aside that belongs to it. Both grow together with the
    // distance, so the home's middle stays in the middle of the free part.
    const Vector3 back = rotation * (FreeView::StepAside(SeenHeight()) - Vector3::Forward());
    // Starts 8 m back and goes on by 2 m, to 10, 12 and so on, until all wall ends are seen.
    // Without walls it stops at the first place.
    return {Scenery::Instance().m_fovCameraController->CalculateOrbitZoomOutRoom(
                ground + back * NEAREST, back, rotation, FreeView::Cut() * MainLens()),
            rotation};
}

void OrbitCameraController::ResetCameraToOrbitView() {
    MainCamera().SetOrthographic(false);
    PutLensOn();
    // Nearest measures by wall ends, which an empty home doesn't have; WholeHome works without.
    manager.PlaceCamera(IsHomeEmpty() ? WholeHome(FROM_ABOVE) : Nearest(FROM_ABOVE));
    SetPivotPosition(WorldManager::Instance()->GetRoomCenter(), PIVOT_HEIGHT);
    NotifyZoomValueHasChanged();
}

float OrbitCameraController::Farthest(float usual) const {
    // However large a home is, one can step back until all of it is seen. With 0 as the usual
    // limit, that distance alone decides.
    return std::max(usual, Vector3::Distance(WholeHome(manager.Pose().Rotation()).position, pivot));
}

// --- Pivot ---

void OrbitCameraController::SetPivotPosition(Vector3 newPivotPosition, float height) {
    pivot = {newPivotPosition.x, height, newPivotPosition.z};
    SceneEvents::Trigger_UpdatePivot(pivot);
}

void OrbitCameraController::UpdatePivot() {
    const Vector3 eye = manager.Pose().Position(), forward = manager.Pose().Forward();
    const float sight = std::max(SIGHT, 1.5f * Vector3::Distance(eye, pivot));  // large homes are far away
    if (const auto ground = engine::Physics::Raycast({eye, forward}, sight, Layers::Mask({"Ground"}))) {
        // Stops on the line of sight 1 m above ground at height 0: from 10 m up with the ground 20
        // m away, 20 / 10 = 2 m are left out, so 18 m ahead.
        SetPivotPosition(eye + forward * (ground->distance - ground->distance / eye.y), PIVOT_HEIGHT);
    } else {
        // With no ground in sight, the point of the line of sight nearest to the old pivot takes
        // over, so the depth stays about the same.
        const Vector3 ahead = eye + Vector3::Project(pivot - eye, forward);
        SetPivotPosition(ahead, ahead.y);
    }
}

// --- Walls in the way ---

// Above a phone's panel a home is seen from before it, however steeply the camera looks: there its near walls
// would soon hide half of the floor.
bool OrbitCameraController::LooksOverWalls(Quaternion rotation, const engine::Rect& part) {
    constexpr float ABOVE_PANEL = 0.55f, ANGLE_ABOVE_PANEL = 70;  // a share of the screen; degrees
    // Goes through the middle of the free part, which is what one looks at, and not through the
    // middle of the screen.
    const Vector3 sight = rotation * (Vector3::Forward() + BesidePanels::Aside(part, SeenHeight()));
    // A part from 0.4 up to 1 has its middle at 0.7 and needs 70 degrees; the whole screen, with
    // 0.5, needs 40.
    const float least = part.Center().y > ABOVE_PANEL ? ANGLE_ABOVE_PANEL : TRANSPARENCY_ANGLE;
    return std::asin(-sight.Normalized().y) * engine::DEGREES >= least;
}

void OrbitCameraController::CheckMaterialTransparency() {
    const float height = manager.Pose().Position().y;
    const bool isHigh = height > TRANSPARENCY_HEIGHT_CEILING;
    // From low down, at a flat angle or while floors are shown, the closest walls fade. A high and
    // steep view goes on to the other branch, where CameraInsideRoom may already settle the
    // matter.
    if (!isHigh || Walls().ShowsFloors() ||
        !LooksOverWalls(manager.Pose().Rotation(), manager.Get<BesidePanels>()->Free())) {
        // Seen from above, a ceiling's frame would be a beam before the room.
        Walls().GetClosestWallsForFullTransparency(isHigh || height > BuildMeasures::buildHeight);
    } else if (!Walls().CameraInsideRoom()) {
        Walls().ShowWallsAroundSelection();
        Walls().ApplyFullTransparencyForWallsCeilingCornices();
    }
}

// --- Zoom ---

void OrbitCameraController::CameraZooming(float scroll) {
    if (PopupManager::isAnyPopupOpened) return;
    const Vector3 position = manager.Pose().Position();
    // A positive scroll goes back: 0.1 is half a metre.
    const Vector3 next = position - manager.Pose().Forward() * (ZOOM_SPEED * scroll);
    const bool isNearest = Vector3::Distance(position, pivot) < maxZoomDistanceToTarget;
    // Both must hold: far from the world's origin, and farther from the pivot than it takes to see
    // the whole home.
    const bool isFarthest =
        next.Length() > maxZoomTotalDistance * Receding() && Vector3::Distance(next, pivot) > Farthest(0);
    // Each limit stops one direction, so whoever is beyond it can still return.
    if (scroll < 0 ? !isNearest : !isFarthest) manager.Pose().SetPosition(next);
    NotifyZoomValueHasChanged();
}

// Along the line of sight, never through the pivot or the floor.
void OrbitCameraController::Pinch(Vector2, float spread) {
    constexpr Range PIVOT_DISTANCE{1, 25};
    constexpr float METRES = 6;  // for fingers that spread to twice their distance
    Range limits = Receded(PIVOT_DISTANCE);
    const float usual = limits.max;
    limits.max = Farthest(usual);
    const Vector3 eye = manager.Pose().Position(), ahead = manager.Pose().Forward();
    // The first is the straight distance, the second how far along the line of sight the pivot
    // lies; negative means behind the camera.
    const float before = Vector3::Distance(eye, pivot), toPivot = Vector3::Dot(pivot - eye, ahead);
    const float aside = Vector3::Distance(eye + ahead * toPivot, pivot);
    const bool isPivotInTheWay = toPivot > 0 && aside < limits.min;
    // A spread of 0.5 gives 3 m, but twice that from 50 m away if the usual limit is 25.
    const float wanted = METRES * spread * std::max(before / usual, 1.0f);  // large homes are far away
    // Looking down with y = -0.5 from 7 m above the lowest height leaves 14 m. The small number
    // avoids dividing by zero when looking level or up.
    const float toFloor = (eye.y - cameraPosBoundsY.min) / std::max(-ahead.y, 1e-3f);
    // The 1 percent keeps rounding from ending just inside the nearest distance, where the whole
    // step would be refused.
    const float free = isPivotInTheWay ? std::min(toFloor, toPivot - limits.min * 1.01f) : toFloor;
    // Going back makes wanted negative, so neither floor nor pivot holds it up.
    const float way = std::min(wanted, std::max(free, 0.0f));
    const float after = Vector3::Distance(eye + ahead * way, pivot);
    // Beyond the farthest distance, steps that come nearer are still taken: with a limit of 30,
    // from 40 to 35.
    if (limits.Clamp(after) == after || (after > limits.max && after < before))
        manager.Pose().SetPosition(eye + ahead * way);
    NotifyZoomValueHasChanged();
}

float OrbitCameraController::Percentage() const {
    return Receded({maxZoomDistanceToTarget, maxZoomTotalDistance})
        .ShareOf(Vector3::Distance(manager.Pose().Position(), pivot));
}

void OrbitCameraController::NotifyZoomValueHasChanged() {
    ZoomValue::NotifyZoomValueHasChanged();
    CheckMaterialTransparency();
}

// --- Turning and sliding ---

void OrbitCameraController::UpdateCamera() {
    // Matters when a finger comes down: a turn begun on the scene goes on above the interface.
    const bool isFree = !InputUtils::IsPointerOverGameObject();
    if (InputUtils::isPressUp()) {
        isOrbiting = false;
    } else if (InputUtils::isPressDown() && isFree) {
        isOrbiting = true;
    }

    if (engine::Input::Touches().size() != 2 || InputUtils::isPressUpRight()) {
        isPanning = false;
        // Set again when a finger lifts, so a slide that ended because the fingers spread can't
        // resume within the same touch.
        paningEnd = true;
    } else if (InputUtils::isPressDownRight() && paningEnd) {
        currentTwoFingerDistance = InputUtils::twoFingerDistance();
        if (!isFree) return;
        isOrbiting = false;
        isPanning = true;
        paningEnd = false;
    }
}

void OrbitCameraController::LateUpdateCamera() {
    const Vector2 movement = InputUtils::movement();
    if (isOrbiting) Turn(movement);
    if (!isPanning) return;
    // Measured against the distance at the start: fingers that move apart or together by more are
    // pinching, not sliding.
    isPanning = std::fabs(InputUtils::twoFingerDistance() - currentTwoFingerDistance) <= FINGERS_THRESHOLD;
    if (isPanning) Slide(movement);
}

void OrbitCameraController::Turn(Vector2 movement) {
    if (movement == Vector2{}) return;
    Transform& pose = manager.Pose();
    pose.RotateAround(pivot, Vector3::Up(), movement.x * ORBIT_SPEED);
    const float pitch = Pitch(pose);
    // Turns by what the limits leave over: with one at 85 degrees, a pitch of 80 that should
    // become 89 turns by 5. Right is read after the turn about the vertical, so the camera doesn't
    // roll.
    pose.RotateAround(pivot, pose.Right(), cameraRotBoundsX.Clamp(pitch - movement.y * ORBIT_SPEED) - pitch);
    CheckMaterialTransparency();
}

void OrbitCameraController::Slide(Vector2 movement) {
    if (movement == Vector2{}) return;
    const Camera& camera = MainCamera();
    Transform& pose = manager.Pose();
    // The height seen at the distance of the ground straight below: from 10 m up with 60 degrees
    // about 11.5 m, so 90 of 900 pixels move by 1.15 m.
    const float seenHeight = pose.Position().y * std::tan(camera.FieldOfView() / 2 * engine::RADIANS) * 2;
    const Vector2 way = movement * (seenHeight / camera.PixelSize().y);
    const auto flat = [](Vector3 direction) { return Vector3{direction.x, 0, direction.z}; };
    // Until the farthest wall is what the camera turns about.
    const Vector3 toCamera = pose.Position() - pivot;
    const engine::Bounds home = Home();
    // The camera goes against the finger, so that the home follows it. Flattening shortens a steep
    // forward, hence Normalized: a drag upward goes as far at any pitch.
    pose.SetPosition(Slid(pose.Position(),
                          flat(pose.Right()) * -way.x - flat(pose.Forward()).Normalized() * way.y,
                          {cameraPosBoundsX, Receded(cameraPosBoundsY), cameraPosBoundsZ},
                          {home.min + toCamera, home.max + toCamera}));
    // Follows the move, so that the next turn goes about what is now in the middle.
    UpdatePivot();
    CheckMaterialTransparency();
}

}  // namespace app
