// The rules on doors, windows and what else is on walls.
#include "app/home/rooms/build_measures.h"
#include "app/placement/construction_rules.h"

namespace app {

using engine::Vector3;

namespace {

constexpr float IN_LINE = 0.99998f;  // cosine of the angle between walls that may hold the same object
constexpr float SAME_LINE = 0.05f;   // metres between their middles
constexpr float WITHIN = 0.01f;      // of an object's end, where it must have a wall
constexpr float TOUCHING = 0.005f;   // an object, for the corner that people see
// Things hang exactly that far from the wall's middle; the last digits of a distance change with its place.
constexpr float CORNER_RADIUS = BuildMeasures::GetCornerRadius() - 0.001f;
constexpr float OBJECT_DEPTH = 1;  // how far an object may stand out from its room

bool Touches(Vector3 corner, float radius, const RoomOutline& room, const WallObjectOutline& object) {
    const Vector3 place = room.BesideWall(object.wall, corner);
    const float along = std::fabs(place.x - object.center.x) - object.halfSize.x;
    const float aside = std::fabs(place.z - object.center.z) - object.halfSize.z;
    return std::hypot(std::max(along, 0.0f), std::max(aside, 0.0f)) < radius;
}

// Nobody sees what hangs on a hidden wall: people have to be told where it is.
HintKey HintFor(const RoomOutline& room, const WallObjectOutline& object, HintKey hint) {
    return room.walls[static_cast<size_t>(object.wall)].isHidden ? "HINT_33" : hint;
}

}  // namespace

HintKey ConstructionRules::CornerInObject(Vector3 corner, const RoomOutline& room, int wall) {
    // An end of its wall is no end for an object, however far before the wall that hangs.
    const auto isBehind = [&](const WallObjectOutline& object) {
        const Vector3 place = room.BesideWall(wall, corner);
        return std::fabs(place.z) < SAME_LINE &&
               std::fabs(place.x - object.center.x) < object.halfSize.x + CORNER_RADIUS;
    };
    for (const WallObjectOutline& object : room.objects) {
        if (object.wall == wall && (isBehind(object) || Touches(corner, CORNER_RADIUS, room, object)))
            return HintFor(room, object, "HINT_22");
    }
    return {};
}

// A room behind the object's wall may have a corner there; one before it would run through the object.
HintKey ConstructionRules::CornerInObject(const RoomOutline& moved, const RoomOutline& other) {
    const auto isIn = [&](const WallObjectOutline& object, const auto& corners, float radius) {
        return std::any_of(corners.begin(), corners.end(),
                           [&](Vector3 corner) { return Touches(corner, radius, other, object); });
    };
    for (const WallObjectOutline& object : other.objects) {
        if (isIn(object, moved.Corners(), CORNER_RADIUS) || isIn(object, moved.InnerCorners(), TOUCHING))
            return HintFor(other, object, "HINT_22");
    }
    return {};
}

HintKey ConstructionRules::ObjectOffWalls(const FloorPlan& plan, std::span<const PlanPlace> walls, int room,
                                          const WallObjectOutline& object) {
    const RoomOutline& home = plan.Room(room);
    const Vector3 place = home.PlaceOf(object), way = home.Direction(object.wall);
    const auto holds = [&](PlanPlace at, Vector3 point) {
        const RoomOutline& owner = plan.Room(at.room);
        if (object.Top() >= owner.walls[static_cast<size_t>(at.corner)].height) return false;
        const Vector3 foot = owner.BesideWall(at.corner, point);
        const float length = Vector3::Distance(owner.Start(at.corner), owner.End(at.corner));
        return foot.x > 0 && foot.x < length && std::fabs(foot.z) < SAME_LINE &&
               std::fabs(Vector3::Dot(way, owner.Direction(at.corner))) >= IN_LINE;
    };
    const auto isHeldAt = [&](Vector3 point) {
        return std::any_of(walls.begin(), walls.end(), [&](PlanPlace at) { return holds(at, point); });
    };
    if (!isHeldAt(place) && !holds({room, object.wall}, place)) return HintFor(home, object, "HINT_22");
    // The object may reach over to the next wall as long as that goes on straight.
    for (const float side : {-1.0f, 1.0f}) {
        const Vector3 end = place + way * (side * (object.halfSize.x - WITHIN));
        bool isHeld = isHeldAt(end);
        for (int wall = 0; wall < home.Count() && !isHeld; ++wall) isHeld = holds({room, wall}, end);
        if (!isHeld) return HintFor(home, object, "HINT_22");
    }
    return {};
}

HintKey ConstructionRules::ObjectsOverlap(const FloorPlan& plan, PlanPlace wall) {
    const RoomOutline& home = plan.Room(wall.room);
    for (const WallObjectOutline& object : home.objects) {
        if (object.wall != wall.corner || !TakesWholeWall(object.type)) continue;
        const OrientedBoundingBox box = home.BoxOf(object);
        engine::Bounds around;
        for (const Vector3 corner : box.vertices) around.Include(corner);
        for (const int near : plan.Near(around, OBJECT_DEPTH)) {
            const RoomOutline& room = plan.Room(near);
            for (const WallObjectOutline& other : room.objects) {
                if (&other == &object || !TakesWholeWall(other.type)) continue;
                if (box.IsIntersect(room.BoxOf(other)))
                    return HintFor(home, object, HintFor(room, other, "HINT_21"));
            }
        }
    }
    return {};
}

}  // namespace app
