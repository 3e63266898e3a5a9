/*
 * Answers whether the outlines in a plan may stay as they are, with the key of a broken rule or an
 * empty key. The public checks read a plan that already holds the moved outlines and change
 * nothing in it. They put their rules in a list, whose order decides which hint is shown when
 * several are broken. In WallsCollide, RunsInto picks out the rooms that a wall meets, and the
 * rules for two rooms are then asked about those. A wall bears the number of the corner it starts
 * from, so a PlanPlace serves for either.
 */
#include "app/placement/movement_validation.h"

#include "app/core/utils.h"
#include "app/home/rooms/build_measures.h"

namespace app {

using engine::Vector3;
using Rules = ConstructionRules;

namespace {

using Places = std::span<const PlanPlace>;

template <class List, class Value>
void AddOnce(List& list, const Value& value) {
    if (std::find(list.begin(), list.end(), value) == list.end()) list.push_back(value);
}

// Within the thickness of one another.
bool Overlap(Vector3 start, Vector3 end, Vector3 otherStart, Vector3 otherEnd) {
    // The four distances find walls that lie side by side or touch with an end. The intersection
    // finds those that cross in the middle, far from their ends: a wall from (0, 2) to (6, 2) and
    // one from (2, 0) to (2, 6) have no end nearer than 2 m to the other.
    const float width = BuildMeasures::GetWidth();
    return DistanceToWall(start, otherStart, otherEnd) < width ||
           DistanceToWall(end, otherStart, otherEnd) < width ||
           DistanceToWall(otherStart, start, end) < width || DistanceToWall(otherEnd, start, end) < width ||
           Utils::VectorIntersectionPoint2D(start, end, otherStart, otherEnd).x != engine::INFINITE;
}

// Also across a wall that has lost its length, and will go.
bool IsNext(const RoomOutline& room, int wall, int other) {
    int next = room.Next(wall);
    // Stops at the wall itself at the latest, so that an outline whose other walls have all
    // collapsed doesn't loop for ever. With wall 1 collapsed, the search from wall 0 passes over
    // it and finds wall 2, which then counts as next to wall 0.
    while (next != other && next != wall && Utils::IsSameVertexPosition(room.Start(next), room.End(next)))
        next = room.Next(next);
    return next == other;
}

// Of the wall and another one, which isn't next to it.
bool RunsInto(const RoomOutline& room, int wall, const RoomOutline& other) {
    const Vector3 start = room.Start(wall), end = room.End(wall);
    for (int i = 0; i < other.Count(); ++i) {
        // The room is recognised by its address, so both arguments have to be the plan's own
        // outline; a copy would run into itself. IsNext walks forwards, hence the question both
        // ways. In a room of four walls this leaves the opposite one.
        if (&room == &other && (i == wall || IsNext(room, wall, i) || IsNext(room, i, wall))) continue;
        if (Overlap(start, end, other.Start(i), other.End(i))) return true;
    }
    return false;
}

// Corners of the first room are looked for in the objects of the second, so that rule is asked
// both ways round.
HintKey RoomsCollide(const RoomOutline& moved, const RoomOutline& other) {
    return FirstHint([&] { return Rules::RoomTooSmall(other); }, [&] { return Rules::RoomTooSmall(moved); },
                     [&] { return Rules::SameOutline(moved, other); },
                     [&] { return Rules::CornersAlmostMeet(moved, other); },
                     [&] { return Rules::RoomsOverlap(moved, other); },
                     [&] { return Rules::CornerInObject(moved, other); },
                     [&] { return Rules::CornerInObject(other, moved); });
}

// The part that depends on the single wall, and so has to be asked again for further walls that
// meet the same room.
HintKey WallRunsThrough(const RoomOutline& room, int wall, const RoomOutline& other) {
    return FirstHint([&] { return Rules::WallsCross(room, wall, other); },
                     [&] { return Rules::WallsAlmostMeet(room, wall, other); });
}

HintKey WallCollides(const RoomOutline& room, int wall, const RoomOutline& other) {
    return FirstHint([&] { return RoomsCollide(room, other); },
                     [&] { return WallRunsThrough(room, wall, other); });
}

// Of walls of one room, with the rooms that they run into. Its companions on the way don't count.
HintKey WallsCollide(const FloorPlan& plan, int number, std::span<const int> walls,
                     std::span<const int> companions = {}) {
    const RoomOutline& room = plan.Room(number);
    // The margin is the distance that Overlap uses, so a room is found even if its bounds end just
    // beside this one. The room itself is expected among them: that is how a wall running into its
    // own room is noticed.
    std::vector<int> near = plan.Near(room.Bounds(), BuildMeasures::GetWidth());
    // If the companions name the room itself, it drops out too, and its walls aren't compared with
    // one another.
    std::erase_if(near, [&](int other) {
        return std::find(companions.begin(), companions.end(), other) != companions.end();
    });
    std::vector<int> compared;  // the rooms get along; each wall may still run through one of them
    for (const int wall : walls) {
        for (const int other : near) {
            if (!RunsInto(room, wall, plan.Room(other))) continue;
            // The wall has met one of its own room that isn't next to it. Dragging the near left
            // corner of a 4 by 3 m room to (5, 1) makes wall 0 cross the right-hand wall at (4,
            // 1.4): HINT_04, unless the room has become too small.
            if (other == number) {
                return FirstHint([&] { return Rules::RoomTooSmall(room); },
                                 [] { return HintKey("HINT_04"); });
            }
            const bool isCompared = std::find(compared.begin(), compared.end(), other) != compared.end();
            const HintKey hint = isCompared ? WallRunsThrough(room, wall, plan.Room(other))
                                            : WallCollides(room, wall, plan.Room(other));
            if (!hint.empty()) return hint;
            if (!isCompared) compared.push_back(other);
        }
    }
    // Asked after the walls, once per room that one of them met, so that a hint about a single
    // wall comes first.
    for (const int other : compared) {
        const HintKey hint = Rules::RoomCutInTwo(room, plan.Room(other));
        if (!hint.empty()) return hint;
    }
    return {};
}

HintKey RoomCollides(const FloorPlan& plan, int room, std::span<const int> companions = {}) {
    std::vector<int> walls;
    for (int wall = 0; wall < plan.Room(room).Count(); ++wall) walls.push_back(wall);
    return WallsCollide(plan, room, walls, companions);
}

template <class Rule>
HintKey FirstOf(Places places, const Rule& rule) {
    for (const PlanPlace place : places) {
        if (const HintKey hint = rule(place); !hint.empty()) return hint;
    }
    return {};
}

// A corner ends the previous wall and starts its own. Corners 2 and 3 of a room give walls 1, 2
// and 3; wall 2 belongs to both and is listed once.
std::vector<PlanPlace> WallsAt(const FloorPlan& plan, Places corners) {
    std::vector<PlanPlace> walls;
    for (const PlanPlace place : corners) {
        AddOnce(walls, PlanPlace{place.room, plan.Room(place.room).Previous(place.corner)});
        AddOnce(walls, place);
    }
    return walls;
}

// The object hangs there, or on the wall beside it and reaches over.
bool IsBefore(const WallObjectOutline& object, const RoomOutline& room, int wall) {
    if (object.wall == wall) return true;
    // The object's centre is measured along its wall from the start. On a wall of 2 m, a centre at
    // 1.8 with a half width of 0.5 reaches to 2.3, so the object also hangs before the next wall.
    const float length = Vector3::Distance(room.Start(object.wall), room.End(object.wall));
    return (room.Next(object.wall) == wall && object.center.x + object.halfSize.x > length) ||
           (room.Previous(object.wall) == wall && object.center.x < object.halfSize.x);
}

// The objects on these walls keep clear of the corners and on the walls.
HintKey ObjectsLeft(const FloorPlan& plan, Places corners, Places walls) {
    return FirstHint(
        [&] {
            // Corners are paired with walls across rooms, because a corner of one room may come to
            // lie in an object on its neighbour's wall.
            return FirstOf(walls, [&](PlanPlace wall) {
                return FirstOf(corners, [&](PlanPlace corner) {
                    return Rules::CornerInObject(plan.Corner(corner), plan.Room(wall.room), wall.corner);
                });
            });
        },
        [&] {
            return FirstOf(walls, [&](PlanPlace wall) {
                HintKey hint;
                // The loop runs on after a hint, but the check for an empty one keeps the first.
                for (const WallObjectOutline& object : plan.Room(wall.room).objects) {
                    if (hint.empty() && IsBefore(object, plan.Room(wall.room), wall.corner))
                        hint = Rules::ObjectOffWalls(plan, walls, wall.room, object);
                }
                return hint;
            });
        });
}

}  // namespace

HintKey MovementValidation::RoomDrag(const FloorPlan& plan, int room, std::span<const int> inside) {
    return FirstHint([&] { return RoomCollides(plan, room); },
                     [&] {
                         HintKey hint;
                         for (int wall = 0; wall < plan.Room(room).Count() && hint.empty(); ++wall)
                             hint = Rules::ObjectsOverlap(plan, {room, wall});
                         return hint;
                     },
                     [&] {
                         // The rooms inside move with the dragged one, so they are compared
                         // neither with it nor with one another, just with what stays behind.
                         // Their list includes the room being checked.
                         std::vector<int> together(inside.begin(), inside.end());
                         together.push_back(room);
                         HintKey hint;
                         for (size_t i = 0; i < inside.size() && hint.empty(); ++i)
                             hint = RoomCollides(plan, inside[i], together);
                         return hint;
                     });
}

HintKey MovementValidation::CornerDrag(const FloorPlan& plan, Places corners) {
    const auto ofCorner = [&](PlanPlace place) {
        const RoomOutline& room = plan.Room(place.room);
        const std::array walls{room.Previous(place.corner), place.corner};
        // WallsCollide passes over walls that are next to each other, so folding one onto its
        // neighbour needs a rule of its own.
        return FirstHint([&] { return Rules::CornerDraggedAcrossRoom(room, place.corner); },
                         [&] { return Rules::CornerOnAnother(room, place.corner); },
                         [&] { return Rules::WallTooShort(room, walls[0]); },
                         [&] { return Rules::WallTooShort(room, walls[1]); },
                         [&] { return WallsCollide(plan, place.room, walls); },
                         [&] { return Rules::WallFoldedOntoNeighbour(room, walls[0]); },
                         [&] { return Rules::WallFoldedOntoNeighbour(room, walls[1]); },
                         [&] { return Rules::RoomTooSmall(room); });
    };
    const std::vector<PlanPlace> walls = WallsAt(plan, corners);
    // Objects come after the outlines: a corner that breaks a rule for walls is reported as such,
    // whatever hangs there.
    return FirstHint(
        [&] { return FirstOf(corners, ofCorner); }, [&] { return ObjectsLeft(plan, corners, walls); },
        [&] { return FirstOf(walls, [&](PlanPlace wall) { return Rules::ObjectsOverlap(plan, wall); }); });
}

HintKey MovementValidation::WallDrag(const FloorPlan& plan, Places starts, Places ends) {
    // The first start is the dragged wall itself, so starts must not be empty.
    const PlanPlace wall = starts.front();
    const RoomOutline& room = plan.Room(wall.room);
    std::vector<PlanPlace> corners(starts.begin(), starts.end());
    corners.insert(corners.end(), ends.begin(), ends.end());
    const std::vector<PlanPlace> walls = WallsAt(plan, corners);
    std::vector<int> rooms;
    for (const PlanPlace corner : corners) AddOnce(rooms, corner.room);

    // Comes before the rules for the room alone. A wall pushed right across its room is therefore
    // reported as HINT_17 where a neighbour shares it, but as HINT_16 in a room by itself, for
    // which this loop does nothing.
    for (const int other : rooms) {
        if (other == wall.room) continue;
        const HintKey hint = WallCollides(room, wall.corner, plan.Room(other));
        if (!hint.empty()) return hint;
    }
    const auto isDragged = [&](PlanPlace corner) {
        return std::find(corners.begin(), corners.end(), corner) != corners.end();
    };
    const auto isTooShort = [&](PlanPlace one) {
        const RoomOutline& its = plan.Room(one.room);
        // With both ends dragged the wall keeps its length, so one that was short before can still
        // be moved.
        const bool isAsLong = isDragged(one) && isDragged({one.room, its.Next(one.corner)});
        return isAsLong ? HintKey() : Rules::WallTooShort(its, one.corner);
    };
    // Neighbours may have rooms inside them.
    const auto ofNeighbour = [&](PlanPlace one) {
        // The wall's own room is left out, since RoomCollides has just gone through its walls.
        return one.room == wall.room ? HintKey() : WallsCollide(plan, one.room, {{one.corner}});
    };
    return FirstHint(
        [&] { return Rules::WallDraggedAcrossRoom(room, wall.corner); },
        [&] { return Rules::RoomTooSmall(room); },
        [&] { return Rules::CornerOnAnotherOfFour(plan, rooms, starts); },
        [&] { return Rules::CornerOnAnotherOfFour(plan, rooms, ends); },
        [&] { return FirstOf(walls, isTooShort); }, [&] { return RoomCollides(plan, wall.room); },
        [&] { return FirstOf(walls, ofNeighbour); }, [&] { return ObjectsLeft(plan, corners, walls); },
        [&] { return Rules::ObjectsOverlap(plan, wall); },
        [&] {
            return FirstOf(walls, [&](PlanPlace one) {
                return Rules::WallFoldedOntoNeighbour(plan.Room(one.room), one.corner);
            });
        });
}

// The room has to be in the plan already, under this number, and is skipped among its own
// neighbours.
HintKey MovementValidation::NewRoom(const FloorPlan& plan, int number) {
    const RoomOutline& room = plan.Room(number);
    const auto ofNeighbours = [&](auto rule) {
        HintKey hint;
        for (const int other : plan.Near(room.Bounds(), 0)) {
            if (other != number && hint.empty()) hint = rule(plan.Room(other));
        }
        return hint;
    };
    return FirstHint(
        [&] { return RoomCollides(plan, number); },
        [&] {
            // A room wholly around another has no wall that runs into it, so RoomCollides finds
            // nothing. RoomDrag allows that; a new room may not swallow one.
            return ofNeighbours([&](const RoomOutline& other) { return Rules::RoomSwallowed(room, other); });
        },
        [&] {
            return ofNeighbours([&](const RoomOutline& other) { return Rules::CornerInObject(room, other); });
        });
}

}  // namespace app
