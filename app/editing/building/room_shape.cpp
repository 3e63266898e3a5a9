#include "app/editing/building/room_shape.h"

#include <algorithm>
#include <set>

#include "app/commands/location_installation_job_command.h"
#include "app/core/settings/built_in.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/world_manager.h"
#include "app/placement/home_plan.h"
#include "app/placement/room_fitting.h"
#include "embedded/ROOM_SHAPES.h"
#include "engine/io/record_description.h"

namespace app {

using engine::Vector2;
using engine::Vector3;

const std::vector<RoomShape>& RoomShape::All() {
    static const auto shapes = ReadBuiltIn<std::vector<RoomShape>>(embedded::ROOM_SHAPES);
    return shapes;
}

// From one height at which a wall begins or ends to the next.
std::vector<engine::Rect> RoomShape::InRectangles() const {
    std::set<float> heights;
    for (const Vector2 corner : corners) heights.insert(corner.y);
    std::vector<engine::Rect> rectangles;
    for (auto bottom = heights.begin(), top = std::next(bottom); top != heights.end(); ++bottom, ++top) {
        std::set<float> walls;
        for (size_t i = 0; i < corners.size(); ++i) {
            const Vector2 from = corners[i], to = corners[(i + 1) % corners.size()];
            if (std::min(from.y, to.y) <= *bottom && std::max(from.y, to.y) >= *top) walls.insert(from.x);
        }
        for (auto left = walls.begin(); left != walls.end(); ++left) {
            const float start = *left++;
            rectangles.push_back({start, *bottom, *left - start, *top - *bottom});
        }
    }
    return rectangles;
}

std::vector<Vector3> RoomShape::Outline() const {
    engine::Bounds floor;
    for (const Vector2 corner : corners) floor.Include(Vector3{corner.x, 0, corner.y});
    std::vector<Vector3> outline;
    for (size_t i = corners.size(); i-- > 0;) {
        const Vector2 before = corners[(i + corners.size() - 1) % corners.size()], corner = corners[i],
                      after = corners[(i + 1) % corners.size()];
        const Vector2 way = (corner - before).Normalized() + (after - corner).Normalized();
        const Vector2 middle = corner + Vector2{way.y, -way.x} * (BuildMeasures::GetWidth() / 2);
        outline.push_back(Vector3{middle.x, 0, middle.y} - floor.Center());
    }
    return outline;
}

void RoomShape::AddToHome() const {
    std::vector<Vector3> outline = Outline();
    const Vector3 way = WayToHome(HomePlan(*WorldManager::Instance()->hierarchyIterator).outlines, outline);
    for (Vector3& corner : outline) corner += way;
    LocationInstallationJobCommand::CreateLocationFromData(std::move(outline));
}

}  // namespace app
