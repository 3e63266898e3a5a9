#include "app/view/cameras/fov_camera_controller.h"

#include <algorithm>

#include "app/home/rooms/build_measures.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/world_manager.h"
#include "app/view/cameras/camera_base_state.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Matrix4;
using engine::Vector3;

static constexpr int MOST_STEPS = 200;  // of a home of 100 m, beside a panel
static constexpr float FILLED = 0.92f;  // of the picture's width or height

// Those that no other lies farther out than, seen from above: a picture's straight edges touch no more.
static std::vector<Vector3> Outermost(std::vector<Vector3> points) {
    std::sort(points.begin(), points.end(),
              [](Vector3 a, Vector3 b) { return std::pair(a.x, a.z) < std::pair(b.x, b.z); });
    const auto turnsLeft = [](Vector3 a, Vector3 b, Vector3 c) {
        return (b.x - a.x) * (c.z - a.z) > (b.z - a.z) * (c.x - a.x);
    };
    std::vector<Vector3> around;
    for (int side = 0; side < 2; ++side) {
        const size_t first = around.size();
        for (const Vector3 point : points) {
            while (around.size() >= first + 2 && !turnsLeft(*(around.end() - 2), around.back(), point))
                around.pop_back();
            around.push_back(point);
        }
        std::reverse(points.begin(), points.end());
    }
    return around;
}

std::vector<Vector3> FovCameraController::WallEnds() {
    std::vector<Vector3> corners, ends;
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices())
        corners.push_back(corner.GetPosition());
    for (const Vector3 foot : Outermost(std::move(corners))) {
        for (const float height : {0.0f, BuildMeasures::buildHeight})
            ends.push_back({foot.x, height, foot.z});
    }
    return ends;
}

Vector3 FovCameraController::CalculateOrbitZoomOutRoom(Vector3 place, Vector3 back,
                                                       engine::Quaternion rotation,
                                                       const Matrix4& lens) const {
    const std::vector<Vector3> ends = WallEnds();
    const auto seesHome = [&](const std::array<engine::Plane, 6>& frustum) {
        return std::all_of(ends.begin(), ends.end(), [&](Vector3 end) {
            return engine::IsInside(frustum, {end, end});
        });
    };
    for (int step = 0; step < MOST_STEPS; ++step) {
        const Matrix4 view = Matrix4::Pose(place, rotation, Vector3::One()).Inverse();
        if (seesHome(engine::FrustumPlanes(lens * view))) break;
        place += back * cameraHeightStep;
    }
    return place;
}

// Each side of the picture is a plane that no wall may cross. Two opposite ones meet in a line, before which
// the camera has to stay; the nearer of both lines tells how deep it may go. In the other direction there is
// room left, which it shares out evenly: there the sides move together until they touch the home, too.
Vector3 FovCameraController::NearestPlace(engine::Quaternion rotation, const Matrix4& lens,
                                          std::vector<Vector3> ends) const {
    for (Vector3& end : ends) end = rotation.Inverse() * end;
    struct Place {
        float depth, aside;
    };
    const auto between = [&](int axis, float filled) {
        const float scale = lens.m[5 * axis], shift = lens.m[8 + axis];
        const float low = (-filled - shift) / scale, high = (filled - shift) / scale;  // how steep they are
        float lowest = engine::INFINITE, highest = -engine::INFINITE;  // where they cross the camera's plane
        for (const Vector3 end : ends) {
            const float place = axis == 0 ? end.x : end.y;
            lowest = std::min(lowest, place - low * end.z);
            highest = std::max(highest, place - high * end.z);
        }
        const float depth = (lowest - highest) / (high - low);
        return Place{depth, highest + high * depth};
    };
    const float depth = std::min(between(0, FILLED).depth, between(1, FILLED).depth);
    const auto middle = [&](int axis) {
        float least = 0, most = FILLED;
        for (int i = 0; i < 16; ++i) {
            const float filled = (least + most) / 2;
            (between(axis, filled).depth < depth ? least : most) = filled;
        }
        return between(axis, most).aside;
    };
    return rotation * Vector3{middle(0), middle(1), depth};
}

}  // namespace app
