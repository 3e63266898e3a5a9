/*
 * Keeps what is derived from a room's corners in step with them: their bounds and the corners of
 * the wall faces on both sides. The constructor and Reshape set the corners to height 0 and then
 * call Measure, which works out the rest anew. The other methods convert between places on the
 * plan and measures along a wall.
 */
#include "app/placement/room_outline.h"

#include "app/home/rooms/build_measures.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Vector3;

float DistanceToWall(Vector3 point, Vector3 start, Vector3 end) {
    const Vector3 way = end - start;
    const float length = way.LengthSquared();
    // The length is squared here, as the division needs. Clamping measures points beyond an end to
    // that end, and a wall without length counts as its start.
    const float share = length > 0 ? engine::Clamp01(Vector3::Dot(point - start, way) / length) : 0;
    return Vector3::Distance(point, start + way * share);
}

// A quarter turn to the right, {1, 0, 0} to {0, 0, -1}: into the room, since its corners run
// clockwise.
static Vector3 ToFront(Vector3 direction) {
    return {direction.z, 0, -direction.x};
}

RoomOutline::RoomOutline(std::vector<Vector3> places) : walls(places.size()), corners(std::move(places)) {
    for (Vector3& corner : corners) corner.y = 0;
    Measure();
}

void RoomOutline::Reshape(std::span<const Vector3> places) {
    const auto isMoved = [&](int corner) {
        const Vector3 place = places[size_t(corner)];
        return !(Vector3{place.x, 0, place.z} == corners[size_t(corner)]);
    };
    const auto length = [](Vector3 from, Vector3 to) {
        return Vector3{to.x - from.x, 0, to.z - from.z}.Length();
    };
    for (WallObjectOutline& object : objects) {
        // Needs the old corners, so it runs before they are replaced. When a wall of 4 m loses 1 m
        // at its start, an object at 2.5 goes to 1.5 and stays 1.5 m from the end.
        const int start = object.wall, end = Next(start);
        if (!isMoved(start) || isMoved(end)) continue;
        object.center.x +=
            length(places[size_t(start)], places[size_t(end)]) - length(Start(start), End(start));
    }
    for (size_t i = 0; i < corners.size(); ++i) corners[i] = {places[i].x, 0, places[i].z};
    Measure();
}

void RoomOutline::Measure() {
    constexpr float SHORTEST_WALL =
        0.1f;  // between its neighbours' faces, of those that have a thickness here
    const float width = BuildMeasures::GetWidth();
    inner = outer = corners;
    bounds = {};
    for (int wall = 0; wall < Count(); ++wall) {
        bounds.Include(Start(wall));
        if ((End(wall) - Start(wall)).Length() - width <= SHORTEST_WALL) continue;
        const Vector3 aside = ToFront(Direction(wall)) * (width / 2);
        // Both walls at a corner add their shift; at a right angle the sum is where their faces
        // meet.
        for (const int corner : {wall, Next(wall)}) {
            inner[size_t(corner)] += aside;
            outer[size_t(corner)] -= aside;
        }
    }
}

Vector3 RoomOutline::BesideWall(int wall, Vector3 point) const {
    const Vector3 way = Direction(wall), from = point - Start(wall);
    return {Vector3::Dot(from, way), from.y, Vector3::Dot(from, ToFront(way))};
}

Vector3 RoomOutline::PlaceOf(const WallObjectOutline& object) const {
    return Start(object.wall) + Direction(object.wall) * object.center.x;
}

OrientedBoundingBox RoomOutline::BoxOf(const WallObjectOutline& object) const {
    const Vector3 front = ToFront(Direction(object.wall));
    const Vector3 center = PlaceOf(object) + Vector3::Up() * object.center.y + front * object.center.z;
    return engine::OrientedBox{center, object.halfSize, engine::Quaternion::LookRotation(front)};
}

}  // namespace app
