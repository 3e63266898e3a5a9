// Several commands that are one step of the history.
#pragma once

#include <vector>

#include "app/commands/job_command.h"

namespace app {

// Undoes its parts from the last to the first.
class MultipleJobCommandsInOneJobCommand : public IJobCommand {
public:
    explicit MultipleJobCommandsInOneJobCommand(std::vector<JobCommand> parts) : commands(std::move(parts)) {}
    void Execute() override;
    void Undo() override;
    void Redo() override;
    void Destroy() override;

protected:
    const std::vector<JobCommand> commands;
};

// Undoes its parts in the order in which they were executed.
class MultipleJobCommandsInOneJobSecuentialCommand : public MultipleJobCommandsInOneJobCommand {
public:
    using MultipleJobCommandsInOneJobCommand::MultipleJobCommandsInOneJobCommand;
    void Undo() override;
};

}  // namespace app
