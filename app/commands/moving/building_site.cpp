#include "app/commands/moving/building_site.h"

#include "app/home/joining/merge_pass.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/object_entity.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/home/world_manager.h"

namespace app {

using Rooms = BuildingSite::Rooms;

static const SceneHierarchyIterator& Scene() {
    return *WorldManager::Instance()->hierarchyIterator;
}

// Joining a room joins those inside it, too.
static Rooms Outermost(const Rooms& rooms) {
    Rooms outermost;
    for (const auto& room : rooms) {
        const auto isAround = [&](const auto& other) { return room->IsInside(*other); };
        if (std::none_of(rooms.begin(), rooms.end(), isAround)) outermost.push_back(room);
    }
    return outermost;
}

void BuildingSite::TakeApart(const Rooms& more) {
    MergePass::Instance().Run([&] {
        for (const auto& room : more) {
            AddOnce(rooms, room);
            const auto walls = room->GetLocationGraph().WallList;
            for (const auto& wall : walls) {
                for (const auto& peer : WallMergedEntityComponent::GetMergedWalls(*wall))
                    AddOnce(neighbours, peer->GetLocationBehaviour()->GetLocation());
                // Doors mustn't leave holes in the walls of neighbours.
                WallMergedEntityComponent::RemoveInWallAssetsFromMerged(*wall);
            }
        }
        for (const auto& room : Outermost(more))
            room->GetEntityComponent<MergedEntityComponent>()->UnmergeEntities();
    });
    std::erase_if(neighbours, [&](const auto& room) { return Contains(rooms, room); });
}

static void GiveShape(Location& room) {
    for (const auto& wall : room.GetLocationGraph().WallList) {
        wall->ReBuildWall();
        wall->GetWallVisibility().ShowWall();
    }
    room.GetLocationBehaviour()->ReBuild();
    room.GetLocationBehaviour()->RecalculateWallUI();
}

static void KeepOrder(const Rooms& order) {
    if (Scene().GetLocations().ToList() == order) return;
    for (const auto& room : order) {
        const auto& node = room->_sceneLocationNode;
        if (const Location* container = room->GetContainer()) {
            container->GetLocationBehaviour()->AddNestedLocationNode(node);
            node->AddParentLocationNode(container->_sceneLocationNode);
        } else {
            SceneHierarchyBuilder::Instance().AddLocationNode(node);
        }
    }
}

engine::Bounds BuildingSite::Footprint(const Location& room) {
    engine::Bounds floor = room.GetFloorColliderBounds();
    floor.min.y = -engine::INFINITE;
    floor.max.y = engine::INFINITE;
    return floor;
}

// Those that were or may be inside one of the changed rooms, and these themselves.
static bool MayHaveMoved(const Location& room, const Rooms& changed) {
    const engine::Vector3 center = room.GetLocationBehaviour()->GetLocationCenter();
    return std::any_of(changed.begin(), changed.end(), [&](const auto& other) {
        return other == &room || other == room.GetContainer() ||
               BuildingSite::Footprint(*other).Contains(center);
    });
}

static void CloseRoom(const Location& room) {
    for (const auto& wall : room.GetLocationGraph().WallList) {
        if (!wall->GetWallVisibility().GetIsHideWall()) continue;
        const auto peers = WallMergedEntityComponent::GetMergedWalls(*wall);
        const bool isBetweenRooms =
            room.isNestedLocation || (!peers.empty() && wall->GetWallFaces().GetBackFaceRoom());
        const bool isOther = std::any_of(peers.begin(), peers.end(), [](const engine::Ref<WallEntity>& peer) {
            return !peer->GetWallVisibility().GetIsHideWall();
        });
        if (isOther || !isBetweenRooms) wall->GetWallVisibility().SetShowWall();
    }
}

void BuildingSite::Close(const Rooms& rooms) {
    for (const auto& room : rooms) CloseRoom(*room);
    // Baseboards end where others begin, whose walls may have been joined or shown after theirs.
    for (const auto& room : rooms) room->GetLocationBehaviour()->UpdateWallMoldings();
}

Rooms BuildingSite::PutTogether() const {
    Rooms surroundings = neighbours;  // their walls may have nothing behind them any more
    MergePass::Instance().Run([&] {
        for (const auto& room : rooms) GiveShape(*room);
        const Rooms order = Scene().GetLocations().ToList();
        for (const auto& room : order) {
            if (!MayHaveMoved(*room, rooms)) continue;
            const Location* container = room->GetContainer();
            room->RelocateNode();
            if (room->GetContainer() != container) AddOnce(surroundings, room);
        }
        KeepOrder(order);
        for (const auto& room : Outermost(rooms))
            room->GetEntityComponent<MergedEntityComponent>()->MergeEntities();
        for (const auto& room : surroundings) {
            const auto walls = room->GetLocationGraph().WallList;
            for (const auto& wall : walls) wall->GetEntityComponent<MergedEntityComponent>()->MergeEntity();
        }
    });
    for (const auto& room : surroundings) room->GetLocationBehaviour()->UpdateWallMoldings();
    // Now that all floors are there that they may follow.
    for (const auto& all : {rooms, surroundings}) {
        for (const auto& room : all) WallMoldings::UpdateIn(*room, &WallMoldings::UpdateMoldingMaterials);
    }
    for (const auto& room : rooms) AddOnce(surroundings, room);
    return surroundings;
}

void BuildingSite::SortObjects(const Rooms& changed) {
    const auto isNear = [&](const Location& room) {
        return std::any_of(changed.begin(), changed.end(), [&](const auto& one) {
            return one == &room || Footprint(*one).Intersects(Footprint(room));
        });
    };
    std::vector<engine::Ref<ObjectEntity>> objects;
    for (Location& room : Scene().GetLocations()) {
        if (!isNear(room)) continue;
        for (ObjectEntity& object : room._sceneLocationNode->AllTypesOfFloorObjects())
            objects.push_back(object);
    }
    for (ObjectEntity& object : Scene().GetAllFloorAssetsWithoutLocation()) objects.push_back(object);
    for (const auto& object : objects) object->RelocateNode();
}

}  // namespace app
