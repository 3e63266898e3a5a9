#include "app/editing/dragging/object_transform_controller.h"

#include "app/commands/job_manager.h"
#include "app/commands/multiple_job_commands.h"
#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/editing/dragging/object_collision_controller.h"
#include "app/editing/dragging/rotate_gizmo_controller.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/home/objects/object_entity.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"

namespace app {

using engine::Vector2;
using engine::Vector3;

static constexpr float ANGLE_STEP = 1, FASTEST_TURN = 4;  // degrees in a frame
static constexpr float HINT_SECONDS = 3;

// In interface units: fingers needn't be as exact as a mouse.
static float ReachOfHand() {
    return InputUtils::isMobile() ? 24 : 10;
}

// Who walks through the home looks around with the same presses.
static constexpr auto IsWalking = &FpsCameraController::IsWalking;

// --- The selection ---

void ObjectTransformController::OnCreated() {
    SceneEvents::OnSelectionCleared.Add(this, &ObjectTransformController::ClearElementSelected);
}

void ObjectTransformController::SetSelectedObject(ObjectEntity& newAsset) {
    if (!(selectedAsset == &newAsset)) ClearElementSelected();
    selectedAsset = newAsset;
    if (IsWalking()) return;
    if (!gizmo) gizmo = RotateGizmoController::Make(Owner());
    gizmo->ShowAround(newAsset);
}

void ObjectTransformController::ClearElementSelected() {
    if (gesture != Gesture::None) ScenePointer::Instance()->BreakOff();
    selectedAsset = nullptr;
    if (gizmo) gizmo->Hide();
}

const engine::SceneObject* ObjectTransformController::Handle() const {
    return gizmo ? &gizmo->Handle() : nullptr;
}

float ObjectTransformController::RingRadius() const {
    return gizmo ? gizmo->OuterRadius() : 0;
}

bool ObjectTransformController::IsKnobAt(Vector2 pointer) const {
    return gizmo && gizmo->IsKnobAt(pointer, ReachOfHand());
}

void ObjectTransformController::OnFrame() {
    const bool isThere = selectedAsset && selectedAsset->IsActive();
    if (!isThere && gizmo && gizmo->Owner().IsActive()) ClearElementSelected();
}

// --- Dragging ---

bool ObjectTransformController::TakesPress() {
    const auto editing = EditionManager::Instance();
    const bool isSelecting = editing->GetCurrentMode() == editing->m_pickerMode.get();
    if (!selectedAsset || !gizmo || blockMovement || !isSelecting || IsWalking()) return false;
    pressedAt = InputUtils::position();
    gesture = MeaningOf(pressedAt);
    return gesture != Gesture::None;
}

// Also where others stand before or on it: what is selected comes first.
bool ObjectTransformController::IsSelectedAt(Vector2 place) const {
    std::array<engine::Hit, 64> buffer;
    const auto hits = engine::Physics::RaycastAll(InputUtils::RayThrough(place), buffer, engine::INFINITE,
                                                  engine::Layers::Mask({"Asset"}));
    return std::any_of(hits.begin(), hits.end(),
                       [&](const engine::Hit& hit) { return hit.object->IsBelow(selectedAsset->Owner()); });
}

static bool IsAnythingAt(Vector2 place) {
    return engine::Physics::Raycast(InputUtils::RayThrough(place), engine::INFINITE,
                                    engine::Layers::Mask({"Asset"}))
        .has_value();
}

// The body moves, the ring turns. A press beside both means the nearer one, as far as a finger may miss it,
// and small things, which may stand on others, are as large as a finger. Whatever else is there isn't the
// ring.
ObjectTransformController::Gesture ObjectTransformController::MeaningOf(Vector2 press) const {
    if (gizmo->IsKnobAt(press)) return Gesture::Turn;
    if (IsSelectedAt(press)) return Gesture::Move;
    const bool isOther = IsAnythingAt(press);
    const float hand = ReachOfHand(), toRing = gizmo->DistanceTo(press);
    if (InputUtils::isMobile()) {
        const Vector3 middle =
            engine::Camera::Main()->WorldToScreen(selectedAsset->GetRendererBounds().Center());
        const Vector2 way = Vector2{middle.x, middle.y} - press;
        const bool isSmall = way.Length() < hand;
        const float step = isSmall ? way.Length() : std::clamp(toRing, hand / 2, hand);
        if ((!isOther || isSmall) && IsSelectedAt(press + way.Normalized() * step)) return Gesture::Move;
    }
    return !isOther && toRing < hand ? Gesture::Turn : Gesture::None;
}

void ObjectTransformController::StartDrag() {
    poseAtPress = ObjectPose::Of(*selectedAsset);
    wasStuck = ObjectCollisionController::IsStuck(*selectedAsset);
    carried.emplace(*selectedAsset);
    if (gesture == Gesture::Move) {
        move.emplace(*selectedAsset, *carried, pressedAt);
    } else {
        grip = gizmo->DirectionTo(pressedAt).value_or(0) - selectedAsset->Pose().EulerAngles().y;
        gizmo->SetTurning(true);
    }
}

void ObjectTransformController::Drag() {
    if (blockMovement) return;
    if (gesture == Gesture::Turn) {
        for (int i = 0; i < engine::Input::Steps(); ++i) Turn();
    } else if (!InputUtils::IsPointerOverInterface()) {  // below a panel nobody would find it again
        move->MoveTo(InputUtils::position());
    }
    carried->Follow();
}

// In whole degrees. It follows a fast hand with some delay.
void ObjectTransformController::Turn() {
    const auto direction = gizmo->DirectionTo(InputUtils::position());
    if (!direction) return;
    const float way = engine::DeltaAngle(selectedAsset->Pose().EulerAngles().y, *direction - grip);
    if (std::fabs(way) < ANGLE_STEP) return;
    const float step = engine::Round(std::clamp(std::fabs(way) / 2, ANGLE_STEP, FASTEST_TURN));
    selectedAsset->Pose().Rotate(Vector3::Up(), std::copysign(step, way));
}

void ObjectTransformController::EndDrag() {
    if (!wasStuck && ObjectCollisionController::IsStuck(*selectedAsset)) {
        HintPopupController::Instance()->Refuse("HINT_28", HINT_SECONDS);
        return CancelDrag();
    }
    const ObjectPose pose = ObjectPose::Of(*selectedAsset);
    std::vector<JobCommand> commands{
        std::make_shared<Object3dTransformationJobCommand>(*selectedAsset, poseAtPress, pose)};
    carried->AddCommands(commands);
    Release();
    if (pose == poseAtPress) return;
    JobManager::Instance()->AddJob(std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(commands)));
}

void ObjectTransformController::CancelDrag() {
    if (selectedAsset) {
        poseAtPress.GiveTo(*selectedAsset);
        carried->GoBack();
    }
    Release();
}

void ObjectTransformController::Release() {
    gesture = Gesture::None;
    move.reset();
    carried.reset();
    gizmo->SetTurning(false);
}

}  // namespace app
