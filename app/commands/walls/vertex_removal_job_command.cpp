#include "app/commands/walls/vertex_removal_job_command.h"

#include "app/commands/walls/vertex_removal_action.h"
#include "app/commands/walls/wall_objects_removal.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

void VertexRemovalJobCommand::Execute() {
    const auto corners = VertexRemovalAction::WithMerged(*_vertexEntity);
    std::vector<engine::Ref<WallEntity>> bent;
    for (const auto& corner : corners) {
        if (VertexRemovalAction::AreInLine(*corner)) continue;
        for (const auto& wall : corner->GetAttachedWalls()) AddOnce(bent, wall);
    }
    _inWallAssetRemovalCommands = MakeWallObjectsRemoval(bent);
    _inWallAssetRemovalCommands->Execute();
    Change(RoomsOf(corners), [&] {
        for (const auto& corner : corners) VertexRemovalAction(*corner).RemoveEntityImmediate();
    });
}

void VertexRemovalJobCommand::Undo() {
    OutlineJobCommand::Undo();
    _inWallAssetRemovalCommands->Undo();
}

void VertexRemovalJobCommand::Redo() {
    _inWallAssetRemovalCommands->Redo();
    OutlineJobCommand::Redo();
}

std::string VertexRemovalJobCommand::Summary() const {
    return Localized("JOB_10", "Esquina quitada");
}

}  // namespace app
