/*
 * Reads the home once into plain outlines and keeps references to the rooms and walls they came
 * from, so that numbers can be led back to the home and the other way round. Add appends to the
 * outlines, the rooms and the walls together, which is why one room number fits all three. Later
 * changes in the home do not reach the plan, and the lookups throw for what it does not hold.
 */
#include "app/placement/home_plan.h"

#include <stdexcept>

#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/tree/scene_hierarchy_iterator.h"

namespace app {

using engine::Vector3;

static WallObjectOutline OutlineOf(WallObjectEntity& object, const RoomOutline& room, int wall) {
    const engine::OrientedBox box = object.GetOrientedBounds();
    return {wall, object.m_wallAssetTypeSelected, room.BesideWall(wall, box.center), box.halfSize};
}

HomePlan::HomePlan(const SceneHierarchyIterator& home) {
    for (Location& room : home.GetLocations()) Add(room);
}

void HomePlan::Add(Location& room) {
    const auto& outline = walls.emplace_back(room.GetLocationGraph().GetWallsInSequence());
    std::vector<Vector3> corners;
    // Corner i is where wall i starts, so one number stands for both. PlaceOf and WallAt rely on
    // this.
    for (const auto& wall : outline) corners.push_back(wall->m_startVertex->GetPosition());

    RoomOutline shape(std::move(corners));
    for (int i = 0; i < shape.Count(); ++i) {
        WallEntity& wall = *outline[static_cast<size_t>(i)];
        shape.walls[static_cast<size_t>(i)] = {wall.height, wall.m_frontFace->IsActive(),
                                               wall.m_backFace->IsActive(),
                                               wall.GetWallVisibility().GetIsHideWall()};
        for (const auto& object : wall.GetWallAssets().GetAllAttachedWallObjects()) {
            // Walls back to back share doors and windows.
            if (object->m_attachedWall == &wall) shape.objects.push_back(OutlineOf(*object, shape, i));
        }
    }
    // This comes last because the outline is moved away. The number it answers can be dropped, as
    // it equals the position the room gets in `rooms`.
    outlines.Add(std::move(shape));
    rooms.push_back(room);
}

int HomePlan::RoomOf(const Location& room) const {
    const auto found = std::find(rooms.begin(), rooms.end(), &room);
    if (found == rooms.end()) throw std::out_of_range("The room came after the plan");
    return static_cast<int>(found - rooms.begin());
}

PlanPlace HomePlan::PlaceOf(const VertexEntity& corner) const {
    for (size_t room = 0; room < walls.size(); ++room) {
        for (size_t i = 0; i < walls[room].size(); ++i) {
            // Corners are compared by identity, not by position, so another vertex at the same
            // spot does not match. If several walls start at the vertex, the lowest room number
            // wins.
            if (walls[room][i]->m_startVertex == &corner)
                return {static_cast<int>(room), static_cast<int>(i)};
        }
    }
    throw std::out_of_range("The corner came after the plan");
}

const engine::Ref<WallEntity>& HomePlan::WallAt(PlanPlace place) const {
    // at() also catches negative numbers: cast to size_t they become huge and throw out_of_range.
    return walls.at(static_cast<size_t>(place.room)).at(static_cast<size_t>(place.corner));
}

}  // namespace app
