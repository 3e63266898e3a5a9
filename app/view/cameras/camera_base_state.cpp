/*
 * Holds what the camera modes share: measures of the main lens, reading and setting the current
 * view, and limits for moving about. The static helpers reach the camera through
 * SceneCameraManager::mainCamera, which has to be set before they are called. Zooming and pinching
 * go to the orbit controller unless a mode overrides them.
 */
#include "app/view/cameras/camera_base_state.h"

#include <algorithm>

#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"

namespace app {

static constexpr float FAR_CLIP = 50;

engine::Camera& CameraBaseState::MainCamera() {
    return *SceneCameraManager::mainCamera->Get<engine::Camera>();
}

float CameraBaseState::Widening() {
    // On a screen half as wide as high this gives 2; from square upwards it stays 1.
    return 1 / std::min(MainCamera().Aspect(), 1.0f);
}
float CameraBaseState::Receding() {
    return Widening() * MainCamera().Sensor().y / MainCamera().SensorHeight();
}

engine::Matrix4 CameraBaseState::MainLens() {
    const engine::Camera& camera = MainCamera();
    // The angle is worked out from the main focal length, not read from the camera, so the result
    // holds while another lens is in use.
    return engine::Matrix4::Perspective(camera.AngleOf(MAIN_FOCAL_LENGTH), camera.Aspect(), camera.Near(),
                                        camera.Far());
}
float CameraBaseState::SeenHeight() {
    // Similar triangles: a sensor height of 24 millimetres behind a lens of 20 shows 1.2 metres at
    // a distance of one metre.
    return MainCamera().SensorHeight() / MAIN_FOCAL_LENGTH;
}

void CameraBaseState::Zoom(float zoom) {
    manager.orbitController->Zoom(zoom);
}
void CameraBaseState::Pinch(engine::Vector2 place, float spread) {
    manager.orbitController->Pinch(place, spread);
}

CameraView CameraBaseState::Now() const {
    return {{manager.Pose().Position(), manager.Pose().Rotation()}, MainCamera().OrthographicSize()};
}
CameraView CameraBaseState::OfWholeHome() const {
    return Now();
}

void CameraBaseState::Take(const CameraView& view) {
    manager.PlaceCamera(view.pose);
    MainCamera().SetOrthographicSize(view.size);
    // Comes last, so that a mode that reads the camera here finds both the new pose and the new
    // size.
    NotifyZoomValueHasChanged();
}

void CameraBaseState::SetCameraFocalLength(float focalLength) {
    MainCamera().SetFocalLength(focalLength);
}

void CameraBaseState::ActiveCameraPhysicalProperties(bool state) {
    MainCamera().SetPhysical(state);
    // Switching off leaves the focal length as it was.
    if (state) SetCameraFocalLength(FOCAL_LENGTH_MEDIUM);
}

engine::Bounds CameraBaseState::Home() {
    engine::Bounds home;
    for (WallEntity& wall : WorldManager::Instance()->hierarchyIterator->GetWalls())
        home.Include(wall.GetBounds());
    return home;
}

engine::Vector3 CameraBaseState::Slid(engine::Vector3 from, engine::Vector3 way,
                                      const std::array<Range, 3>& usual, const engine::Bounds& home) {
    const auto& [x, y, z] = usual;
    engine::Bounds limits{{x.min, y.min, z.min}, {x.max, y.max, z.max}};
    limits.Include(home);
    // With a usual limit of 10, a camera at 12 that is moved by 3 stays at 12, while moving it by
    // -3 brings it to 9. Without this line it would jump back to the limit at its first move.
    limits.Include(from);
    return limits.ClosestPoint(from + way);
}

void CameraBaseState::SetFarClipPlane() {
    MainCamera().SetClipping(MainCamera().Near(), FAR_CLIP);
}

}  // namespace app
