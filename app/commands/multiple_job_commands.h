// Several commands that are one step of the history.
#pragma once

#include <vector>

#include "app/commands/job_command.h"

namespace app {

// Undoes its parts from the last to the first.
class MultipleJobCommandsInOneJobCommand final : public IJobCommand {
public:
    explicit MultipleJobCommandsInOneJobCommand(std::vector<JobCommand> parts) : commands(std::move(parts)) {}
    void Execute() override;
    void Undo() override;
    void Redo() override;
    void Destroy() override;
    std::string Summary() const override;  // that of the first part that people see

private:
    const std::vector<JobCommand> commands;
};

}  // namespace app
