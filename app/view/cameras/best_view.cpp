/*
 * Tries a grid of standing places over the floor of a room, each with a ring of directions, and
 * returns the pose that rates highest, or nothing when no place passes the tests. RoomToLookAt
 * first gathers the furniture boxes and window centres, so that up to 49 places with 16 directions
 * each can be rated without going through the room's objects again. The distance to walls and the
 * things close beside the eye come from rays cast during the rating.
 */
#include "app/view/cameras/best_view.h"

#include <algorithm>

#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/view/cameras/walking_room.h"
#include "app/view/light/window_lights.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Bounds;
using engine::Quaternion;
using engine::Vector3;

static constexpr int PLACES = 7;       // tried along each side of a room
static constexpr int WAYS = 16;        // tried from each of them
static constexpr float SAME = 0.001f;  // as good: in another order, furniture adds up a little differently
static constexpr float LENS = 60;      // degrees
static constexpr float SIDES[] = {-36, 36};  // degrees from the middle of the picture
static constexpr float DOWN = 0.14f;         // metres a metre: a little more floor than ceiling
static constexpr float ELBOW_ROOM = 0.5f;    // metres to what stands around
static constexpr float CLOSE = 1.5f;         // metres to what is tall
static constexpr float LONG_VIEW = 7;        // metres: farther is no better
static constexpr float RUG = 0.1f;           // metres: what is as low can be stood on

namespace {

class RoomToLookAt {
public:
    explicit RoomToLookAt(const Location& room) {
        for (ObjectEntity& object : room._sceneLocationNode->AllTypesOfFloorObjects()) {
            const Bounds bounds = object.GetRendererBounds();
            // Lower things neither keep the eye away nor count as something to see.
            if (bounds.Size().y > RUG) furniture.push_back(bounds);
        }
        for (const auto& wall : room.GetLocationGraph().GetWallsInSequence()) {
            for (const auto& object : wall->GetWallAssets().m_InWallObjectsAttached) {
                if (object && WindowLights::HasGlass(*object))
                    windows.push_back(object->GetRendererBounds().Center());
            }
        }
    }

    bool IsFree(Vector3 eye) const {
        // Height plays no part here. With a box from x = 2 to x = 3, an eye between 1.5 and 3.5 is
        // refused, unless its z is clear of the box by the same margin.
        return std::none_of(furniture.begin(), furniture.end(), [&](const Bounds& one) {
            return eye.x > one.min.x - ELBOW_ROOM && eye.x < one.max.x + ELBOW_ROOM &&
                   eye.z > one.min.z - ELBOW_ROOM && eye.z < one.max.z + ELBOW_ROOM;
        });
    }

    // How good the picture is, from 0 on.
    float Rate(Vector3 eye, Vector3 way) const {
        // A cone of 30 degrees around the middle of the picture. Only the centre of a thing is
        // tested, and whatever stands in between is not considered.
        const auto isSeen = [&](Vector3 place) { return Vector3::Angle(way, place - eye) < LENS / 2; };
        // Starting above zero keeps the division defined in a room without furniture, where the
        // share seen is then 0.
        float all = 0.01f, seen = 0;
        for (const Bounds& one : furniture) {
            const float size = one.Size().Length();
            all += size;
            if (isSeen(one.Center())) seen += size;
        }
        const bool seesLight = std::any_of(windows.begin(), windows.end(), isSeen);
        // Without a wall in reach the depth is full. A wall at 3.5 metres gives 0.5, which adds
        // 0.75 to the rating.
        const auto wall = engine::Physics::Raycast({eye, way}, LONG_VIEW, engine::Layers::Mask({"WallFace"}));
        const float depth = wall ? wall->distance / LONG_VIEW : 1;
        return 2 * seen / all + (seesLight ? 0.7f : 0) + 1.5f * depth -
               (IsBesideCupboard(eye, way) ? 0.5f : 0);
    }

private:
    // Which would fill a part of the picture.
    static bool IsBesideCupboard(Vector3 eye, Vector3 way) {
        // Both rays run just outside the 30 degrees of the cone. They sink only about 0.2 metres
        // on their way, so what ends lower than that below the eye is not hit.
        return std::any_of(std::begin(SIDES), std::end(SIDES), [&](float side) {
            const Vector3 ray = Quaternion::Euler(0, side, 0) * way;
            return engine::Physics::Raycast({eye, ray}, CLOSE, engine::Layers::Mask({"Asset"})).has_value();
        });
    }

    std::vector<Bounds> furniture;
    std::vector<Vector3> windows;
};

}  // namespace

std::optional<CameraPositionAndRotation> FindBestView(const Location& room, float eyeHeight) {
    const RoomToLookAt scene(room);
    const Bounds floor = room.GetFloorColliderBounds();
    // The outermost places keep the elbow room from the edges: a side of 4 metres gets places from
    // 0.5 to 3.5, half a metre apart.
    const Vector3 start = floor.min + Vector3::One() * ELBOW_ROOM,
                  step = (floor.Size() - Vector3::One() * (2 * ELBOW_ROOM)) / (PLACES - 1);
    std::optional<CameraPositionAndRotation> best;
    float most = 0;
    for (int place = 0; place < PLACES * PLACES; ++place) {
        const Vector3 eye{start.x + step.x * static_cast<float>(place % PLACES), eyeHeight,
                          start.z + step.z * static_cast<float>(place / PLACES)};
        // The grid covers the bounding box, so in an L-shaped room some places lie over another
        // room's floor or over none.
        const FloorEntity* below = FloorEntity::Below(eye);
        if (!below || below != &room.GetFloor() || !scene.IsFree(eye) || !WalkingRoom::CanStand(eye))
            continue;
        for (int turn = 0; turn < WAYS; ++turn) {
            const Vector3 way = Quaternion::Euler(0, 360.0f * static_cast<float>(turn) / WAYS, 0) *
                                Vector3{0, -DOWN, 1}.Normalized();
            const float rating = scene.Rate(eye, way);
            // The first of nearly equal views stays: after 2.0, a rating of 2.0005 changes
            // nothing.
            if (rating <= most + SAME) continue;
            most = rating;
            best = {eye, Quaternion::LookRotation(way)};
        }
    }
    return best;
}

}  // namespace app
