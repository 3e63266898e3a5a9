// The outlines of all rooms, found by where they are, however many there are.
#pragma once

#include "app/placement/plan_cells.h"
#include "app/placement/room_outline.h"

namespace app {

// A corner of a room, or the wall that starts there, by their numbers.
struct PlanPlace {
    int room = 0, corner = 0;
    bool operator==(const PlanPlace&) const = default;
};

class FloorPlan {
public:
    int Add(RoomOutline room);  // answers its number
    void Reshape(int room, std::span<const engine::Vector3> corners);
    void MoveCorner(PlanPlace place, engine::Vector3 position);

    int Count() const { return static_cast<int>(rooms.size()); }
    const RoomOutline& Room(int number) const { return rooms[static_cast<size_t>(number)]; }
    engine::Vector3 Corner(PlanPlace place) const { return Room(place.room).Start(place.corner); }
    // Rooms that may come within `reach` metres of the area, in their order.
    std::vector<int> Near(const engine::Bounds& area, float reach) const;

private:
    std::vector<RoomOutline> rooms;
    PlanCells<int> cells;
};

}  // namespace app
