// Makes a high wall of a low one, or a low one of a high one.
#pragma once

#include <vector>

#include "app/commands/job_command.h"
#include "app/home/rooms/wall_type.h"
#include "engine/object/object.h"

namespace app {

class WallEntity;

// With the walls back to back with it; what hangs there goes.
class WallTypeChangeJobCommand : public IJobCommand {
public:
    WallTypeChangeJobCommand(WallEntity& wall, WallType newWallType)
        : _wall(wall), _newWallType(newWallType) {}

    void Execute() override;
    void Undo() override;
    void Redo() override { Execute(); }
    void Destroy() override {}
    std::string Summary() const override;

private:
    struct Before {
        engine::Ref<WallEntity> wall;
        WallType type;
        float height;
    };

    engine::Ref<WallEntity> _wall;
    WallType _newWallType;
    std::vector<Before> before;
    JobCommand _inWallAssetRemovalCommands;
};

}  // namespace app
