#include "app/view/cameras/fov_camera_controller.h"

#include "app/editing/wall_build_mode.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/view/cameras/camera_base_state.h"
#include "app/world_manager.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Matrix4;
using engine::Vector3;

static constexpr int MOST_STEPS = 50;  // a camera that looks upward never gets high enough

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

Vector3 FovCameraController::CalculateOrbitZoomOutRoom(Vector3 place, Vector3 back,
                                                       engine::Quaternion rotation,
                                                       const Matrix4& lens) const {
    const float highest = 22 * CameraBaseState::Receding();
    for (int step = 0; step < MOST_STEPS && place.y <= highest; ++step) {
        const Matrix4 view = Matrix4::Pose(place, rotation, Vector3::One()).Inverse();
        if (SeesHome(engine::FrustumPlanes(lens * view))) break;
        place += back * cameraHeightStep;
    }
    return place;
}

}  // namespace app
