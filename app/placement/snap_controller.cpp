/*
 * Pulls a dragged corner, wall or whole room onto the corners, walls and lines of the rest of the
 * plan. The constructor copies what stays put into two sorted lists of corners and a grid of
 * walls, and the queries search these around a point. SnapCorner, SnapWall and SnapRoom combine
 * the queries, each with its own order of preference, and return the lines to show along with the
 * result. Points are compared at height 0. The ranges for dragging grow with `widening`, while
 * SnapToWall uses its caller's range as it is.
 */
#include "app/placement/snap_controller.h"

#include "app/core/utils.h"
#include "app/home/rooms/build_measures.h"

namespace app {

using engine::Vector3;

namespace {

// All in metres.
constexpr float DEFAULT_VERTEX_SNAP_RANGE = 0.1f;            // beside the line through another corner
constexpr float DEFAULT_VERTEX_POSITION_SNAP_RANGE = 0.12f;  // around another corner
constexpr float DEFAULT_VERTEX_WALL_DISTANCE_SNAP_RANGE = 0.1f;
constexpr float DEFAULT_VERTEX_DISTANCE_DETECTION = 30;  // how far away corners in line are looked for
constexpr float DEFAULT_VERTEX_SNAP_CONTIGUOUS_POINT_RANGE = 1;
constexpr float DEFAULT_VERTEX_SNAP_CONTIGUOUS_POINT_RANGE_DISTANCE = 0.07f;
constexpr float DEFAULT_INTERSECTION_AXIS_VECTOR_DISTANCE = 20;  // each way
constexpr float ON_LINE = 0.001f;

Vector3 Flat(Vector3 point) {
    return {point.x, 0, point.z};
}

// Along the axis, the corners less than `range` from the point; they are sorted by it.
template <class Visitor>
void VisitStrip(const std::vector<Vector3>& corners, int axis, Vector3 point, float range,
                const Visitor& visit) {
    // Works only on corners sorted by this axis. Those exactly at the range are left out on both
    // sides: around 5 with a range of 1, neither 4 nor 6 is visited.
    auto corner = std::upper_bound(corners.begin(), corners.end(), point[axis] - range,
                                   [&](float place, Vector3 one) { return place < one[axis]; });
    // Passes the element itself and no copy, because callers keep its address.
    for (; corner != corners.end() && (*corner)[axis] < point[axis] + range; ++corner) visit(*corner);
}

// The place nearest to the point where a wall has a whole length; the point itself when none is near.
Vector3 AtWholeLength(Vector3 point, std::span<const Vector3> neighbours, float range) {
    constexpr float STEP = DEFAULT_VERTEX_SNAP_CONTIGUOUS_POINT_RANGE;
    Vector3 nearest = point;
    float least = engine::INFINITE;
    for (const Vector3 neighbour : neighbours) {
        const Vector3 way = point - Flat(neighbour), direction = way.Normalized();
        // The wall's width is taken off, so the length that gets rounded is the one between faces.
        // When 3.05 m are left, the change is -0.05 and the point moves 5 cm towards the
        // neighbour; 3.1 m is more than 7 cm away from a whole length and stays, unless the range
        // is widened.
        const float length = way.Length() - BuildMeasures::GetWidth();
        const float change = engine::Round(length / STEP) * STEP - length, distance = std::fabs(change);
        if (distance > range || distance >= least) continue;
        nearest = point + direction * change;
        least = distance;
    }
    return nearest;
}

}  // namespace

SnapController::SnapController(const FloorPlan& plan, std::span<const PlanPlace> dragged, float widening)
    : widening(widening) {
    const auto isDragged = [&](PlanPlace place) {
        return std::find(dragged.begin(), dragged.end(), place) != dragged.end();
    };
    for (int number = 0; number < plan.Count(); ++number) {
        const RoomOutline& room = plan.Room(number);
        for (int i = 0; i < room.Count(); ++i) {
            // What is dragged must not snap to itself. A wall with one dragged end changes too, so
            // it is left out, but its other corner stays a target.
            if (isDragged({number, i})) continue;
            cornersByX.push_back(room.Start(i));
            if (isDragged({number, room.Next(i)})) continue;
            engine::Bounds area;
            area.Include(room.Start(i));
            area.Include(room.End(i));
            walls.Add({{number, i},
                       room.Start(i),
                       room.Direction(i),
                       Vector3::Distance(room.Start(i), room.End(i)),
                       room.walls[static_cast<size_t>(i)]},
                      area);
        }
    }
    cornersByZ = cornersByX;
    std::sort(cornersByX.begin(), cornersByX.end(), [](Vector3 a, Vector3 b) { return a.x < b.x; });
    std::sort(cornersByZ.begin(), cornersByZ.end(), [](Vector3 a, Vector3 b) { return a.z < b.z; });
}

// --- What is near a point ---

SnapController::Alignment SnapController::Align(Vector3 point) const {
    const float range = DEFAULT_VERTEX_SNAP_RANGE * widening;
    Alignment found;
    found.reach = DEFAULT_VERTEX_POSITION_SNAP_RANGE * widening;
    float least = DEFAULT_VERTEX_DISTANCE_DETECTION;
    // The nearest corner in the strip gives the line, even if one farther away is more exactly in
    // line. From 30 m on none counts.
    VisitStrip(cornersByX, 0, point, range, [&](const Vector3& corner) {
        const float distance = Vector3::Distance(corner, point);
        if (distance >= least) return;
        least = distance;
        // Points into the sorted list, so an alignment is good only as long as the controller and
        // its lists stay unchanged.
        found.sameX = &corner;
    });
    least = DEFAULT_VERTEX_DISTANCE_DETECTION;
    VisitStrip(cornersByZ, 2, point, range, [&](const Vector3& corner) {
        const float distance = Vector3::Distance(corner, point);
        if (distance >= least || std::fabs(corner.x - point.x) < range) return;  // those had their turn above
        least = distance;
        found.sameZ = &corner;
    });
    return found;
}

// Onto both lines, or onto a corner itself that is near then.
Vector3 SnapController::Alignment::Apply(Vector3 point) const {
    const Vector3 aligned{sameX ? sameX->x : point.x, 0, sameZ ? sameZ->z : point.z};
    const auto distance = [&](const Vector3* corner) {
        return corner ? Vector3::Distance(*corner, aligned) : engine::INFINITE;
    };
    // With no corner on either axis both distances are INFINITE, so the comparison below fails and
    // the null pointer isn't followed.
    const Vector3* nearest = distance(sameX) <= distance(sameZ) ? sameX : sameZ;
    // Take a corner at x 2, z 5 and a point at x 2.05, z 4.9 that is in line with nothing else.
    // The line gives 2 and 4.9, which is 0.1 m from the corner and within 0.12, so the corner
    // itself is returned.
    return distance(nearest) < reach ? *nearest : aligned;
}

SnapLines SnapController::Alignment::LinesAt(Vector3 point) const {
    SnapLines lines;
    // The point may have gone to a corner or wall instead, away from this line. Then the line
    // isn't reported.
    if (sameX && std::fabs(sameX->x - point.x) < ON_LINE) lines.x = sameX->x;
    if (sameZ && std::fabs(sameZ->z - point.z) < ON_LINE) lines.z = sameZ->z;
    return lines;
}

const Vector3* SnapController::NearestCorner(Vector3 point) const {
    const Vector3* nearest = nullptr;
    float least = DEFAULT_VERTEX_POSITION_SNAP_RANGE * widening;
    // The strip is chosen by x alone; the full distance then sorts out corners that are far away
    // in z. Its width stays as it was while `least` shrinks.
    VisitStrip(cornersByX, 0, point, least, [&](const Vector3& corner) {
        const float distance = Vector3::Distance(corner, point);
        if (distance >= least) return;
        least = distance;
        nearest = &corner;
    });
    return nearest;
}

SnapController::Foot SnapController::NearestWall(Vector3 point, float range, bool canBeHidden) const {
    Foot nearest;
    float least = range;
    engine::Bounds place;
    place.Include(point);
    walls.Visit(place, range, [&](const Wall& wall) {
        if (wall.faces.isHidden && !canBeHidden) return;
        const Vector3 from = point - wall.start;
        const float along = Vector3::Dot(from, wall.direction);
        // Positive in front of the wall, negative behind it; a point right on the middle counts as
        // in front. A side whose face isn't shown attracts nothing.
        const float towardsFront = from.x * wall.direction.z - from.z * wall.direction.x;
        const bool hasFace = towardsFront >= 0 ? wall.faces.hasFront : wall.faces.hasBack;
        // The foot has to lie between the wall's ends, not on them; those are for NearestCorner. A
        // wall that spans several cells may be visited repeatedly, which does no harm, since the
        // second time it is no nearer than `least`.
        if (!hasFace || along <= 0 || along >= wall.length || std::fabs(towardsFront) >= least) return;
        least = std::fabs(towardsFront);
        nearest = {&wall, wall.start + wall.direction * along};
    });
    return nearest;
}

std::optional<WallFoot> SnapController::SnapToWall(Vector3 point, float range) const {
    // Hidden walls are left out here, and the height of the point is given back below.
    const Foot foot = NearestWall(Flat(point), range, false);
    if (!foot.wall) return {};
    return WallFoot{foot.wall->place, {foot.position.x, point.y, foot.position.z}};
}

// --- What is dragged ---

SnappedCorner SnapController::SnapCorner(Vector3 pointer, std::span<const Vector3> neighbours) const {
    // The whole length comes first, and all that follows starts from the point it gives. A corner,
    // wall or line may still move the place off that length.
    const Vector3 point = AtWholeLength(Flat(pointer), neighbours,
                                        DEFAULT_VERTEX_SNAP_CONTIGUOUS_POINT_RANGE_DISTANCE * widening);
    const Alignment alignment = Align(point);
    Vector3 place = alignment.Apply(point);
    // A corner goes before a wall, and either one replaces the alignment. Both are looked for
    // around the point itself and not around the aligned place.
    if (const Vector3* corner = NearestCorner(point)) {
        place = *corner;
    } else if (const Foot foot = NearestWall(point, DEFAULT_VERTEX_WALL_DISTANCE_SNAP_RANGE * widening);
               foot.wall) {
        place = foot.position;
    }
    return {{place.x, pointer.y, place.z}, alignment.LinesAt(place)};
}

// Where its way crosses a wall's line, or else lines through other corners; nothing when that is too far.
std::optional<Vector3> SnapController::SnapWallEnd(Vector3 end, Vector3 direction,
                                                   const Alignment& alignment) const {
    constexpr float REACH = DEFAULT_INTERSECTION_AXIS_VECTOR_DISTANCE;
    std::optional<Vector3> snapped;
    const auto cross = [&](Vector3 point, Vector3 line) {
        const Vector3 crossing = Utils::VectorIntersectionPoint2D(
            end + direction * REACH, end - direction * REACH, point + line * REACH, point - line * REACH);
        // Once there is a crossing, the next one is measured from it and no longer from the end.
        // So when the crossings with both lines are close together, the one with sameX, tried
        // last, is kept.
        if (Vector3::Distance(crossing, snapped.value_or(end)) < DEFAULT_VERTEX_SNAP_RANGE * widening)
            snapped = crossing;
    };
    // A wall nearby rules out the lines through corners, even if nothing comes of it: when the way
    // runs almost along the wall, the crossing can be too far off.
    if (const Foot foot = NearestWall(end, DEFAULT_VERTEX_WALL_DISTANCE_SNAP_RANGE * widening); foot.wall) {
        cross(foot.position, foot.wall->direction);
        return snapped;
    }
    if (alignment.sameZ) cross({end.x, 0, alignment.sameZ->z}, Vector3::Right());
    if (alignment.sameX) cross({alignment.sameX->x, 0, end.z}, Vector3::Forward());
    return snapped;
}

SnappedShape SnapController::SnapWall(Vector3 start, Vector3 end, Vector3 direction) const {
    const Vector3 from = Flat(start), to = Flat(end), way = Flat(direction).Normalized();
    const Alignment atStart = Align(from), atEnd = Align(to);
    // Each end is snapped only along the way of the drag. One offset for both then keeps the
    // wall's length and direction.
    const auto snappedStart = SnapWallEnd(from, way, atStart), snappedEnd = SnapWallEnd(to, way, atEnd);
    // The nearer one decides for both.
    Vector3 offset;
    if (snappedStart) offset = *snappedStart - from;
    // With 0.08 m to go at the start and 0.03 m at the end, both move by 0.03 m. On a tie the
    // start decides, and without any snap the offset stays zero.
    if (snappedEnd && (!snappedStart || (*snappedEnd - to).Length() < offset.Length()))
        offset = *snappedEnd - to;
    return {offset, {atStart.LinesAt(from + offset), atEnd.LinesAt(to + offset)}};
}

// Its best corner decides: one on another corner, else the one nearest to being in line, else one on a wall.
SnappedShape SnapController::SnapRoom(std::span<const Vector3> corners) const {
    constexpr float DEFAULT_ROOM_WALL_DISTANCE = 1e9f;  // worse than any line
    SnappedShape snapped;
    std::vector<Alignment> alignments;
    float best = engine::INFINITE;
    const auto offer = [&](Vector3 offset, float score) {
        const bool isThere = offset == Vector3();  // sliding along a wall or line; others may add to that
        // The lowest score wins, and on a tie the earlier offer stays. A corner that already lies
        // on a wall offers no shift, so it doesn't keep a later one from moving the room along
        // that wall.
        if (score >= best || (isThere && score > 0)) return;
        best = score;
        snapped.offset = offset;
    };
    for (const Vector3 corner : corners) {
        const Vector3 point = Flat(corner);
        // One is kept for every corner, so that the indices match in the last loop. The reference
        // is good only until the next emplace_back, which may move the elements.
        const Alignment& alignment = alignments.emplace_back(Align(point));
        if (const Vector3* other = NearestCorner(point)) {
            offer(*other - point, 0);
        } else if (const Foot foot = NearestWall(point, DEFAULT_VERTEX_WALL_DISTANCE_SNAP_RANGE * widening);
                   foot.wall) {
            // A corner this near a wall offers only the wall, even if it is in line with
            // something. Its score loses to any line of another corner, say one with a shift of
            // 0.05 m.
            offer(foot.position - point, DEFAULT_ROOM_WALL_DISTANCE);
        } else if (alignment.sameX || alignment.sameZ) {
            const Vector3 offset = alignment.Apply(point) - point;
            offer(offset, offset.Length());
        }
    }
    // The lines have to wait for the final offset, as the corner that decided moves all the others
    // too.
    for (size_t i = 0; i < corners.size(); ++i) {
        snapped.lines.push_back(alignments[i].LinesAt(Flat(corners[i]) + snapped.offset));
    }
    return snapped;
}

}  // namespace app
