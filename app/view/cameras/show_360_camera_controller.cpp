#include "app/view/cameras/show_360_camera_controller.h"

#include "app/home/plan/plan_marks.h"
#include "app/home/static_resources.h"
#include "app/home/world_manager.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/view/cameras/fov_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/time/clock.h"

namespace app {

using engine::Matrix4;
using engine::Quaternion;
using engine::Vector3;

static constexpr float ANGLE = 25;               // above the horizon, as seen from the middle of the home
static constexpr float TRANSPARENCY_ANGLE = 30;  // steeper views look into the rooms over their walls
static constexpr float LEAST_DISTANCE = 2;       // in metres, from above the middle
static constexpr float RAISED = 1;               // so that there is some ground before the home

static WallTransparencyController& Walls() {
    return *Scenery::Instance().m_wallTransparencyController;
}

static Vector3 MiddleOfHome() {
    const Vector3 middle = WorldManager::Instance()->GetRoomCenter();
    return {middle.x, OrbitCameraController::PIVOT_HEIGHT, middle.z};
}

float Show360CameraController::GetOrbitingSpeedByPercentage(float share) {
    return engine::Lerp(speedBounds.min, speedBounds.max, std::clamp(share, 0.0f, 1.0f));
}

// --- Coming and going ---

// So far from the middle that all of the home is seen on the whole way round, and some room around it.
static Vector3 FarEnough(Vector3 offset, Vector3 middle) {
    constexpr float ROOM_AROUND = 1.05f;  // times the home
    constexpr float CONTROLS = 80;        // below it, see Show360ModeUI
    const float height = engine::Host::Current().display.Shape().size.y;
    const Vector3 room{ROOM_AROUND, ROOM_AROUND * height / (height - CONTROLS), 1};
    const Matrix4 lens = Matrix4::Pose({}, {}, room) * CameraBaseState::MainLens();
    for (float turn = 0; turn < 360; turn += 45) {
        const Vector3 back = Quaternion::AngleAxis(turn, Vector3::Up()) * offset.Normalized();
        const Vector3 far = Scenery::Instance().m_fovCameraController->CalculateOrbitZoomOutRoom(
            middle + back * offset.Length(), back, Quaternion::LookRotation(-back), lens);
        offset = offset.Normalized() * Vector3::Distance(far, middle);
    }
    return offset;
}

// From the side where the camera is already, or from some side if it stands above the middle.
CameraPositionAndRotation Show360CameraController::GetTransform() const {
    const Vector3 middle = MiddleOfHome();
    Vector3 aside = manager.Pose().Position() - middle;
    aside.y = 0;
    if (std::fabs(aside.x) < LEAST_DISTANCE && std::fabs(aside.z) < LEAST_DISTANCE) {
        aside.x = 2 - middle.x;
        if (aside.Length() < LEAST_DISTANCE) aside.x = LEAST_DISTANCE;
    }
    const Vector3 up{0, std::tan(ANGLE * engine::RADIANS) * aside.Length(), 0};
    const Vector3 raised{0, RAISED, 0};
    return {middle + raised + FarEnough(aside + up, middle + raised),
            Quaternion::LookRotation(-(aside + up))};
}

void Show360CameraController::StartCamera() {
    pivot = MiddleOfHome();
    ActiveCameraPhysicalProperties(true);
    SetCameraFocalLength(MAIN_FOCAL_LENGTH);
    MainCamera().SetLayers(MainCamera().Layers() & ~engine::Layers::Mask({"TopView", "Ruler"}));
    PlanMarks::Instance().SetPickable(false);
    StaticResources::Instance()->m_ground->SetEnabled(true);
    StaticResources::Instance()->m_grid->SetEnabled(true);
    SceneEvents::Trigger_SuspendEditing();
    Walls().SwitchSkybox(false);
    isAutomaticOrbiting = true;
    UIEvents::Trigger_SetShow360Mode(true);
}

void Show360CameraController::EndCamera() {
    isAutomaticOrbiting = false;
    manager.orbitController->SetPivotPosition(pivot, pivot.y);  // people go on turning about the same point
    Walls().DisableTransparentWalls();
    SceneEvents::Trigger_IdleEditing();
    UIEvents::Trigger_SetShow360Mode(false);
}

// --- Going round ---

void Show360CameraController::LateUpdateCamera() {
    if (!isAutomaticOrbiting && !manager.cameraInTransition) return;
    if (!manager.cameraInTransition)
        manager.Pose().RotateAround(pivot, Vector3::Up(), speed * engine::Frame::Delta());
    CheckMaterialTransparency();
}

void Show360CameraController::CheckMaterialTransparency() {
    if (manager.Pose().EulerAngles().x < TRANSPARENCY_ANGLE) {
        Walls().GetClosestWallsForFullTransparency(true);
    } else if (!Walls().CameraInsideRoom()) {
        Walls().DisableTransparentWalls();
        Walls().ApplyFullTransparencyForWallsCeilingCornices();
    }
}

}  // namespace app
