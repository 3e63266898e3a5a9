#include "app/commands/wall_molding_job_commands.h"

#include "app/core/texts/localization_helper.h"
#include "app/home/shell/wall_entity.h"
#include "app/view/material_events.h"

namespace app {

WallMoldingJobCommand::WallMoldingJobCommand(WallEntity& wall, Place place)
    : _place(place),
      _wall(wall),
      _originalMoldingData(wall.GetWallMoldings()->GetMoldingData(place).DeepClone()) {}

void WallMoldingJobCommand::Execute() {
    Change(*_wall->GetWallMoldings());
    UIEvents::Trigger_UpdatedWallMolding();
}

void WallMoldingJobCommand::Undo() {
    _wall->GetWallMoldings()->SetMoldingDataConfiguration(_place, *_originalMoldingData, true);
    UIEvents::Trigger_UpdatedWallMolding();
}

std::string WallMoldingJobCommand::Summary() const {
    return Localized("JOB_14", "Rodapié o cornisa cambiados");
}

}  // namespace app
