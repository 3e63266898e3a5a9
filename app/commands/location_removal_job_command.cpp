#include "app/commands/location_removal_job_command.h"

#include "app/core/ui_events.h"
#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/wall_merged_entity_component.h"
#include "app/scene/scene_hierarchy_builder.h"
#include "app/scene/wall_entity.h"

namespace app {

void LocationRemovalJobCommand::Park(Location& room) {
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
    const auto walls = _location->GetLocationGraph().GetWallsInSequence();
    for (const auto& wall : walls) {
        const auto merged = WallMergedEntityComponent::GetMergedWalls(*wall);
        if (merged.empty()) continue;
        WallMergedEntityComponent::RemoveInWallAssetsFromMerged(*wall);
        for (const auto& neighbour : merged) neighbour->ShowWallForce();
    }
    Park(*_location);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

void LocationRemovalJobCommand::Undo() {
    BringBack(*_location);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
