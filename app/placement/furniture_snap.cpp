/*
 * Works out, with heights dropped, how far furniture has to shift to stand against walls or to
 * join another module. For walls, PushFrom turns each one that is near into a push, and ToWalls
 * combines the strongest with the next that is not parallel to it. Both public methods only answer
 * a displacement and move nothing themselves.
 */
#include "app/placement/furniture_snap.h"

namespace app {

using engine::Vector3;

static constexpr float MODULE_REACH = 0.5f;
static constexpr float SMALLEST_TURN = 0.1f;  // sine of the angle of two walls that hold something together

static Vector3 OnFloor(Vector3 point) {
    return {point.x, 0, point.z};
}

// How a wall moves what is near it.
struct Push {
    Vector3 direction;   // away from the wall
    float distance = 0;  // negative: it pulls
};

// The corner nearest to the wall, or deepest in it, decides the push, measured on the side where
// the middle is. There is none if no corner between the wall's ends comes within reach.
static std::optional<Push> PushFrom(const SolidWall& wall, std::span<const Vector3> corners, Vector3 middle) {
    const Vector3 start = OnFloor(wall.start), along = OnFloor(wall.end) - start;
    const float length = along.Length();
    const Vector3 direction = along.Normalized();
    const Vector3 front = Vector3::Cross(Vector3::Up(), direction);  // to the right of the way
    const bool isInFront = Vector3::Dot(middle - start, front) >= 0;
    const Vector3 away = isInFront ? front : -front;
    const float depth = isInFront ? wall.frontDepth : wall.backDepth;
    const float reach = depth + FurnitureSnap::REACH;
    const float middlePlace = Vector3::Dot(middle - start, direction);
    const float middleDistance = Vector3::Dot(middle - start, away);

    float nearest = reach;
    for (const Vector3 corner : corners) {
        const Vector3 way = OnFloor(corner) - start;
        const float place = Vector3::Dot(way, direction), distance = Vector3::Dot(way, away);
        if (place <= 0 || place >= length || distance >= nearest) continue;
        // Such a corner counts only if the straight line from the middle to it cuts the wall
        // between its ends. With the middle at place -3, distance 1, and the corner at place 1,
        // distance -1, the share is 0.5 and the crossing -1, so the wall is passed by.
        if (distance <= -reach) {  // through the wall, or only round its end
            const float share = middleDistance / (middleDistance - distance);
            const float crossing = middlePlace + (place - middlePlace) * share;
            if (crossing < 0 || crossing > length) continue;
        }
        nearest = distance;
    }
    // With a depth of 0.1, a corner at 0.2 gives -0.1 and is pulled in, and one at -0.05 gives
    // 0.15 and is pushed out.
    return nearest < reach ? std::optional(Push{away, depth - nearest}) : std::nullopt;
}

Vector3 FurnitureSnap::ToWalls(std::span<const Vector3> corners, std::span<const SolidWall> walls) {
    Vector3 middle;
    for (const Vector3 corner : corners) middle += OnFloor(corner) / static_cast<float>(corners.size());
    std::vector<Push> pushes;
    for (const SolidWall& wall : walls) {
        if (const auto push = PushFrom(wall, corners, middle)) pushes.push_back(*push);
    }
    // Greatest distance first, so pushes out of walls come before pulls towards them.
    const auto isNearer = [](const Push& a, const Push& b) { return a.distance > b.distance; };
    std::stable_sort(pushes.begin(), pushes.end(), isNearer);
    if (pushes.empty()) return {};

    // Along the first wall to the second.
    const Push& first = pushes.front();
    const Vector3 way = first.direction * first.distance;
    const Vector3 along = Vector3::Cross(Vector3::Up(), first.direction);
    for (const Push& second : pushes) {
        const float turn = Vector3::Dot(along, second.direction);
        if (std::fabs(turn) < SMALLEST_TURN) continue;
        // Sliding along the first wall keeps its distance right while the second's is met. Pushes
        // of 0.1 along x and -0.05 along z give turn -1, a slide of 0.05 along -z, and (0.1, 0,
        // -0.05) in all. The first push skips itself, its turn being 0.
        return way + along * ((second.distance - Vector3::Dot(way, second.direction)) / turn);
    }
    return way;
}

std::optional<Vector3> FurnitureSnap::ToModule(std::span<const Vector3> points,
                                               std::span<const Vector3> others) {
    std::optional<Vector3> shortest;
    for (const Vector3 point : points) {
        for (const Vector3 other : others) {
            const Vector3 way = OnFloor(other - point);
            if (!shortest || way.LengthSquared() < shortest->LengthSquared()) shortest = way;
        }
    }
    return shortest && shortest->Length() < MODULE_REACH ? shortest : std::nullopt;
}

}  // namespace app
