/*
 * Shows the lengths and areas of the home while walls are drawn, and moves a ball along with the
 * mouse as a pencil. Start reads the home and listens for edits, each of which has it read again.
 * End takes back the listener, the ball and the measurements.
 */
#include "app/editing/wall_build_mode.h"

#include "app/commands/job_manager.h"
#include "app/editing/building/vertex_ball.h"
#include "app/editing/edition_manager.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "app/home/world_manager.h"
#include "app/placement/home_plan.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"
#include "engine/ui/interface.h"

namespace app {

static const SceneHierarchyIterator& Home() {
    return *WorldManager::Instance()->hierarchyIterator;
}

void WallBuildMode::Start() {
    LookAtHome();
    JobManager::Instance()->onEdited.Add(this, &WallBuildMode::LookAtHome);  // undoing goes on
}

void WallBuildMode::LookAtHome() {
    // The ball falls into place along these outlines, so they must be renewed when walls change.
    VertexBall::Instance()->SetHome(HomePlan(Home()).outlines);
    for (Location& room : Home().GetLocations()) room.GetLocationBehaviour()->ShowMeasurements();
}

// The pencil is a mouse's: a finger would hide it.
void WallBuildMode::Update() {
    const bool isRightButton = InputUtils::isPressDownRight() && !InputUtils::isMobile();
    // Leaving comes first, so the ball is not switched on again in the same call.
    if (isRightButton) return EditionManager::Instance()->SetIdleState();
    const auto& camera = *SceneCameraManager::mainCamera->Get<engine::Camera>();
    auto& ball = *VertexBall::Instance();
    const bool isInPlan = camera.IsOrthographic() && !engine::Interface::IsPointerOver();
    ball.SetActiveVertexBall(isInPlan && !InputUtils::isMobile());
    ball.UpdatePosition(camera.ScreenToWorld(InputUtils::position(), 0));
}

bool WallBuildMode::Escape() {
    EditionManager::Instance()->SetIdleState();
    return true;
}

void WallBuildMode::End() {
    // If this stayed, undoing or redoing after the mode has ended would show the measurements
    // again.
    JobManager::Instance()->onEdited.RemoveAll(this);
    VertexBall::Instance()->SetActiveVertexBall(false);
    for (Location& room : Home().GetLocations()) room.GetLocationBehaviour()->HideMeasurements();
    UIEvents::Trigger_SetBuildMode(false, false, false);
}

}  // namespace app
