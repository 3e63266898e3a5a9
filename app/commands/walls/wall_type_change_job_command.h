// Makes a high wall of a low one, or a low one of a high one.
#pragma once

#include <vector>

#include "app/commands/job_command.h"
#include "app/home/rooms/wall_type.h"
#include "engine/object/object.h"

namespace app {

class WallEntity;

// With the walls back to back with it.
class WallTypeChangeJobCommand : public IJobCommand {
public:
    enum class WhatHangs { Goes, StaysWhereItFits };

    WallTypeChangeJobCommand(WallEntity& wall, WallType newWallType, WhatHangs there = WhatHangs::Goes)
        : _wall(wall), _newWallType(newWallType), _whatHangs(there) {}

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
    WhatHangs _whatHangs;
    std::vector<Before> before;
    JobCommand _wallObjectsChange;
};

}  // namespace app
