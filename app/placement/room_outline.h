// A room as snapping and the rules of building see it: plain data, in which a drag can try a step without
// touching the scene.
#pragma once

#include <span>
#include <vector>

#include "app/home/rooms/wall_asset_types.h"
#include "app/placement/oriented_bounding_box.h"
#include "engine/math/shapes.h"

namespace app {

struct WallOutline {
    float height = 3.2f;
    bool hasFront = true, hasBack = true;  // that face is shown; the front looks into the room
    bool isHidden = false;                 // by the user: rooms still end there, but nothing can hang there
};

// What hangs on a wall or opens it.
struct WallObjectOutline {
    int wall = 0;  // of its room
    WallAssetTypes type = WallAssetTypes::otros;
    engine::Vector3 center;  // along the wall from its start, above the floor, in front of the wall's middle
    engine::Vector3 halfSize;  // in these directions

    float Top() const { return center.y + halfSize.y; }
};

float DistanceToWall(engine::Vector3 point, engine::Vector3 start, engine::Vector3 end);  // to its middle

// Wall number i goes from corner i to the next one; the last wall ends at the first corner. Corners run
// clockwise seen from above. Their heights are of no account.
class RoomOutline {
public:
    explicit RoomOutline(std::vector<engine::Vector3> corners);

    // The objects stay on their walls: as far as before from the end that hasn't moved, or else the start.
    void Reshape(std::span<const engine::Vector3> corners);

    std::vector<WallOutline> walls;
    std::vector<WallObjectOutline> objects;

    int Count() const { return static_cast<int>(corners.size()); }              // of corners, and of walls
    const std::vector<engine::Vector3>& Corners() const { return corners; }     // where walls' middles meet
    const std::vector<engine::Vector3>& InnerCorners() const { return inner; }  // where their fronts meet
    const std::vector<engine::Vector3>& OuterCorners() const { return outer; }  // and their backs
    engine::Vector3 Start(int wall) const { return corners[size_t(wall)]; }
    engine::Vector3 End(int wall) const { return corners[size_t(Next(wall))]; }
    int Next(int wall) const { return (wall + 1) % Count(); }
    int Previous(int wall) const { return (wall + Count() - 1) % Count(); }
    engine::Vector3 Direction(int wall) const { return (End(wall) - Start(wall)).Normalized(); }
    const engine::Bounds& Bounds() const { return bounds; }  // of the corners

    // How far a point is along the wall, above the floor and in front of the wall's middle.
    engine::Vector3 BesideWall(int wall, engine::Vector3 point) const;
    engine::Vector3 PlaceOf(const WallObjectOutline& object) const;  // in the middle of its wall
    OrientedBoundingBox BoxOf(const WallObjectOutline& object) const;

private:
    void Measure();

    std::vector<engine::Vector3> corners, inner, outer;
    engine::Bounds bounds;
};

}  // namespace app
