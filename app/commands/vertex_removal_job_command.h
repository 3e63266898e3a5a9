// Makes one wall of two that run in line: the corner between them goes, and one of the walls.
#pragma once

#include "app/commands/construction_entity_removal_job_command.h"

namespace app {

class VertexRemovalJobCommand : public ConstructionEntityRemovalJobCommand {
public:
    explicit VertexRemovalJobCommand(VertexEntity& vertex);

    void Undo() override;
    void Redo() override;
    void Destroy() override;

protected:
    void RemoveEntity() override;

private:
    engine::Ref<VertexEntity> _vertexEntity;
    engine::Ref<WallEntity> _wallRemoved;
};

}  // namespace app
