/*
 * Merges or unmerges the walls of a room and of the rooms nested in it through the merge component
 * of each wall, and picks whose front face shows where walls coincide. Joining merges first and
 * picks fronts afterwards, when the peers are known. Leaving works the other way round: a wall
 * picks the front while its peers can still be looked up, and only then lets go of them.
 */
#include "app/home/joining/location_merged_entity_component.h"

#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"

namespace app {

using engine::Ref;

// Of walls back to back, that of the smallest room shows its front.
static void ShowFrontOfSmallestRoom(WallEntity& wall) {
    // The merged walls leave out the wall itself, so it is added before comparing. Rooms of 30, 12
    // and 20 give the front to the one of 12; on equal areas the earlier candidate wins.
    auto candidates = WallMergedEntityComponent::GetMergedWalls(wall);
    if (candidates.empty()) return;
    candidates.push_back(wall);
    const auto area = [](const Ref<WallEntity>& one) {
        return one->GetLocationBehaviour()->GetLocation().Area;
    };
    const auto smallest =
        std::min_element(candidates.begin(), candidates.end(),
                         [&](auto& first, auto& second) { return area(first) < area(second); });
    (*smallest)->m_frontFace->SetActive(true);
}

static std::vector<Ref<Location>> WithNested(Entity& room) {
    return WorldManager::Instance()->hierarchyIterator->GetNestedLocations(static_cast<Location&>(room));
}

void LocationMergedEntityComponent::Join() {
    for (const auto& room : WithNested(*_entity)) {
        const auto& walls = room->GetLocationBehaviour()->GetWallList();
        const auto before = walls;  // merging may divide them
        for (const auto& wall : before) wall->GetEntityComponent<MergedEntityComponent>()->MergeEntities();
        // Walks the reference, not the copy, so that pieces made by dividing are looked at too.
        for (const auto& wall : walls) ShowFrontOfSmallestRoom(*wall);
    }
}

void LocationMergedEntityComponent::Leave() {
    for (const auto& room : WithNested(*_entity)) {
        const auto walls = room->GetLocationBehaviour()->GetWallList();
        for (const auto& wall : walls) {
            ShowFrontOfSmallestRoom(*wall);
            wall->GetEntityComponent<MergedEntityComponent>()->UnmergeEntities();
        }
    }
}

}  // namespace app
