/*
 * Keeps the room outlines together with an index of the cells their bounds cover, so that
 * neighbours are found by place. A room's number is its position in the list.
 */
#include "app/placement/floor_plan.h"

namespace app {

using engine::Bounds;
using engine::Vector3;

int FloorPlan::Add(RoomOutline room) {
    // Count() is the new room's number only until push_back.
    cells.Add(Count(), room.Bounds());
    rooms.push_back(std::move(room));
    return Count() - 1;
}

void FloorPlan::Reshape(int number, std::span<const Vector3> corners) {
    RoomOutline& room = rooms[static_cast<size_t>(number)];
    const Bounds before = room.Bounds();
    room.Reshape(corners);
    // The index can stay while the bounds cover the same area. Otherwise the room must be taken
    // out with its old bounds, hence the copy made before reshaping.
    if (cells.IsSameArea(before, room.Bounds())) return;
    cells.Remove(number, before);
    cells.Add(number, room.Bounds());
}

void FloorPlan::MoveCorner(PlanPlace place, Vector3 position) {
    std::vector<Vector3> corners = Room(place.room).Corners();
    corners[static_cast<size_t>(place.corner)] = position;
    Reshape(place.room, corners);
}

std::vector<int> FloorPlan::Near(const Bounds& area, float reach) const {
    std::vector<int> near;
    cells.Visit(area, reach, [&](int room) { near.push_back(room); });
    std::sort(near.begin(), near.end());
    near.erase(std::unique(near.begin(), near.end()), near.end());
    return near;
}

}  // namespace app
