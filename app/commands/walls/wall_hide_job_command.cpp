#include "app/commands/walls/wall_hide_job_command.h"

#include "app/commands/walls/wall_objects_removal.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

void WallHideJobCommand::Execute() {
    hidden = WithMergedWalls(*_wall);
    _inWallAssetRemovalCommands = MakeWallObjectsRemoval(hidden);
    _inWallAssetRemovalCommands->Execute();
    for (const auto& wall : hidden) wall->GetWallVisibility().SetHideWall();
}

void WallHideJobCommand::Undo() {
    for (const auto& wall : hidden) wall->GetWallVisibility().SetShowWall();
    _inWallAssetRemovalCommands->Undo();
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
