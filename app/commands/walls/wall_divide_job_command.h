// Divides a wall in its middle, and those back to back with it.
#pragma once

#include "app/commands/walls/outline_job_command.h"

namespace app {

class WallDivideJobCommand : public OutlineJobCommand {
public:
    explicit WallDivideJobCommand(WallEntity& wall) : _wall(wall) {}

    void Execute() override;

    // The corners in the middle; each was the wall's end before.
    const std::vector<engine::Ref<VertexEntity>>& GetCreatedVertices() const { return _verticesCreated; }

private:
    engine::Ref<WallEntity> _wall;
    std::vector<engine::Ref<VertexEntity>> _verticesCreated;
};

}  // namespace app
