#include "app/commands/moving/building_state.h"

#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/home/world_manager.h"

namespace app {

using engine::Ref;

// --- Looking ---

BuildingState::BuildingState(const engine::Bounds& area) : area(area) {
    const SceneHierarchyIterator& scene = *WorldManager::Instance()->hierarchyIterator;
    for (Location& room : scene.GetLocations()) {
        if (area.Intersects(BuildingSite::Footprint(room))) rooms.push_back(Describe(room));
    }
    outdoors = scene.GetAllFloorAssetsWithoutLocation().ToList();
}

// Walls back to back with the one that a door belongs to know it, too.
template <class T>
static std::vector<Ref<T>> OwnOnes(std::vector<Ref<T>> objects, const WallEntity& wall) {
    std::erase_if(objects, [&](const Ref<T>& one) { return !one || one->m_attachedWall != &wall; });
    return objects;
}

BuildingState::Wall BuildingState::Describe(WallEntity& wall) {
    const WallAssets& assets = wall.GetWallAssets();
    return {wall, WallTypeController::GetWallType(wall), wall.GetWallVisibility().GetIsHideWall(),
            OwnOnes(assets.m_InWallObjectsAttached, wall), OwnOnes(assets.m_WallObjectsAttached, wall)};
}

BuildingState::Room BuildingState::Describe(Location& room) {
    Room state{room, room.GetContainer(), LocationState(room), {}, {}, {}};
    for (const auto& wall : room.GetLocationGraph().GetWallsInSequence())
        state.walls.push_back(Describe(*wall));
    const auto add = [&](PlacedThing thing) { state.places.emplace_back(thing, thing.Get()); };
    state.onFloor = room.GetLocationBehaviour()->GetAllFloorObjects();
    for (const auto& object : state.onFloor) add(PlacedThing(*object));
    for (const auto& object : room.GetLocationBehaviour()->GetAllWallObjects()) add(PlacedThing(*object));
    for (const auto& record : room._sceneLocationNode->GetUnbuilt()) add(PlacedThing(record));
    return state;
}

const BuildingState::Room* BuildingState::Find(const Ref<Location>& room) const {
    const auto found =
        std::find_if(rooms.begin(), rooms.end(), [&](const Room& one) { return one.room == room; });
    return found == rooms.end() ? nullptr : &*found;
}

// --- Bringing it back ---

void BuildingState::RestoreWall(const Wall& state) {
    WallEntity& wall = *state.wall;
    WallTypeController::SetWallType(state.type, wall);
    WallVisibility& visibility = wall.GetWallVisibility();
    if (visibility.GetIsHideWall() != state.isHidden)
        state.isHidden ? visibility.SetHideWall() : visibility.SetShowWall();
    wall.GetWallAssets().m_InWallObjectsAttached = state.inWall;
    wall.GetWallAssets().m_WallObjectsAttached = state.onWall;
    for (const auto& object : wall.GetWallAssets().GetAllAttachedWallObjects()) {
        const bool isOfOtherRoom =
            object->m_attachedWall->GetLocationBehaviour() != wall.GetLocationBehaviour();
        object->AttachTo(wall);
        if (isOfOtherRoom) object->RelocateNode();
    }
}

void BuildingState::Restore(BuildingSite site) const {
    const BuildingState now(area);
    BuildingSite::Rooms changed;
    for (const Room& state : rooms) {
        const Room* current = now.Find(state.room);
        if (current && !(*current == state) && !Contains(site.GetRooms(), state.room))
            changed.push_back(state.room);
    }
    site.TakeApart(changed);
    for (const auto& room : site.GetRooms()) {
        const Room& state = *Find(room);
        for (const auto& [thing, place] : state.places) thing.Put(place);
        // They are hung up again when all walls are there.
        for (const auto& wall : room->GetLocationGraph().WallList) {
            wall->GetWallAssets().m_InWallObjectsAttached.clear();
            wall->GetWallAssets().m_WallObjectsAttached.clear();
        }
        state.outline.RollBackState(*room, true);
        for (const Wall& wall : state.walls) RestoreWall(wall);
    }
    site.PutTogether();
    RestoreObjects(now);
}

void BuildingState::RestoreObjects(const BuildingState& now) const {
    for (const Room& state : rooms) {
        const Room* current = now.Find(state.room);
        if (!current || current->onFloor == state.onFloor) continue;
        for (const auto& object : state.onFloor) {
            if (object) state.room->GetLocationBehaviour()->AddObject3dNode(object->GetEntityNode());
        }
    }
    if (now.outdoors == outdoors) return;
    for (const auto& object : outdoors) {
        if (object) SceneHierarchyBuilder::Instance().AddObject3DNode(object->GetEntityNode());
    }
}

// --- Letting go ---

void BuildingState::Forget(const BuildingState& other) const {
    for (const Room& state : rooms) {
        const Room* kept = other.Find(state.room);
        if (!kept) continue;
        const auto [walls, corners] = state.outline.Beyond(kept->outline);
        for (const auto& wall : walls) {
            if (wall) wall->DestroyMe();
        }
        for (const auto& corner : corners) {
            if (corner) corner->DestroyMe();  // it may have gone with its last wall
        }
    }
}

}  // namespace app
