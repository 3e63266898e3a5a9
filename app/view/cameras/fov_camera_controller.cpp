#include "app/view/cameras/fov_camera_controller.h"

#include "app/editing/wall_build_mode.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/view/cameras/free_view.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/world_manager.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Matrix4;
using engine::Vector3;

static constexpr int MOST_STEPS = 50;  // a camera that looks upward never gets high enough

static float Highest() {
    return 22 * CameraBaseState::Receding();
}

// From the foot to the top of all walls.
static bool SeesHome(const std::array<engine::Plane, 6>& frustum) {
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        for (const float height : {0.0f, WallBuildMode::buildHeight}) {
            const Vector3 end{corner.GetPosition().x, height, corner.GetPosition().z};
            if (!engine::IsInside(frustum, {end, end})) return false;
        }
    }
    return true;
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
        if (place.y > Highest() || SeesHome(engine::FrustumPlanes(lens * camera->pose.World().Inverse())))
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
        if (SeesHome(engine::FrustumPlanes(cameraProjectionMatrix * worldMatrix.Inverse()))) break;
        worldMatrix.m[12] += back.x * cameraHeightStep;
        worldMatrix.m[13] += back.y * cameraHeightStep;
        worldMatrix.m[14] += back.z * cameraHeightStep;
    }
    return worldMatrix;
}

}  // namespace app
