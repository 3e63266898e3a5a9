// The rules on doors, windows and what else is on walls.
#include "app/placement/construction_rules.h"

namespace app {

using engine::Vector3;

namespace {

constexpr float CORNER_RADIUS = 0.05f;  // around a corner, where no object may be
constexpr float IN_LINE = 0.99998f;     // cosine of the angle between walls that may hold the same object
constexpr float SAME_LINE = 0.05f;      // metres between their middles
constexpr float OBJECT_DEPTH = 1;       // how far an object may stand out from its room

bool Touches(Vector3 corner, const RoomOutline& room, const WallObjectOutline& object) {
    const Vector3 place = room.BesideWall(object.wall, corner);
    const float along = std::fabs(place.x - object.center.x) - object.halfSize.x;
    const float aside = std::fabs(place.z - object.center.z) - object.halfSize.z;
    return std::hypot(std::max(along, 0.0f), std::max(aside, 0.0f)) < CORNER_RADIUS;
}

bool TakesWholeWall(const WallObjectOutline& object) {
    return OpensWall(object.type) || object.type == WallAssetTypes::armario;
}

}  // namespace

HintKey ConstructionRules::CornerInObject(Vector3 corner, const RoomOutline& room, int wall) {
    const bool isIn = std::any_of(room.objects.begin(), room.objects.end(), [&](const auto& object) {
        return object.wall == wall && Touches(corner, room, object);
    });
    return isIn ? "HINT_22" : "";
}

HintKey ConstructionRules::CornerInObject(std::span<const Vector3> corners, const RoomOutline& room) {
    for (const WallObjectOutline& object : room.objects) {
        for (const Vector3 corner : corners) {
            if (Touches(corner, room, object)) return "HINT_22";
        }
    }
    return {};
}

HintKey ConstructionRules::ObjectOffWalls(const FloorPlan& plan, std::span<const PlanPlace> walls, int room,
                                          const WallObjectOutline& object) {
    const RoomOutline& home = plan.Room(room);
    const Vector3 place = home.PlaceOf(object), way = home.Direction(object.wall);
    const bool isHeld = std::any_of(walls.begin(), walls.end(), [&](PlanPlace at) {
        const RoomOutline& owner = plan.Room(at.room);
        if (object.Top() >= owner.walls[static_cast<size_t>(at.corner)].height) return false;
        const Vector3 foot = owner.BesideWall(at.corner, place);
        const float length = Vector3::Distance(owner.Start(at.corner), owner.End(at.corner));
        return foot.x > 0 && foot.x < length && std::fabs(foot.z) < SAME_LINE &&
               std::fabs(Vector3::Dot(way, owner.Direction(at.corner))) >= IN_LINE;
    });
    return isHeld ? "" : "HINT_22";
}

HintKey ConstructionRules::ObjectsOverlap(const FloorPlan& plan, PlanPlace wall) {
    const RoomOutline& home = plan.Room(wall.room);
    for (const WallObjectOutline& object : home.objects) {
        if (object.wall != wall.corner || !TakesWholeWall(object)) continue;
        const OrientedBoundingBox box = home.BoxOf(object);
        engine::Bounds around;
        for (const Vector3 corner : box.vertices) around.Include(corner);
        for (const int near : plan.Near(around, OBJECT_DEPTH)) {
            const RoomOutline& room = plan.Room(near);
            for (const WallObjectOutline& other : room.objects) {
                if (&other == &object || !TakesWholeWall(other)) continue;
                if (box.IsIntersect(room.BoxOf(other))) return "HINT_21";
            }
        }
    }
    return {};
}

}  // namespace app
