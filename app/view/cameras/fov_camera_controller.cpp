#include "app/view/cameras/fov_camera_controller.h"

#include "app/editing/wall_build_mode.h"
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

static constexpr int MOST_STEPS = 50;  // a camera that looks upward never gets high enough

static float Highest() {
    return 22 * CameraBaseState::Receding();
}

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

// The whole height of walls, of which a part is enough for the others.
static bool SeesEdges(const Frustum& frustum) {
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        for (const float height : {0.0f, WallBuildMode::buildHeight}) {
            const Vector3 end{corner.GetPosition().x, height, corner.GetPosition().z};
            if (!engine::IsInside(frustum, {end, end})) return false;
        }
    }
    return true;
}

static bool SeesEverything(const Frustum& frustum) {
    return SeesCorners(frustum) && SeesWalls(frustum) && SeesEdges(frustum);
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
    StartRoutine(RiseOverHome(camera));
}

engine::Routine FovCameraController::RiseOverHome(engine::Ref<engine::SceneObject> camera) {
    co_await engine::EndOfFrame();
    const auto& manager = *camera->Get<SceneCameraManager>();
    const Vector3 middle = WorldManager::Instance()->GetRoomCenter();
    Vector3 place = camera->pose.Position();
    for (int step = 0; step < MOST_STEPS && !manager.cameraInTransition;
         ++step, place.y += cameraHeightStep) {
        const float depth = std::max(Vector3::Dot(middle - place, camera->pose.Forward()), 0.0f);
        const Vector3 aside = FreeView::StepAside(depth * CameraBaseState::SeenHeight());
        camera->pose.SetPosition(place + camera->pose.Rotation() * aside);
        const Matrix4 lens = FreeView::Cut() * CameraBaseState::MainLens();
        if (place.y > Highest() ||
            SeesEverything(engine::FrustumPlanes(lens * camera->pose.World().Inverse())))
            break;
        WorldManager::Instance()->m_wallTransparencyController->CameraInsideRoom();
        co_await engine::NextFrame();
    }
}

// --- At once ---

Matrix4 FovCameraController::CalculateOrbitZoomOutRoom(Matrix4 worldMatrix,
                                                       const Matrix4& cameraProjectionMatrix,
                                                       Vector3 back) const {
    for (int step = 0; step < MOST_STEPS && worldMatrix.Position().y <= Highest(); ++step) {
        if (SeesEverything(engine::FrustumPlanes(cameraProjectionMatrix * worldMatrix.Inverse()))) break;
        worldMatrix.m[12] += back.x * cameraHeightStep;
        worldMatrix.m[13] += back.y * cameraHeightStep;
        worldMatrix.m[14] += back.z * cameraHeightStep;
    }
    return worldMatrix;
}

}  // namespace app
