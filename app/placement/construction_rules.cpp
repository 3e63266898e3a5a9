/*
 * Tests room outlines for shapes and meetings that a plan must not have. Each function measures
 * corners, wall lines or wall faces against the limits below and answers with a hint key once its
 * rule is broken, otherwise with an empty key. The functions hold no state and change nothing, so
 * a caller can pick those that suit an edit and chain them with FirstHint. Rules for one room look
 * at its own corners and walls, while several of those for two rooms also weigh inner and outer
 * corners, which tell a shared wall from rooms that run into one another.
 */
#include "app/placement/construction_rules.h"

#include "app/core/extensions.h"
#include "app/core/utils.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/rooms/build_measures.h"

namespace app {

using engine::Bounds;
using engine::Vector3;

namespace {

constexpr float SAME_PLACE = 0.1f;        // between corners of a room, in metres
constexpr float ROOM_AREA_MIN = 0.3f;     // in square metres
constexpr float ALREADY_ONE = 0.01f;      // corners that are
// At -1 a wall runs straight back along its neighbour; this limit takes in about 2.6 degrees
// around that.
constexpr float FOLDED = -0.999f;         // cosine of the angle between neighbouring walls
constexpr float WALL_ENDS = 0.01f;        // that may touch another wall
constexpr float CROSSING_LENGTH = 0.01f;  // least way through another wall
// Up to about 5 degrees from parallel.
constexpr float SIDE_BY_SIDE = 0.996f;    // cosine of the angle between walls
constexpr float HAIR = 0.001f;            // walls that only touch don't run into one another
constexpr float NEARBY = 2;               // how far from a new room others are looked at
// Opening a home takes out shorter ones. The last digits of a length change with its place.
constexpr float SHORTEST_WALL = SceneEntityData::SHORTEST_WALL + 0.001f;
constexpr float ONE_CORNER = SHORTEST_WALL;  // corners of two rooms that should be one: they divide walls

bool IsWithin(float distance, Vector3 one, Vector3 other) {
    return Vector3::Distance(one, other) <= distance;
}

Bounds BoundsOf(std::span<const Vector3> points) {
    Bounds bounds;
    for (const Vector3 point : points) bounds.Include(point);
    return bounds;
}

// Its corners are those of the other room, or in a wall of it that a third room has divided for one of them.
bool FollowsOutline(const RoomOutline& room, const RoomOutline& other) {
    // An extra corner halfway along a straight wall still counts as there, because it is less than
    // 0.1 m from that wall's line.
    const auto isThere = [&](Vector3 corner) {
        for (int wall = 0; wall < other.Count(); ++wall) {
            if (IsWithin(ONE_CORNER, corner, other.Start(wall)) ||
                DistanceToWall(corner, other.Start(wall), other.End(wall)) < SAME_PLACE)
                return true;
        }
        return false;
    };
    // One way alone proves little: the corners of a 3 by 4 room that fills half of a 6 by 4 one
    // all lie on its walls, yet the big room's far corners are 3 m from the small one. SameOutline
    // therefore asks both ways.
    return std::all_of(room.Corners().begin(), room.Corners().end(), isThere);
}

// Entry i lies between corner i and the next one; the last wraps round to corner 0.
std::vector<Vector3> MiddlesOf(const std::vector<Vector3>& corners) {
    std::vector<Vector3> middles;
    for (size_t i = 0; i < corners.size(); ++i)
        middles.push_back((corners[i] + corners[(i + 1) % corners.size()]) / 2);
    return middles;
}

// An x of engine::INFINITE means that they don't cross, so test for it before measuring with the
// result.
Vector3 Crossing(Vector3 from, Vector3 to, Vector3 otherFrom, Vector3 otherTo) {
    return Utils::VectorIntersectionPoint2D(from, to, otherFrom, otherTo);
}

}  // namespace

// --- The shape of one room ---

// The outer corners of a room that has turned inside out lie within it: only then is a corner beyond them.
HintKey ConstructionRules::CornerDraggedAcrossRoom(const RoomOutline& room, int corner) {
    const Bounds outside = BoundsOf(room.OuterCorners());
    const Vector3 place = room.Start(corner);
    // Both axes must be exceeded, so the corner has to be diagonally beyond the box. With outer
    // corners up to 6.1 and 4.1, a corner at (6, 4) is within; once they have shrunk to 5.9 and
    // 3.9, the same corner is beyond them.
    const bool isBesideX = place.x < outside.min.x || place.x > outside.max.x;
    const bool isBesideZ = place.z < outside.min.z || place.z > outside.max.z;
    return isBesideX && isBesideZ ? "HINT_16" : "";
}

HintKey ConstructionRules::WallDraggedAcrossRoom(const RoomOutline& room, int wall) {
    const Bounds outside = BoundsOf(room.OuterCorners());
    const Vector3 start = room.Start(wall), end = room.End(wall);
    // Here one axis is enough, but both ends must be past the same side: a wall with one end still
    // within the box passes.
    const bool isBeyond =
        std::max(start.x, end.x) < outside.min.x || std::min(start.x, end.x) > outside.max.x ||
        std::max(start.z, end.z) < outside.min.z || std::min(start.z, end.z) > outside.max.z;
    return isBeyond ? "HINT_16" : "";
}

HintKey ConstructionRules::WallFoldedOntoNeighbour(const RoomOutline& room, int wall) {
    // Directions follow the outline, so a straight continuation gives 1, a right angle 0 and a
    // wall that doubles back -1.
    const Vector3 way = room.Direction(wall);
    const bool isFolded = Vector3::Dot(way, room.Direction(room.Next(wall))) < FOLDED ||
                          Vector3::Dot(way, room.Direction(room.Previous(wall))) < FOLDED;
    return isFolded ? "HINT_04" : "";
}

HintKey ConstructionRules::RoomTooSmall(const RoomOutline& room) {
    // Measured between the corners, not the inner faces: 0.5 by 0.5 m makes 0.25 and is refused,
    // 0.5 by 1 m passes.
    return Utils::GetPolygonArea(room.Corners()) < ROOM_AREA_MIN ? "HINT_17" : "";
}

HintKey ConstructionRules::CornerOnAnother(const RoomOutline& room, int corner) {
    for (int other = 0; other < room.Count(); ++other) {
        // Without the first test each corner would be found on itself, at distance 0.
        if (other != corner && IsWithin(SAME_PLACE, room.Start(corner), room.Start(other))) return "HINT_19";
    }
    return {};
}

HintKey ConstructionRules::WallTooShort(const RoomOutline& room, int wall) {
    const Vector3 start = room.Start(wall), end = room.End(wall);
    // Must come before the length test, which would refuse a wall of no length too.
    if (Utils::IsSameVertexPosition(start, end)) return {};  // it goes at once
    return IsWithin(SHORTEST_WALL, start, end) ? "HINT_19" : "";
}

HintKey ConstructionRules::HalvesTooShort(Vector3 start, Vector3 end) {
    // A wall split in the middle leaves two halves, so at twice the limit each half is just too
    // short.
    return IsWithin(2 * SHORTEST_WALL, start, end) ? "HINT_35" : "";
}

// Two walls whose middle lines are less than one width apart share some of their thickness. Were
// the width 0.2, a 2 m wall, its middle 1 m from the corner, would be refused at angles below
// about 11.5 degrees; a wall of 0.3 m would be refused even at a right angle, its middle being
// 0.15 from the neighbour.
HintKey ConstructionRules::MiddleInAnotherWall(const RoomOutline& room, int wall) {
    const Vector3 middle = (room.Start(wall) + room.End(wall)) / 2;
    for (int other = 0; other < room.Count(); ++other) {
        const float distance = DistanceToWall(middle, room.Start(other), room.End(other));
        if (other != wall && distance < BuildMeasures::GetWidth()) return "HINT_04";
    }
    return {};
}

HintKey ConstructionRules::CornerOnAnotherOfFour(const FloorPlan& plan, std::span<const int> rooms,
                                                 std::span<const PlanPlace> together) {
    // There must be at least one dragged corner; the first stands for the rest.
    const PlanPlace dragged = together.front();
    for (const int number : rooms) {
        const RoomOutline& room = plan.Room(number);
        if (room.Count() != 4) continue;
        for (int corner = 0; corner < room.Count(); ++corner) {
            // Corners that move along lie where the dragged one does and would otherwise be
            // reported as hit.
            const bool isTogether =
                std::find(together.begin(), together.end(), PlanPlace{number, corner}) != together.end();
            if (!isTogether && IsWithin(SAME_PLACE, plan.Corner(dragged), room.Start(corner)))
                return "HINT_19";
        }
    }
    return {};
}

// --- Two rooms ---

HintKey ConstructionRules::SameOutline(const RoomOutline& moved, const RoomOutline& other) {
    return FollowsOutline(moved, other) && FollowsOutline(other, moved) ? "HINT_20" : "";
}

HintKey ConstructionRules::CornersAlmostMeet(const RoomOutline& moved, const RoomOutline& other) {
    for (const Vector3 corner : moved.Corners()) {
        for (const Vector3 one : other.Corners()) {
            const float distance = Vector3::Distance(corner, one);
            // Up to 0.01 the corners pass as one, and from ONE_CORNER on they are far enough
            // apart; what lies between would leave a sliver of wall.
            if (distance > ALREADY_ONE && distance < ONE_CORNER) return "HINT_19";
        }
    }
    return {};
}

HintKey ConstructionRules::RoomsOverlap(const RoomOutline& moved, const RoomOutline& other) {
    const auto &inner = moved.InnerCorners(), &outer = moved.OuterCorners();
    const auto &otherInner = other.InnerCorners(), &otherOuter = other.OuterCorners();
    bool isOverlap = false;
    // Nesting is asked first because it decides which corners are compared: a room held by another
    // is tested against the holder's outer corners, so lying inside is no overlap by itself.
    // Otherwise inner corners are tried both ways, as a narrow room can poke its end into a wide
    // one that has no corner in it. Neighbours sharing a wall at x = 6 have inner corners on
    // either side of it and pass.
    if (Utils::GroupVerticesInsidePolygon(outer, otherInner)) {
        isOverlap = Utils::IsAnyVertexInsidePolygon(otherInner, outer);
    } else if (Utils::GroupVerticesInsidePolygon(otherOuter, inner)) {
        isOverlap = Utils::IsAnyVertexInsidePolygon(inner, otherOuter);
    } else {
        isOverlap = Utils::IsAnyVertexInsidePolygon(otherInner, inner) ||
                    Utils::IsAnyVertexInsidePolygon(inner, otherInner);
    }
    return isOverlap ? "HINT_18" : "";
}

// A wall lies across the other room, from wall to wall: it has no corner in there, and crosses none of them.
HintKey ConstructionRules::RoomCutInTwo(const RoomOutline& moved, const RoomOutline& other) {
    const auto &inner = moved.InnerCorners(), &otherInner = other.InnerCorners();
    // The wall middles of a nested room lie inside the other one as well, so nesting has to be
    // ruled out before they are tried.
    const bool isNested = Utils::GroupVerticesInsidePolygon(moved.OuterCorners(), otherInner) ||
                          Utils::GroupVerticesInsidePolygon(other.OuterCorners(), inner);
    // A room over x 2 to 4 and z -1 to 5 crosses one over x 0 to 6 and z 0 to 4 with no corner
    // inside either, but the middle of its long wall, near (2, 2), gives it away.
    const bool isCut = !isNested && (Utils::IsAnyVertexInsidePolygon(otherInner, MiddlesOf(inner)) ||
                                     Utils::IsAnyVertexInsidePolygon(inner, MiddlesOf(otherInner)));
    return isCut ? "HINT_18" : "";
}

// Either right through the other wall, from face to face, or across its middle.
HintKey ConstructionRules::WallsCross(const RoomOutline& moved, int wall, const RoomOutline& other) {
    const Vector3 start = moved.Start(wall), end = moved.End(wall);
    const Vector3 direction = moved.Direction(wall), pad = direction * WALL_ENDS;
    const auto &inner = other.InnerCorners(), &outer = other.OuterCorners();
    for (int i = 0; i < other.Count(); ++i) {
        const Vector3 otherDirection = other.Direction(i), otherPad = otherDirection * WALL_ENDS;
        // Parallel walls have no single crossing; WallsAlmostMeet judges those.
        if (direction == otherDirection || direction == -otherDirection) continue;
        // Inner and outer corners are numbered like the walls, so one pair of indices finds both
        // faces of wall i.
        const auto from = static_cast<size_t>(i), to = static_cast<size_t>(other.Next(i));
        const Vector3 front = Crossing(start, end, inner[from], inner[to]);
        const Vector3 back = Crossing(start, end, outer[from], outer[to]);
        // A wall that ends in the middle of the other one crosses just one of its faces and
        // passes.
        const bool isThrough = front.x != engine::INFINITE && back.x != engine::INFINITE &&
                               Vector3::Distance(front, back) > CROSSING_LENGTH;
        // Both walls lose a centimetre at each end, so walls that share a corner, or end on one
        // another's middle line, don't count as crossing.
        const Vector3 middle =
            Crossing(start + pad, end - pad, other.Start(i) + otherPad, other.End(i) - otherPad);
        if (isThrough || middle.x != engine::INFINITE) return "HINT_04";
    }
    return {};
}

HintKey ConstructionRules::WallsAlmostMeet(const RoomOutline& moved, int wall, const RoomOutline& other) {
    const float width = BuildMeasures::GetWidth(), apart = width - HAIR;
    for (int i = 0; i < other.Count(); ++i) {
        if (std::fabs(Vector3::Dot(moved.Direction(wall), other.Direction(i))) < SIDE_BY_SIDE) continue;
        // Seen from the other wall: x runs along it from its start, z is the distance to its side,
        // with a sign for which side.
        const Vector3 start = other.BesideWall(i, moved.Start(wall)),
                      end = other.BesideWall(i, moved.End(wall));
        // Where one is beside the other, and how far from its middle.
        const float length = Vector3::Distance(other.Start(i), other.End(i));
        const float from = std::max(std::min(start.x, end.x), 0.0f),
                    to = std::min(std::max(start.x, end.x), length);
        // Walls that merely meet end to end share less than a width. This also keeps the division
        // below from zero, since the x of both ends now differ by at least a width.
        if (to - from < width) continue;
        const auto aside = [&](float along) {
            return start.z + (end.z - start.z) * (along - start.x) / (end.x - start.x);
        };
        // The distance changes evenly along the wall, so the two ends of the shared stretch are
        // enough. With a width of 0.2, walls 0.005 apart are one, 0.05 is refused and 0.2 is
        // apart. A wall slanting from -0.3 to 0.3 is refused too, as it is clear on neither side
        // throughout.
        const float first = aside(from), last = aside(to);
        const bool isOne = std::fabs(first) < ALREADY_ONE && std::fabs(last) < ALREADY_ONE;
        const bool isApart = std::min(first, last) > apart || std::max(first, last) < -apart;
        if (!isOne && !isApart) return "HINT_45";
    }
    return {};
}

HintKey ConstructionRules::RoomSwallowed(const RoomOutline& added, const RoomOutline& other) {
    std::vector<Vector3> probes = added.Corners(), places = other.Corners();
    // The centres matter when one room is far larger: a 1 by 1 room in the middle of a 10 by 10
    // one is over 6 m from its corners, but the centres coincide.
    probes.push_back(Extensions::Centroid(probes));
    places.push_back(Extensions::Centroid(places));
    const bool isNear = std::any_of(probes.begin(), probes.end(), [&](Vector3 probe) {
        return std::any_of(places.begin(), places.end(),
                           [&](Vector3 place) { return Vector3::Distance(probe, place) < NEARBY; });
    });
    return isNear && Utils::GroupVerticesInsidePolygon(added.Corners(), other.InnerCorners()) ? "HINT_18"
                                                                                              : "";
}

}  // namespace app
