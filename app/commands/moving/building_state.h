// What dragging walls, corners and rooms may change about the home, as it was at one moment: outlines, hidden
// and low walls, and where everything stands and hangs.
#pragma once

#include "app/commands/moving/building_site.h"
#include "app/commands/moving/placed_thing.h"
#include "app/home/rooms/location_state.h"
#include "app/home/rooms/wall_type.h"

namespace app {

class WallObject3dEntity;
class WallObjectEntity;

class BuildingState {
public:
    // As the home is now; or as its rooms in one area are, for an edit that changes no others.
    explicit BuildingState(const engine::Bounds& area = {-EVERYWHERE, EVERYWHERE});

    const engine::Bounds& GetArea() const { return area; }
    // Only what has changed since is built anew, and what is still apart.
    void Restore(BuildingSite site = {}) const;
    // Destroys the parked walls and corners that the other state hasn't got: nothing will bring them back.
    void Forget(const BuildingState& other) const;

private:
    static constexpr engine::Vector3 EVERYWHERE{engine::INFINITE, engine::INFINITE, engine::INFINITE};
    struct Wall {
        engine::Ref<WallEntity> wall;
        WallType type;
        bool isHidden;
        std::vector<engine::Ref<WallObject3dEntity>> inWall;
        std::vector<engine::Ref<WallObjectEntity>> onWall;
        bool operator==(const Wall&) const = default;
    };
    struct Room {
        engine::Ref<Location> room, container;
        LocationState outline;
        std::vector<Wall> walls;
        std::vector<engine::Ref<ObjectEntity>> onFloor;
        std::vector<std::pair<PlacedThing, Placement>> places;
        bool operator==(const Room&) const = default;
    };
    static Wall Describe(WallEntity& wall);
    static Room Describe(Location& room);
    static void RestoreWall(const Wall& state);
    void RestoreObjects(const BuildingState& now) const;
    const Room* Find(const engine::Ref<Location>& room) const;

    engine::Bounds area;
    std::vector<Room> rooms;
    std::vector<engine::Ref<ObjectEntity>> outdoors;
};

}  // namespace app
