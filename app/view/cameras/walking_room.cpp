/*
 * Answers two questions with physics queries: whether somebody can stand at an eye position, and
 * whether a step from there is free. Both use only x and z of the eye and put their own heights in
 * place of its y. FindPlace builds on CanStand: it keeps a wanted view that passes, and otherwise
 * goes through the home's rooms from the most to the least promising until one offers a view.
 * Nothing is kept between calls, so each answer reflects the colliders present at that moment.
 */
#include "app/view/cameras/walking_room.h"

#include <algorithm>
#include <array>

#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "app/home/world_manager.h"
#include "app/view/cameras/best_view.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Layers;
using engine::Physics;
using engine::Vector3;

// In metres.
static constexpr float ABOVE_ALL = 10;
static constexpr float BODY = 0.1f;           // the room that somebody who stands needs
static constexpr float HIP = 0.5f;            // the height that tells what is in the way
static constexpr float ARM = 0.5f;            // nobody gets nearer to what stops him
static constexpr float DOORWAY = 0.05f;       // as near to a door, people stand in it
static constexpr float BEHIND_WALKER = 0.4f;  // furniture as near to a wall leaves no way behind it
static constexpr float BEHIND_DROP = 0.5f;

// The buffer takes at most ten colliders and the first one found is returned, which need not be
// the nearest. It answers whether something is there rather than what is closest.
static engine::Collider* Near(Vector3 center, float radius, const char* layer) {
    std::array<engine::Collider*, 10> buffer;
    const auto found = Physics::OverlapSphere(center, radius, buffer, Layers::Mask({layer}));
    return found.empty() ? nullptr : found.front();
}

static const WallObjectEntity* Door(const engine::SceneObject& object) {
    const auto* entity = object.GetAbove<WallObjectEntity>();
    return entity && entity->m_wallAssetTypeSelected == WallAssetTypes::puerta ? entity : nullptr;
}

// A ray may hit any part of a piece of furniture, so distances to walls are measured from the
// whole piece's position, and from the part's own only when no ObjectEntity is above it.
static Vector3 PlaceOf(const engine::SceneObject& part) {
    const auto* furniture = part.GetAbove<ObjectEntity>();
    return furniture ? furniture->Pose().Position() : part.pose.Position();
}

// --- Going ---

static bool LetsPass(const engine::SceneObject& object, Vector3 hip) {
    const std::string& layer = Layers::Name(object.Layer());
    if (layer == "Asset") return !Near(PlaceOf(object), BEHIND_WALKER, "Wall");
    if (layer == "WallAsset") {
        // A door lets people through only if its wall has a room at the back face; one without
        // such a room stops them like a window.
        const auto* door = Door(object);
        return door && door->m_attachedWall && door->m_attachedWall->GetWallFaces().GetBackFaceRoom();
    }
    const auto* wall = object.GetAbove<WallEntity>();
    if (wall && wall->GetWallVisibility().GetIsHideWall()) return true;
    // Somebody already standing in a doorway would hit the wall's faces beside him, so a door
    // within 5 cm of the hip opens the wall too.
    const engine::Collider* around = Near(hip, DOORWAY, "WallAsset");
    return around && Door(around->Owner());
}

bool WalkingRoom::CanGo(Vector3 eye, Vector3 direction) {
    const Vector3 hip{eye.x, HIP, eye.z};
    // Looking up or down must not shorten the step, so the height is dropped before normalizing.
    const Vector3 way = Vector3{direction.x, 0, direction.z}.Normalized();
    const auto hit = Physics::Raycast({hip, way}, ARM, Layers::Mask({"WallFace", "Asset", "WallAsset"}));
    return !hit || LetsPass(*hit->object, hip);
}

// --- Standing ---

bool WalkingRoom::CanStand(Vector3 eye) {
    const Vector3 above{eye.x, ABOVE_ALL, eye.z};
    // The ray for the floor starts at 10 m, so the eye's own height can't put it below the floor.
    if (!FloorEntity::Below(above) || Near(eye, BODY, "WallFace")) return false;
    const auto furniture =
        Physics::Raycast({above, Vector3::Down()}, engine::INFINITE, Layers::Mask({"Asset"}));
    return !furniture || !Near(PlaceOf(*furniture->object), BEHIND_DROP, "WallFace");
}

static CameraPositionAndRotation Before(const WallEntity& wall, float height) {
    const Vector3 normal = wall.GetFaceNormal(true);
    // The place lies 0.125 m off the face, just more than the 0.1 m that CanStand keeps clear of
    // wall faces, so the wall looked away from doesn't rule it out by itself.
    const Vector3 place = wall.facesCenterPoints[0] + normal * (BODY * 1.25f);
    return {{place.x, height, place.z}, engine::Quaternion::LookRotation(normal)};
}

std::optional<CameraPositionAndRotation> WalkingRoom::FindPlace(const CameraPositionAndRotation& wanted) {
    if (CanStand(wanted.position)) return wanted;
    const auto& home = *WorldManager::Instance()->hierarchyIterator;
    // Where there is most to see: in a large one that is furnished, without others inside it.
    std::vector<std::pair<std::tuple<bool, size_t, float>, Location*>> rooms;
    for (Location& room : home.GetLocations()) {
        const bool isEmpty = room._sceneLocationNode->AllTypesOfFloorObjects().Count() == 0;
        // Tuples compare from left to right and false sorts before true: furnished rooms lead,
        // then those with fewer rooms inside, then larger ones through the negated area. A
        // furnished room of 12 m² thus precedes an empty one of 40 m².
        rooms.push_back({{isEmpty, home.GetNestedLocations(room).size(), -room.Area}, &room});
    }
    // Only the rank is compared, never the pointers, and rooms of equal rank stay in the home's
    // order.
    std::stable_sort(rooms.begin(), rooms.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (const auto& [rank, room] : rooms) {
        // The best view of a room goes before the places at its walls, and all of these are tried
        // before the next room gets its turn.
        if (const auto view = FindBestView(*room, wanted.position.y)) return view;
        for (const auto& wall : room->GetLocationGraph().GetWallsInSequence()) {
            const CameraPositionAndRotation before = Before(*wall, wanted.position.y);
            if (CanStand(before.position)) return before;
        }
    }
    // Reached when there are no rooms or none has a place, so callers must expect an empty result.
    return {};
}

}  // namespace app
