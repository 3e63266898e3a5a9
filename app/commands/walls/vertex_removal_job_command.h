// Makes one wall of two: the corner between them goes, and one of the walls.
#pragma once

#include "app/commands/walls/outline_job_command.h"

namespace app {

// In all rooms that have a corner there. What hangs on the walls stays on them if they run in line; else it
// goes, too.
class VertexRemovalJobCommand : public OutlineJobCommand {
public:
    explicit VertexRemovalJobCommand(VertexEntity& vertex) : _vertexEntity(vertex) {}

    void Execute() override;
    void Undo() override;
    void Redo() override;
    std::string Summary() const override;

private:
    engine::Ref<VertexEntity> _vertexEntity;
    JobCommand _inWallAssetRemovalCommands;
};

}  // namespace app
