// Rooms whose outlines are about to change: apart from their neighbours, until they are put together again.
#pragma once

#include <vector>

#include "engine/math/shapes.h"
#include "engine/object/object.h"

namespace app {

class Location;

class BuildingSite {
public:
    using Rooms = std::vector<engine::Ref<Location>>;

    void TakeApart(const Rooms& more);
    const Rooms& GetRooms() const { return rooms; }
    const Rooms& GetNeighbours() const { return neighbours; }  // that walls of these rooms were joined with

    // Gives the rooms the shapes that their corners call for, finds out which lies in which, and joins them
    // with their neighbours. The rooms of the home keep their order. Answers these rooms and all that have
    // others around them now.
    Rooms PutTogether() const;
    // Walls can only be hidden between rooms: shows those that have none behind them any more, and lets
    // baseboards end where others begin.
    static void Close(const Rooms& rooms);
    // The place of a room in the plan, at any height.
    static engine::Bounds Footprint(const Location& room);
    // Each object belongs to the room that it stands in now, after these rooms have changed.
    static void SortObjects(const Rooms& changed);

private:
    Rooms rooms, neighbours;
};

}  // namespace app
