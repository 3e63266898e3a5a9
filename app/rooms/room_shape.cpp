/*
 * Turns built-in floor shapes into rooms that are added at the right of the home. A shape lists
 * the inner corners of its walls in the plane, with y as depth. Outline moves them to the middles
 * of the walls and reverses their order; AddToHome then shifts the result onto the home's
 * rightmost wall and passes it to LocationDataBuilder. InRectangles works on the inner corners
 * alone and needs no home.
 */
#include "app/rooms/room_shape.h"

#include <algorithm>
#include <set>

#include "app/core/settings/built_in.h"
#include "app/editing/wall_build_mode.h"
#include "app/rooms/location_data_builder.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/tree/scene_hierarchy_iterator.h"
#include "app/world_manager.h"
#include "embedded/ROOM_SHAPES.h"

namespace app {

using engine::Vector2;
using engine::Vector3;

const std::vector<RoomShape>& RoomShape::All() {
    static const auto shapes = ReadBuiltIn<std::vector<RoomShape>>(embedded::ROOM_SHAPES);
    return shapes;
}

// From one height at which a wall begins or ends to the next.
std::vector<engine::Rect> RoomShape::InRectangles() const {
    // An L with corners (0,0), (4,0), (4,2), (2,2), (2,5), (0,5) has the heights 0, 2 and 5. It
    // gives a rectangle of 4 by 2 and above it one of 2 by 3. A shape needs at least one corner,
    // as the loop steps past the first height at once.
    std::set<float> heights;
    for (const Vector2 corner : corners) heights.insert(corner.y);
    std::vector<engine::Rect> rectangles;
    for (auto bottom = heights.begin(), top = std::next(bottom); top != heights.end(); ++bottom, ++top) {
        std::set<float> walls;
        for (size_t i = 0; i < corners.size(); ++i) {
            const Vector2 from = corners[i], to = corners[(i + 1) % corners.size()];
            // Only edges that span the whole strip count, which leaves out the level ones. Taking
            // from.x for the wall relies on the others being upright.
            if (std::min(from.y, to.y) <= *bottom && std::max(from.y, to.y) >= *top) walls.insert(from.x);
        }
        for (auto left = walls.begin(); left != walls.end(); ++left) {
            // Sorted walls alternate between entering and leaving the room, so they are taken in
            // pairs; the step here and the one in the loop move on by two.
            const float start = *left++;
            rectangles.push_back({start, *bottom, *left - start, *top - *bottom});
        }
    }
    return rectangles;
}

// Where the middle of the home's rightmost wall begins.
static Vector2 EndOfHome() {
    Vector2 end;
    bool isFirst = true;
    for (const VertexEntity& vertex : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        const Vector3 corner = vertex.GetPosition();
        // Corners within a centimetre in x count as the same wall, and the one with the smallest z
        // wins: (4.005, 0) replaces (4, 3).
        const bool isBeside = corner.x < end.x + 0.01f && corner.x > end.x - 0.01f;
        if (isFirst || corner.x >= end.x + 0.01f || (isBeside && corner.z < end.y))
            end = {corner.x, corner.z};
        isFirst = false;
    }
    return end;
}

std::vector<Vector3> RoomShape::Outline() const {
    engine::Bounds floor;
    for (const Vector2 corner : corners) floor.Include(Vector3{corner.x, 0, corner.y});
    std::vector<Vector3> outline;
    // Backwards, as shapes run counterclockwise and rooms are built clockwise. This also puts
    // corner 0 last, which AddToHome relies on.
    for (size_t i = corners.size(); i-- > 0;) {
        const Vector2 before = corners[(i + corners.size() - 1) % corners.size()], corner = corners[i],
                      after = corners[(i + 1) % corners.size()];
        // At a right angle the two unit directions add up to one step along each axis. For (0,0)
        // between (0,3) and (4,0) the sum is (1,-1), which moves the corner by half a wall's width
        // to the left and to the front, out of the room.
        const Vector2 way = (corner - before).Normalized() + (after - corner).Normalized();
        const Vector2 middle = corner + Vector2{way.y, -way.x} * (WallBuildMode::GetWidth() / 2);
        outline.push_back(Vector3{middle.x, 0, middle.y} - floor.Center());
    }
    return outline;
}

// The last corner of the outline is the near left one.
void RoomShape::AddToHome() const {
    const Vector2 end = EndOfHome();
    std::vector<Vector3> outline = Outline();
    // Both points lie on wall middles, so the new room's left wall falls onto the home's last one
    // instead of beside it.
    const Vector3 shift = Vector3{end.x, 0, end.y} - outline.back();
    for (Vector3& corner : outline) corner += shift;
    LocationDataBuilder::CreateLocationFromData(std::move(outline));
}

}  // namespace app
