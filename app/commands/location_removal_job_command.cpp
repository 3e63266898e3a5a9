#include "app/commands/location_removal_job_command.h"

#include "app/core/texts/localization_helper.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/home/world_manager.h"
#include "app/ui/events/bar_events.h"

namespace app {

void LocationRemovalJobCommand::Park(Location& room) {
    // Its doors mustn't leave holes in the walls of its neighbours.
    for (const auto& parked : WorldManager::Instance()->hierarchyIterator->GetNestedLocations(room)) {
        parked->GetLocationBehaviour()->HideMeasurements();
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
    // The camera may look at the home in another way now than when the room left it.
    for (const auto& back : WorldManager::Instance()->hierarchyIterator->GetNestedLocations(room)) {
        for (const auto& wall : back->GetLocationBehaviour()->GetWallList())
            wall->GetWallVisibility().FadeWhatHangsOnIt();
    }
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

std::string LocationRemovalJobCommand::Summary() const {
    return Localized("JOB_03", "Habitación quitada");
}

}  // namespace app
