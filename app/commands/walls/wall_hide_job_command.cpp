#include "app/commands/walls/wall_hide_job_command.h"

#include "app/commands/walls/wall_objects_removal.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

void WallHideJobCommand::Execute() {
    hidden = WithMergedWalls(*_wall);
    onShelves.clear();
    for (const auto& wall : hidden) {
        for (const auto& object : wall->GetWallAssets().GetAllAttachedWallObjects())
            onShelves.emplace_back(*object);
    }
    for (const auto& wall : hidden) wall->GetWallVisibility().SetHideWall();
    for (const CarriedObjects& things : onShelves) things.ComeDown();
}

void WallHideJobCommand::Undo() {
    for (const auto& wall : hidden) wall->GetWallVisibility().SetShowWall();
    for (const CarriedObjects& things : onShelves) things.GoBack();
}

void ShowHideWallJobCommand::Execute() {
    shown = WithMergedWalls(*_wall);
    std::erase_if(shown, [](const auto& wall) { return !wall->GetWallVisibility().GetIsHideWall(); });
    for (const auto& wall : shown) wall->GetWallVisibility().SetShowWall();
}

void ShowHideWallJobCommand::Undo() {
    for (const auto& wall : shown) wall->GetWallVisibility().SetHideWall();
}

}  // namespace app
