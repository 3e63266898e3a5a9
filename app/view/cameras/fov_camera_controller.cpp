#include "app/view/cameras/fov_camera_controller.h"

#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "app/view/cameras/free_view.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/world_manager.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/sprite_renderer.h"

namespace app {

using engine::Camera;
using engine::Matrix4;
using engine::Vector3;
using Frustum = std::array<engine::Plane, 6>;

static constexpr float HIGHEST = 22;
static constexpr int MOST_STEPS = 50;  // a camera that looks upward never gets high enough

static Frustum MainFrustum() {
    return SceneCameraManager::mainCamera->Get<Camera>()->FrustumPlanes();
}

static bool SeesWalls(const Frustum& frustum) {
    for (WallEntity& wall : WorldManager::Instance()->hierarchyIterator->GetWalls()) {
        for (const engine::MeshRenderer* face : wall.GetRenderers()) {
            if (!engine::IsInside(frustum, face->WorldBounds())) return false;
        }
    }
    return true;
}

static bool SeesCorners(const Frustum& frustum) {
    for (VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        const auto* sprite = corner.Owner().GetBelow<engine::SpriteRenderer>();
        if (sprite && !engine::IsInside(frustum, sprite->WorldBounds())) return false;
    }
    return true;
}

// Where walls stand, which in a slanting view lies lower than their corners' marks.
static bool SeesFeet(const Frustum& frustum) {
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        const Vector3 place = corner.GetPosition(), foot{place.x, 0, place.z};
        if (!engine::IsInside(frustum, engine::Bounds{foot, foot})) return false;
    }
    return true;
}

static bool SeesEverything(const Frustum& frustum) {
    return SeesCorners(frustum) && SeesFeet(frustum) && SeesWalls(frustum);
}

bool FovCameraController::CheckWallOutsideCameraFov() const {
    return SeesWalls(MainFrustum());
}
bool FovCameraController::CheckWallOutsideCameraFov(const Matrix4& worldToProjectionMatrix) const {
    return SeesWalls(engine::FrustumPlanes(worldToProjectionMatrix));
}
bool FovCameraController::CheckVertexOutsideCameraFov() const {
    return SeesCorners(MainFrustum());
}
bool FovCameraController::CheckVertexOutsideCameraFov(const Matrix4& worldToProjectionMatrix) const {
    return SeesCorners(engine::FrustumPlanes(worldToProjectionMatrix));
}

// --- Frame by frame, until another mode takes the camera ---

void FovCameraController::CalculateOrbitCameraZoom(engine::SceneObject& camera) {
    StartRoutine(FitOrbit(camera, Vector3::Up()));
}
void FovCameraController::CalculateOrbitCameraZoomOutRooms(engine::SceneObject& camera) {
    StartRoutine(FitOrbit(camera, -camera.pose.Forward()));
}

engine::Routine FovCameraController::FitOrbit(engine::Ref<engine::SceneObject> camera, Vector3 direction) {
    co_await engine::EndOfFrame();
    const auto& orbit = *camera->Get<Camera>();
    const Vector3 middle = WorldManager::Instance()->GetRoomCenter();
    Vector3 place = camera->pose.Position();
    for (int step = 0; step < MOST_STEPS; ++step, place += direction * cameraHeightStep) {
        if (camera->Get<SceneCameraManager>()->cameraInTransition) break;
        const float depth = Vector3::Dot(middle - place, camera->pose.Forward());
        camera->pose.SetPosition(place + FreeView::StepAside(orbit, std::max(depth, orbit.Near())));
        if (place.y > HIGHEST * CameraBaseState::Widening() || SeesEverything(FreeView::Frustum(orbit)))
            break;
        WorldManager::Instance()->m_wallTransparencyController->CameraInsideRoom();
        co_await engine::NextFrame();
    }
}

// --- At once ---

Matrix4 FovCameraController::CalculateOrbitZoomOutRoom(Matrix4 worldMatrix,
                                                       const Matrix4& cameraProjectionMatrix) const {
    const Vector3 back = -worldMatrix.Direction(Vector3::Forward()) * cameraHeightStep;
    for (int step = 0; step < MOST_STEPS && worldMatrix.Position().y <= HIGHEST; ++step) {
        if (SeesEverything(engine::FrustumPlanes(cameraProjectionMatrix * worldMatrix.Inverse()))) break;
        worldMatrix.m[12] += back.x;
        worldMatrix.m[13] += back.y;
        worldMatrix.m[14] += back.z;
    }
    return worldMatrix;
}

}  // namespace app
