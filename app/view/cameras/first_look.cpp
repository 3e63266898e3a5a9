/*
 * Finds the pose from which a home is first seen from outside: the flattest pitch at which every
 * room that counts shows at least half of its floor. Rooms are reduced to sample places on the
 * floor and boxes of walls. For each pitch, twelve looks around the home are sorted by preference,
 * and the first that passes is taken. If none passes at any pitch, the view from almost straight
 * above is returned untested.
 */
#include "app/view/cameras/first_look.h"

#include <algorithm>
#include <vector>

#include "app/core/utils.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/ui/free_view.h"
#include "app/view/cameras/beside_panels.h"
#include "app/view/cameras/fov_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/view/scenery.h"

namespace app {

using engine::Bounds;
using engine::Quaternion;
using engine::Vector3;

static constexpr float PITCHES[] = {36, 45, 55, 65, 75};  // degrees
static constexpr float STRAIGHT_DOWN = 85;
static constexpr int SIDES = 12;
static constexpr float ASKEW = 15;         // degrees: along a wall, homes look like their plan
static constexpr int PLACES = 5;           // looked at along each side of a room
static constexpr float SMALLEST_ROOM = 4;  // in square metres; into closets people look from above

using Places = std::vector<Vector3>;

namespace {

struct Wall {
    const WallEntity* entity;
    Bounds box;
};

struct Room {
    Places places;
    std::vector<Wall> walls;
    Bounds box;  // of its walls
};

}  // namespace

static Places PlacesOnFloor(const ILocationBehaviour& room) {
    const std::vector<Vector3> corners = room.GetVerticesPositionInSequence();
    Bounds around;
    for (const Vector3 corner : corners) around.Include(corner);
    Places places;
    for (int i = 0; i < PLACES * PLACES; ++i) {
        // The middles of a 5 by 5 grid, at shares of 0.1, 0.3, 0.5, 0.7 and 0.9, so no place lies
        // on the edge of the bounding box. The eighth place, i = 7, has the shares 0.5 and 0.3.
        const Vector3 share{(i % PLACES + 0.5f) / PLACES, 0, (i / PLACES + 0.5f) / PLACES};
        const Vector3 place{around.min.x + around.Size().x * share.x, 0,
                            around.min.z + around.Size().z * share.z};
        if (Utils::InsidePolygon(corners, place)) places.push_back(place);
    }
    return places;
}

static Room See(const Location& location) {
    Room room{PlacesOnFloor(*location.GetLocationBehaviour()), {}, {}};
    for (const WallEntity& wall : location._sceneLocationNode->Walls()) {
        // A wall that is not completed hides nothing and does not enlarge the room's box.
        if (!wall.IsWallCompleted()) continue;
        Bounds box;
        box.Include(wall.m_startVertex->GetPosition());
        box.Include(wall.m_endVertex->GetPosition());
        // The two ends span only the foot of the wall; this raises the box to its full height.
        box.Include(box.min + Vector3::Up() * wall.height);
        room.walls.push_back({&wall, box});
        room.box.Include(box);
    }
    return room;
}

namespace {

// One candidate pose together with the test of what it shows. The eye is computed from the
// rotation, so rotation has to stay declared before eye: members are initialised in the order of
// their declaration.
class Look {
public:
    Look(float pitch, float turn, const Places& wallEnds)
        : rotation(Quaternion::Euler(pitch, turn, 0)),
          eye(Scenery::Instance().m_fovCameraController->NearestPlace(
              rotation, FreeView::Cut() * CameraBaseState::MainLens(), wallEnds)),
          fadesWalls(!OrbitCameraController::LooksOverWalls(rotation, BesidePanels::FreeNow())) {}

    // A place counts as hidden once a single wall covers it. Of 9 places 4 may be hidden, but not
    // 5; a room without places passes.
    bool ShowsHalf(const Places& places, const std::vector<Room>& home, float highestWall) const {
        Bounds sights;
        for (const Vector3 place : places) {
            const Vector3 sight = eye - place;
            sights.Include(place);
            // Above the highest wall nothing can be in the way, so the line of sight is cut there:
            // with the eye 10 metres up and walls of 2.5, a quarter of it remains. An eye no
            // higher than the walls keeps the whole line, which also avoids dividing by zero.
            sights.Include(place + sight * (sight.y > highestWall ? highestWall / sight.y : 1));
        }
        std::vector<bool> isHidden(places.size());
        // In a large home almost all walls are elsewhere.
        for (const Room& room : home) {
            if (!room.box.Intersects(sights)) continue;
            for (const Wall& wall : room.walls) {
                if (wall.box.Intersects(sights)) HideBehind(*wall.entity, places, isHidden);
            }
        }
        return static_cast<size_t>(std::count(isHidden.begin(), isHidden.end(), true)) * 2 <= places.size();
    }

    bool IsTurnedRound() const { return (rotation * Vector3::Forward()).z < 0; }

    Quaternion rotation;
    Vector3 eye;

private:
    void HideBehind(const WallEntity& wall, const Places& places, std::vector<bool>& isHidden) const {
        std::vector<size_t> behind;
        for (size_t i = 0; i < places.size(); ++i) {
            if (!isHidden[i] && WallTransparencyController::Hides(wall, places[i], eye)) behind.push_back(i);
        }
        // A wall that fades from this eye is seen through, so the places behind it stay visible.
        if (behind.empty() || (fadesWalls && WallTransparencyController::FadesFrom(wall, eye))) return;
        for (const size_t place : behind) isHidden[place] = true;
    }

    bool fadesWalls;
};

}  // namespace

CameraPositionAndRotation FindFirstLook() {
    const WorldManager& world = *WorldManager::Instance();
    std::vector<Room> rooms;
    for (const Location& room : world.hierarchyIterator->GetLocations()) rooms.push_back(See(room));
    // The area is that of the box around the walls, so 2 by 2 metres counts and 1.9 by 2 does not.
    // Rooms that do not count are still passed to ShowsHalf, since their walls can hide others.
    const auto counts = [](const Room& room) {
        return room.box.Size().x * room.box.Size().z >= SMALLEST_ROOM;
    };
    float highestWall = 0;
    for (const Room& room : rooms) highestWall = std::max(highestWall, room.box.Size().y);
    const Vector3 middle = world.GetRoomCenter();
    const Places wallEnds = FovCameraController::WallEnds();
    for (const float pitch : PITCHES) {
        std::vector<Look> looks;
        for (int side = 0; side < SIDES; ++side)
            looks.emplace_back(pitch, ASKEW + side * 360.0f / SIDES, wallEnds);
        // What is on the left in the plan should be there, too. From nearer, the home is larger.
        std::stable_sort(looks.begin(), looks.end(), [&](const Look& a, const Look& b) {
            // False sorts before true, so a look that is not turned round wins over a nearer one
            // that is. Distance decides only within each half.
            return std::pair(a.IsTurnedRound(), Vector3::Distance(a.eye, middle)) <
                   std::pair(b.IsTurnedRound(), Vector3::Distance(b.eye, middle));
        });
        // When no room counts, the first look in this order passes at once.
        const auto best = std::find_if(looks.begin(), looks.end(), [&](const Look& look) {
            return std::all_of(rooms.begin(), rooms.end(), [&](const Room& room) {
                return !counts(room) || look.ShowsHalf(room.places, rooms, highestWall);
            });
        });
        if (best != looks.end()) return {best->eye, best->rotation};
    }
    const Look fromAbove(STRAIGHT_DOWN, 0, wallEnds);
    return {fromAbove.eye, fromAbove.rotation};
}

}  // namespace app
