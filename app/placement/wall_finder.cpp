#include "app/placement/wall_finder.h"

#include <algorithm>

#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

using engine::Vector3;

static constexpr float REACH = 0.5f;  // from the pointer to the wall in the plan, in metres

static bool IsVisible(const engine::Ref<WallEntity>& wall) {
    return wall && wall->Owner().IsActive() && !wall->GetWallVisibility().GetIsHideWall();
}

Vector3 WallSpot::FootFor(std::span<const Vector3> corners) const {
    const Vector3 away = wall->GetWallNormal(isFrontFace);
    float reach = 0;
    for (const Vector3 corner : corners) reach = std::max(reach, -Vector3::Dot(corner, away));
    return Vector3{position.x, 0, position.z} + away * (wall->halfWidth + reach);
}

std::optional<WallSpot> WallFinder::InPlan(Vector3 point) const {
    const auto foot = walls.SnapToWall(point, REACH);
    if (!foot || !IsVisible(home.WallAt(foot->wall))) return {};
    const RoomOutline& room = home.outlines.Room(foot->wall.room);
    return WallSpot{home.WallAt(foot->wall), room.BesideWall(foot->wall.corner, point).z >= 0,
                    foot->position};
}

std::optional<WallSpot> WallFinder::InView(const engine::Ray& ray, const WallEntity* own) const {
    std::optional<WallSpot> nearest;
    float least = engine::INFINITE;
    const auto look = [&](const RoomOutline& room, int i, const engine::Ref<WallEntity>& wall) {
        const WallOutline& faces = room.walls[static_cast<size_t>(i)];
        const float length = Vector3::Distance(room.Start(i), room.End(i));
        // Along the wall, above the floor and in front of the wall's middle.
        Vector3 eye = room.BesideWall(i, ray.origin);
        const Vector3 way = room.BesideWall(i, ray.At(1)) - eye;
        eye.y = ray.origin.y;
        const auto meets = [&](float distance) {
            const Vector3 at = eye + way * distance;
            const bool isOn = distance > 0 && distance < least && at.x >= 0 && at.x <= length && at.y >= 0 &&
                              at.y <= faces.height && std::fabs(at.z) <= wall->halfWidth * 1.01f;
            if (isOn) least = distance;
            return isOn;
        };
        const bool isFront = way.z < 0;
        const float side = isFront ? wall->halfWidth : -wall->halfWidth;
        if (way.y < 0 && meets((faces.height - eye.y) / way.y)) nearest = {};  // on top of it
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
            const bool isFront = beside.z >= 0;
            if (!(isFront ? faces.hasFront : faces.hasBack)) continue;
            const float length = Vector3::Distance(room.Start(i), room.End(i));
            const float end = std::min(space + wall->halfWidth + PLAY, length / 2);
            const float along = std::clamp(beside.x, end, length - end);
            spots.push_back({wall, isFront, room.Start(i) + room.Direction(i) * along});
        }
    }
    const auto distance = [&](const WallSpot& spot) {
        return Vector3::Distance({spot.position.x, point.y, spot.position.z}, point);
    };
    std::stable_sort(spots.begin(), spots.end(),
                     [&](const WallSpot& a, const WallSpot& b) { return distance(a) < distance(b); });
    return spots;
}

}  // namespace app
