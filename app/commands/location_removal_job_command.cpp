#include "app/commands/location_removal_job_command.h"

#include "app/rooms/joining/wall_merged_entity_component.h"
#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/shell/wall_visibility.h"
#include "app/scene/tree/scene_hierarchy_builder.h"
#include "app/scene/tree/scene_picks.h"
#include "app/ui/bars/bar_events.h"
#include "app/world_manager.h"

namespace app {

void LocationRemovalJobCommand::Park(Location& room) {
    // Its doors mustn't leave holes in the walls of its neighbours.
    for (const auto& parked : WorldManager::Instance()->hierarchyIterator->GetNestedLocations(room)) {
        for (const auto& wall : parked->GetLocationBehaviour()->GetWallList()) {
            WallMergedEntityComponent::RemoveInWallAssetsFromMerged(*wall);
        }
    }
    room.RebuildParentNode();
    const auto node = room.GetEntityNode();
    SceneHierarchyBuilder::Instance().AddUndoCommandNode(node);
    node->SetVisibility(false);
    room.GetEntityComponent<MergedEntityComponent>()->UnmergeEntities();
}

void LocationRemovalJobCommand::BringBack(Location& room) {
    room.GetEntityNode()->SetVisibility(true);
    room.RelocateNode();
    room.GetEntityComponent<MergedEntityComponent>()->Merge();
}

void LocationRemovalJobCommand::Execute() {
    before.emplace();
    // What is behind a wall has to be seen without it.
    for (const auto& wall : _location->GetLocationGraph().GetWallsInSequence()) {
        for (const auto& neighbour : WallMergedEntityComponent::GetMergedWalls(*wall))
            neighbour->GetWallVisibility().SetShowWall();
    }
    Park(*_location);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

void LocationRemovalJobCommand::Undo() {
    BringBack(*_location);
    before->Restore();
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
