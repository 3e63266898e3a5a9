#include "app/view/cameras/fov_camera_controller.h"

#include <algorithm>

#include "app/editing/wall_build_mode.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/view/cameras/camera_base_state.h"
#include "app/world_manager.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Matrix4;
using engine::Vector3;

static constexpr int MOST_STEPS = 50;   // a camera that looks upward never gets high enough
static constexpr float FILLED = 0.92f;  // of the picture's width or height

// The foot and the top of all walls' ends.
static std::vector<Vector3> Ends() {
    std::vector<Vector3> ends;
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        for (const float height : {0.0f, WallBuildMode::buildHeight})
            ends.push_back({corner.GetPosition().x, height, corner.GetPosition().z});
    }
    return ends;
}

Vector3 FovCameraController::CalculateOrbitZoomOutRoom(Vector3 place, Vector3 back,
                                                       engine::Quaternion rotation,
                                                       const Matrix4& lens) const {
    const float highest = 22 * CameraBaseState::Receding();
    const std::vector<Vector3> ends = Ends();
    const auto seesHome = [&](const std::array<engine::Plane, 6>& frustum) {
        return std::all_of(ends.begin(), ends.end(), [&](Vector3 end) {
            return engine::IsInside(frustum, {end, end});
        });
    };
    for (int step = 0; step < MOST_STEPS && place.y <= highest; ++step) {
        const Matrix4 view = Matrix4::Pose(place, rotation, Vector3::One()).Inverse();
        if (seesHome(engine::FrustumPlanes(lens * view))) break;
        place += back * cameraHeightStep;
    }
    return place;
}

// Each side of the picture is a plane that no wall may cross. Two opposite ones meet in a line, before which
// the camera has to stay; the nearer of both lines tells how deep it may go.
Vector3 FovCameraController::NearestPlace(engine::Quaternion rotation, const Matrix4& lens) const {
    struct Sides {
        float low, high;  // how steep the planes are
        float lowest =
            engine::INFINITE;  // where those through the outermost ends cross the camera's own plane
        float highest = -engine::INFINITE;
        float Depth() const { return (lowest - highest) / (high - low); }
        float Middle(float depth) const { return (highest + high * depth + lowest + low * depth) / 2; }
    };
    const auto sides = [&](int axis) {
        const float scale = lens.m[5 * axis], shift = lens.m[8 + axis];
        return Sides{(-FILLED - shift) / scale, (FILLED - shift) / scale};
    };
    Sides across = sides(0), upright = sides(1);
    const engine::Quaternion toCamera = rotation.Inverse();
    for (const Vector3 end : Ends()) {
        const Vector3 seen = toCamera * end;
        for (auto [side, place] : {std::pair{&across, seen.x}, {&upright, seen.y}}) {
            side->lowest = std::min(side->lowest, place - side->low * seen.z);
            side->highest = std::max(side->highest, place - side->high * seen.z);
        }
    }
    const float depth = std::min(across.Depth(), upright.Depth());
    return rotation * Vector3{across.Middle(depth), upright.Middle(depth), depth};
}

}  // namespace app
