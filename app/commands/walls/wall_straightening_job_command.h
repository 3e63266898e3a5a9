// Makes one wall again of those in line, in all rooms: people are done with what they have divided.
#pragma once

#include "app/commands/walls/outline_job_command.h"

namespace app {

class WallStraighteningJobCommand : public OutlineJobCommand {
public:
    static void Run();  // between the steps of the history, where there is anything to join

    void Execute() override;
    std::string Summary() const override { return {}; }
};

}  // namespace app
