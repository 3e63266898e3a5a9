/*
 * Finds where a new room can join a home. The corners of its outline are laid on those of the
 * home's rooms, and the shifts that aren't plainly taken are scored by how compact the home stays,
 * how much wall is shared and which openings suffer. They are then checked from the lowest score
 * up; the first one that passes is returned, or else a shift to a place beside the home. The plan
 * is taken by value, so the trial room is added to a copy.
 */
#include "app/placement/room_fitting.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "app/core/utils.h"
#include "app/placement/movement_validation.h"

namespace app {

using engine::Vector3;

namespace {

constexpr float ON_WALL = 0.01f;           // metres between the middles of walls that are one
constexpr float LEAST_SHARED = 1;          // metres, for a door
constexpr float DEEP = 0.3f;               // metres from all walls
constexpr float RIGHT_BEFORE = 0.3f;       // metres from an opening
constexpr float OPENING = 5, APART = 100;  // as bad as reaching so many metres farther

// Of a wall, the length that lies on one of the room's.
float SharedLength(Vector3 start, Vector3 end, const RoomOutline& room) {
    float shared = 0;
    for (int wall = 0; wall < room.Count(); ++wall) {
        const Vector3 from = room.BesideWall(wall, start);
        if (std::fabs(from.z) > ON_WALL) continue;
        const Vector3 to = room.BesideWall(wall, end);
        if (std::fabs(to.z) > ON_WALL) continue;
        const float length = Vector3::Distance(room.Start(wall), room.End(wall));
        // Both ends lie on the wall's line by now, so only the overlap along it is left. A wall
        // from 1 to 5 beside one that is 4 long shares min(5, 4) - max(1, 0) = 3, and stretches
        // that don't meet give 0. Walls of neighbouring rooms run in opposite directions, so
        // either end may be the smaller one.
        shared +=
            std::max(0.0f, std::min(std::max(from.x, to.x), length) - std::max(std::min(from.x, to.x), 0.0f));
    }
    return shared;
}

// A window that looks into the added room, or an opening with one of its walls right before it.
bool Covers(const RoomOutline& added, const RoomOutline& room, const WallObjectOutline& object) {
    if (!OpensWall(object.type)) return false;
    const Vector3 place = room.PlaceOf(object), aside = room.Direction(object.wall) * ON_WALL;
    // Two centimetres around the object's middle tell whether it lies on a wall in common. There
    // only a window counts as covered.
    if (SharedLength(place - aside, place + aside, added) > 0) return object.type == WallAssetTypes::ventana;
    for (int wall = 0; wall < added.Count(); ++wall) {
        // On no common wall, but close to one: with 12 cm between the two walls, a door counts as
        // covered.
        if (DistanceToWall(place, added.Start(wall), added.End(wall)) < RIGHT_BEFORE) return true;
    }
    return false;
}

int CoveredOpenings(const RoomOutline& added, const RoomOutline& room) {
    return static_cast<int>(std::count_if(room.objects.begin(), room.objects.end(),
                                          [&](const auto& object) { return Covers(added, room, object); }));
}

engine::Bounds BoundsOf(const FloorPlan& home) {
    engine::Bounds all;
    for (int room = 0; room < home.Count(); ++room) all.Include(home.Room(room).Bounds());
    return all;
}

using Rooms = std::vector<const RoomOutline*>;

Rooms RoomsIn(const engine::Bounds& area, const FloorPlan& home) {
    Rooms rooms;
    for (int room = 0; room < home.Count(); ++room) {
        if (area.Intersects(home.Room(room).Bounds())) rooms.push_back(&home.Room(room));
    }
    return rooms;
}

engine::Bounds Grown(const engine::Bounds& box, Vector3 margin) {
    return {box.min - margin, box.max + margin};
}

// Lower is better, in metres: the diagonal of the home with the room added, less half the shared
// length, plus 5 for each covered opening and 100 when less than a metre is shared. A home of
// 11.12 by 4 m with 4 m shared scores 11.82 - 2 = 9.82. One covered door makes that 14.82, so a
// place that scores 12.2 is then tried first.
float Badness(const Rooms& around, engine::Bounds all, const RoomOutline& added) {
    all.Include(added.Bounds());
    const engine::Bounds reach = Grown(added.Bounds(), Vector3::One() * RIGHT_BEFORE);
    float shared = 0, bad = 0;
    for (const RoomOutline* room : around) {
        // A room farther off than 0.3 m can neither share a wall nor have an opening covered.
        if (!reach.Intersects(room->Bounds())) continue;
        for (int wall = 0; wall < added.Count(); ++wall)
            shared += SharedLength(added.Start(wall), added.End(wall), *room);
        bad += OPENING * static_cast<float>(CoveredOpenings(added, *room));
    }
    if (shared < LEAST_SHARED) bad += APART;
    return bad + all.Size().Length() - shared / 2;
}

std::vector<Vector3> Moved(std::vector<Vector3> corners, Vector3 way) {
    for (Vector3& corner : corners) corner += way;
    return corners;
}

bool IsInsideAnother(const FloorPlan& home, int room) {
    for (int other = 0; other < home.Count(); ++other) {
        // The inner corners lie half a wall's width within the outline, so merely having a wall in
        // common doesn't put them into the neighbour.
        if (other != room &&
            Utils::GroupVerticesInsidePolygon(home.Room(other).Corners(), home.Room(room).InnerCorners()))
            return true;
    }
    return false;
}

// A place well within the room: where another one has it, they can't stand side by side.
std::optional<Vector3> HeartOf(const RoomOutline& room) {
    // The middle between two corners is tried for every pair, and the one farthest from its
    // nearest wall wins, if that is more than 0.3 m. In a room of 3 by 4 m the diagonals give 1.5
    // m, while the middle of a wall gives 0 and drops out. A very narrow room has no heart.
    std::optional<Vector3> heart;
    float farthest = DEEP;
    for (int one = 0; one < room.Count(); ++one) {
        for (int other = one + 1; other < room.Count(); ++other) {
            const Vector3 middle = (room.Start(one) + room.Start(other)) / 2;
            if (!Utils::InsidePolygon(room.Corners(), middle)) continue;
            float distance = engine::INFINITE;
            for (int wall = 0; wall < room.Count(); ++wall)
                distance = std::min(distance, DistanceToWall(middle, room.Start(wall), room.End(wall)));
            if (distance <= farthest) continue;
            farthest = distance;
            heart = middle;
        }
    }
    return heart;
}

// To the right of everything, where there is always room.
Vector3 WayAside(const FloorPlan& home, const RoomOutline& added) {
    Vector3 end;
    for (int room = 0; room < home.Count(); ++room) {
        const engine::Bounds& area = home.Room(room).Bounds();
        // The first room counts wherever it lies; otherwise a home wholly at negative x would
        // never replace the starting point.
        if (room == 0 || area.max.x > end.x) end = {area.max.x, 0, area.min.z};
    }
    return Vector3{end.x - added.Bounds().min.x, 0, end.z - added.Bounds().min.z};
}

}  // namespace

bool FitsIntoHome(FloorPlan home, const std::vector<Vector3>& outline) {
    return MovementValidation::NewRoom(home, home.Add(RoomOutline(outline))).empty();
}

// Its corners are tried on all of the home's, the best places first.
Vector3 WayToHome(FloorPlan home, const std::vector<Vector3>& outline) {
    const RoomOutline wanted(outline);
    // This and the home's bounds have to be taken before the new room is added to the plan, or
    // they would include it.
    const Vector3 aside = WayAside(home, wanted),
                  reach = wanted.Bounds().Size() + Vector3::One() * RIGHT_BEFORE;
    const engine::Bounds all = BoundsOf(home);
    const std::optional<Vector3> heart = HeartOf(wanted);
    std::vector<std::pair<float, Vector3>> ways;
    for (int room = 0; room < home.Count(); ++room) {
        for (const Vector3 corner : home.Room(room).Corners()) {
            // With one of its corners here, the room reaches no farther than its own size, so
            // these are the rooms that it can touch or come close to.
            const Rooms around = RoomsIn(Grown({corner, corner}, reach), home);
            for (const Vector3 own : outline) {
                const Vector3 way{corner.x - own.x, 0, corner.z - own.z};
                // Spares overlapping places the scoring and the full check. Without a heart
                // nothing is dropped here, and the checks at the end decide alone.
                const bool isTaken =
                    heart && std::any_of(around.begin(), around.end(), [&](const auto* other) {
                        return Utils::InsidePolygon(other->Corners(), *heart + way);
                    });
                if (isTaken) continue;
                ways.emplace_back(Badness(around, all, RoomOutline(Moved(outline, way))), way);
            }
        }
    }
    // Stable, so that among equal scores the order of the home's rooms and corners decides.
    std::stable_sort(ways.begin(), ways.end(),
                     [](const auto& one, const auto& other) { return one.first < other.first; });
    const int added = home.Add(RoomOutline(outline));
    for (const auto& [badness, way] : ways) {
        // Starts from the original outline each time, as the shifts are measured from there and
        // must not add up.
        home.Reshape(added, Moved(outline, way));
        if (!IsInsideAnother(home, added) && MovementValidation::NewRoom(home, added).empty()) return way;
    }
    return aside;
}

}  // namespace app
