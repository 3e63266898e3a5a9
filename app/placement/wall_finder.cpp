/*
 * Turns a point on the floor or a ray from the camera into a wall, a side of it and a spot on its
 * middle line. The geometry comes from the outlines kept when the finder was made, while whether a
 * wall is hidden or looked through is asked anew each time. InPlan starts from the nearest wall
 * that the SnapController gives; the other searches go through the walls of all rooms. They
 * measure in a wall's own terms: x along it from its start, z in front of its middle, negative
 * behind.
 */
#include "app/placement/wall_finder.h"

#include <algorithm>

#include "app/home/plan/screen_scale.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/view/cameras/wall_transparency_controller.h"

namespace app {

using engine::Vector3;

static constexpr float REACH = 0.5f;  // in the plan, from the pointer to the wall, in metres

// How far beside a wall's face people may still mean the wall itself.
static float PlayOfHand(Vector3 point) {
    // At 0.01 m per unit this gives 0.1 m; zoomed out to 0.04 it would be 0.4, and the limit keeps
    // it at 0.25.
    constexpr float HAND = 10, MOST = 0.25f;  // interface units; metres
    return std::min(HAND * MetresPerUnit(*engine::Camera::Main(), point), MOST);
}

static bool IsVisible(const engine::Ref<WallEntity>& wall) {
    return wall && wall->Owner().IsActive() && !wall->GetWallVisibility().GetIsHideWall();
}

// The corners are relative to the thing's own place. The one that reaches furthest back towards
// the wall decides: with 0.3 m behind the place and a wall 0.1 m thick, the foot is 0.35 m from
// the middle line. Starting at 0 keeps things that lie wholly in front from being pulled into the
// wall.
Vector3 WallSpot::FootFor(std::span<const Vector3> corners) const {
    const Vector3 away = wall->GetWallNormal(isFrontFace);
    float reach = 0;
    for (const Vector3 corner : corners) reach = std::max(reach, -Vector3::Dot(corner, away));
    return Vector3{position.x, 0, position.z} + away * (wall->halfWidth + reach);
}

static bool IsOverFloor(Vector3 point) {
    // Looks down from 1 m, whatever the height of the point, which may lie on the floor itself.
    return FloorEntity::Below({point.x, 1, point.z});
}

bool WallSpot::IsOutdoors() const {
    constexpr float BESIDE = 0.1f;
    // Probes the floor 10 cm beyond the back face. Another room there makes that side an indoor
    // one too.
    return !isFrontFace && !IsOverFloor(position + wall->GetWallNormal(false) * (wall->halfWidth + BESIDE));
}

std::optional<WallSpot> WallFinder::InPlan(Vector3 point, bool isIndoors) const {
    const auto foot = walls.SnapToWall(point, REACH);
    // The outlines are as old as the finder, so the wall may have been hidden or have gone since.
    if (!foot || !IsVisible(home.WallAt(foot->wall))) return {};
    const float beside = home.outlines.Room(foot->wall.room).BesideWall(foot->wall.corner, point).z;
    WallSpot spot{home.WallAt(foot->wall), beside >= 0, foot->position};
    // With a wall 0.1 m thick and a play of 0.1 m, points up to 15 cm behind the middle still
    // count as the inner face. A wall between two rooms keeps the side that was pointed at.
    if (isIndoors && beside > -spot.wall->halfWidth - PlayOfHand(point) && spot.IsOutdoors())
        spot.isFrontFace = true;
    return spot;
}

std::optional<WallSpot> WallFinder::InView(const engine::Ray& ray, const WallEntity* own) const {
    std::optional<WallSpot> nearest;
    float least = engine::INFINITE;
    const auto look = [&](const RoomOutline& room, int i, const engine::Ref<WallEntity>& wall) {
        const WallOutline& faces = room.walls[static_cast<size_t>(i)];
        const float length = Vector3::Distance(room.Start(i), room.End(i));
        // Along the wall, above the floor and in front of the wall's middle.
        Vector3 eye = room.BesideWall(i, ray.origin);
        // Has to come before the eye's height is replaced, as it is the difference of two answers
        // of BesideWall.
        const Vector3 way = room.BesideWall(i, ray.At(1)) - eye;
        eye.y = ray.origin.y;
        // Besides answering, it shortens `least`, so later walls have to be nearer to count. The
        // extra 1% lets a hit exactly on the face pass despite rounding.
        const auto meets = [&](float distance) {
            const Vector3 at = eye + way * distance;
            const bool isOn = distance > 0 && distance < least && at.x >= 0 && at.x <= length && at.y >= 0 &&
                              at.y <= faces.height && std::fabs(at.z) <= wall->halfWidth * 1.01f;
            if (isOn) least = distance;
            return isOn;
        };
        const bool isFront = way.z < 0;
        const float side = isFront ? wall->halfWidth : -wall->halfWidth;
        // The top can't be meant, but it covers what is behind it: the spot found so far goes, and
        // the shorter distance stays.
        if (way.y < 0 && meets((faces.height - eye.y) / way.y)) nearest = {};  // on top of it
        // `meets` comes last, so a ray along the wall never divides by zero and a missing face
        // doesn't shorten `least`. From 2 m in front, with `way.z` -0.5 and half a thickness of
        // 0.05, the distance is (0.05 - 2) / -0.5 = 3.9.
        if (way.z == 0 || !(isFront ? faces.hasFront : faces.hasBack) || !meets((side - eye.z) / way.z))
            return;
        const Vector3 at = eye + way * least;
        const Vector3 foot = room.Start(i) + room.Direction(i) * at.x;
        nearest = WallSpot{wall, isFront, {foot.x, at.y, foot.z}};
    };
    for (int number = 0; number < home.outlines.Count(); ++number) {
        const RoomOutline& room = home.outlines.Room(number);
        for (int i = 0; i < room.Count(); ++i) {
            const auto& wall = home.WallAt({number, i});
            if (!IsVisible(wall)) continue;
            if (wall == own || !wall->GetWallVisibility().m_isWallTransparent) look(room, i, wall);
        }
    }
    return nearest;
}

std::optional<Vector3> WallFinder::FootIndoors(Vector3 place, std::span<const Vector3> corners) const {
    // What already stands on a floor needs no help.
    if (IsOverFloor(place)) return {};
    const engine::Camera& camera = *engine::Camera::Main();
    const float play = PlayOfHand(place);
    std::optional<Vector3> foot;
    float least = engine::INFINITE;
    for (int number = 0; number < home.outlines.Count(); ++number) {
        const RoomOutline& room = home.outlines.Room(number);
        for (int i = 0; i < room.Count(); ++i) {
            const auto& wall = home.WallAt({number, i});
            const Vector3 beside = room.BesideWall(i, place);
            // In front of the wall is its room's side; just the walls that have the point behind
            // them are of interest.
            if (!IsVisible(wall) || beside.z > 0) continue;
            const Vector3 start = room.Start(i), way = room.Direction(i);
            const float length = Vector3::Distance(start, room.End(i));
            float half = 0;
            for (const Vector3 corner : corners) half = std::max(half, Vector3::Dot(corner, way));
            // Leaves room for half the thing and for the wall that crosses at the corner: 0.5 +
            // 0.05 lets it go from 0.55 to 3.45 on a wall of 4 m. The limit of half the length
            // keeps the clamp's bounds in order; a short wall gets its middle.
            const float end = std::min(half + wall->halfWidth, length / 2);
            const Vector3 line = start + way * std::clamp(beside.x, end, length - end);
            // From the outer face, so it is negative within the wall.
            const float distance = DistanceToWall(place, start, room.End(i)) - wall->halfWidth;
            const bool isOnWall = !camera.IsOrthographic() && wall->GetWallVisibility().m_isWallTransparent &&
                                  WallTransparencyController::Hides(*wall, place, camera.Pose().Position());
            // The hand's play doesn't limit a wall that the place is seen through, but a nearer
            // wall still wins.
            if (distance >= least || (distance > play && !isOnWall)) continue;
            least = distance;
            foot = WallSpot{wall, true, line}.FootFor(corners);
        }
    }
    return foot;
}

std::vector<WallSpot> WallFinder::Around(Vector3 point, float space) const {
    constexpr float PLAY = 0.01f;
    std::vector<WallSpot> spots;
    for (int number = 0; number < home.outlines.Count(); ++number) {
        const RoomOutline& room = home.outlines.Room(number);
        for (int i = 0; i < room.Count(); ++i) {
            const auto& wall = home.WallAt({number, i});
            if (!IsVisible(wall) || wall->GetWallVisibility().m_isWallTransparent) continue;
            const WallOutline& faces = room.walls[static_cast<size_t>(i)];
            const Vector3 beside = room.BesideWall(i, point);
            const float length = Vector3::Distance(room.Start(i), room.End(i));
            // The spare centimetre keeps something of just this size from touching the next wall.
            const float end = std::min(space + wall->halfWidth + PLAY, length / 2);
            const float along = std::clamp(beside.x, end, length - end);
            WallSpot spot{wall, beside.z >= 0, room.Start(i) + room.Direction(i) * along};
            // Turned inwards before the faces are checked, so the check is about the side that is
            // handed out.
            if (spot.IsOutdoors()) spot.isFrontFace = true;
            if (spot.isFrontFace ? faces.hasFront : faces.hasBack) spots.push_back(spot);
        }
    }
    const auto distance = [&](const WallSpot& spot) {
        // Compared at the point's own height, so heights don't count. The sort is stable: equally
        // near walls stay in the order of rooms and corners.
        return Vector3::Distance({spot.position.x, point.y, spot.position.z}, point);
    };
    std::stable_sort(spots.begin(), spots.end(),
                     [&](const WallSpot& a, const WallSpot& b) { return distance(a) < distance(b); });
    return spots;
}

}  // namespace app
