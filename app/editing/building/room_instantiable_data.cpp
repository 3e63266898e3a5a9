/*
 * Moves a room outline with the pointer, snaps it and tests it against a plan of the home. Each
 * update leaves its result in corners and canPlaceRoom, which the check and the final placing
 * read. StartInstantiation must come first, as it fills the plan and the snapping.
 */
#include "app/editing/building/room_instantiable_data.h"

#include "app/commands/job_manager.h"
#include "app/commands/location_installation_job_command.h"
#include "app/editing/building/room_place_holder_controller.h"
#include "app/editing/building/room_shape.h"
#include "app/home/plan/screen_scale.h"
#include "app/home/world_manager.h"
#include "app/placement/home_plan.h"
#include "app/placement/lines_renderer_controller.h"
#include "app/placement/movement_validation.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"
#include "engine/ui/interface.h"

namespace app {

using engine::Vector3;

static constexpr float HINT_SECONDS = 3;

RoomInstantiableData::RoomInstantiableData(const RoomShape& shape)
    : roomVertex(shape.Outline()), corners(roomVertex) {}

void RoomInstantiableData::StartInstantiation() {
    RoomPlaceHolderController::Instance()->CreateARoom(RoomOutline(roomVertex));
    LookAtHome();
    // An earlier room may still be arriving, and people undo things with their other hand.
    JobManager::Instance()->onEdited.Add(this, &RoomInstantiableData::LookAtHome);
}

void RoomInstantiableData::LookAtHome() {
    // Read anew after each edit, so the carried room has to be added again and its number renewed.
    home = HomePlan(*WorldManager::Instance()->hierarchyIterator).outlines;
    snapping.emplace(home, std::span<const PlanPlace>(), HandScale());
    room = home.Add(RoomOutline(corners));
}

void RoomInstantiableData::UpdateInstantiation() {
    const auto& camera = *SceneCameraManager::mainCamera->Get<engine::Camera>();
    // Until then canPlaceRoom keeps its last value, false at first.
    if (!camera.IsOrthographic()) return;  // it is still on its way to the plan
    const Vector3 pointer = camera.ScreenToWorld(InputUtils::positionOnDrag(), 0);
    // Starts from the untouched shape each time, so snapping does not add up: a corner at -2 with
    // the pointer at 5 gives 3, and an offset of 0.1 makes it 3.1 for this frame only.
    for (size_t i = 0; i < corners.size(); ++i) corners[i] = roomVertex[i] + Vector3{pointer.x, 0, pointer.z};
    const SnappedShape snapped = snapping->SnapRoom(corners);
    for (Vector3& corner : corners) corner += snapped.offset;
    home.Reshape(room, corners);
    const HintKey problem = MovementValidation::NewRoom(home, room);
    const bool isOverPlan = !engine::Interface::IsPointerOver();
    canPlaceRoom = isOverPlan && problem.empty();
    if (isOverPlan && !problem.empty() && InputUtils::isPressUp())
        HintPopupController::Instance()->Refuse(std::string(problem), HINT_SECONDS);

    auto& outline = *RoomPlaceHolderController::Instance();
    outline.SetPosition(pointer + snapped.offset);
    canPlaceRoom ? outline.SetCurrentRoomNormalColor() : outline.SetCurrentRoomWrongColor();
    LinesRendererController::Instance()->ShowLines(snapped.lines);
}

// Fingers let go of what may not stand there; a mouse keeps it until a better place is clicked.
bool RoomInstantiableData::InstantiationCheck() {
    return canPlaceRoom || InputUtils::isMobile();
}

void RoomInstantiableData::EndInstantiation() {
    // Stops listening before the job is created, so an edit it reports no longer reaches
    // LookAtHome. canPlaceRoom survives this call; if it is false, as a finger's release allows,
    // nothing is built.
    CancelInstantiation();
    isBuilt = canPlaceRoom;
    if (isBuilt) LocationInstallationJobCommand::CreateLocationFromData(corners);
}

void RoomInstantiableData::CancelInstantiation() {
    JobManager::Instance()->onEdited.RemoveAll(this);
    RoomPlaceHolderController::Instance()->HideRoom();
    LinesRendererController::Instance()->HideLines();
}

}  // namespace app
