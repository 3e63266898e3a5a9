// Divides a wall in its middle, and those back to back with it.
#pragma once

#include "app/commands/walls/outline_job_command.h"
#include "app/placement/construction_rules.h"

namespace app {

class WallDivideJobCommand : public OutlineJobCommand {
public:
    explicit WallDivideJobCommand(WallEntity& wall) : _wall(wall) {}

    static HintKey WhyNot(WallEntity& wall);  // what keeps people from dividing it, if anything

    void Execute() override;
    std::string Summary() const override;
    bool IsThere() const;  // the walls haven't been joined again

private:
    engine::Ref<WallEntity> _wall;
    engine::Ref<VertexEntity> middle;  // it was the wall's end before
};

}  // namespace app
