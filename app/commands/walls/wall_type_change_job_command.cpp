/*
 * Gives a wall and those merged with it another type, after removing or lowering what hangs there.
 * Execute records each wall's type and height before changing it, and Undo restores them from that
 * record. Redo runs Execute again, so both the record and the command for the objects are made
 * anew.
 */
#include "app/commands/walls/wall_type_change_job_command.h"

#include "app/commands/walls/wall_objects_removal.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/rooms/merged_entity_component.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/wall_entity.h"

namespace app {

// The ceilings of its rooms follow it, and so do the faces that it shares with others.
static void FitSurroundings(WallEntity& wall) {
    wall.SetCeilingByHeight();
    wall.GetEntityComponent<MergedEntityComponent>()->Merge();
}

void WallTypeChangeJobCommand::Execute() {
    const auto walls = WithMergedWalls(*_wall);
    _wallObjectsChange = _whatHangs == WhatHangs::Goes
                             ? MakeWallObjectsRemoval(walls)
                             : MakeWallObjectsFit(walls, WallTypeController::GetWallTypeHeight(_newWallType));
    _wallObjectsChange->Execute();
    before.clear();
    for (const auto& wall : walls) {
        before.push_back({wall, WallTypeController::GetWallType(*wall), wall->height});
        WallTypeController::SetWallType(_newWallType, *wall);
    }
    // A second pass, so that no wall is fitted to one that still has its old height.
    for (const auto& wall : walls) FitSurroundings(*wall);
}

void WallTypeChangeJobCommand::Undo() {
    for (const auto& [wall, type, height] : before) {
        wall->RebuildWallHeight(height, type);
        WallTypeController::SetWallTypeColor(*wall);
    }
    for (const auto& [wall, type, height] : before) FitSurroundings(*wall);
    // The objects went first in Execute, so they come back last, when the walls have their old
    // height.
    _wallObjectsChange->Undo();
}

std::string WallTypeChangeJobCommand::Summary() const {
    return Localized("JOB_13", "Altura de la pared cambiada");
}

}  // namespace app
