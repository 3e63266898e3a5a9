#include "app/commands/multiple_job_commands.h"

namespace app {

void MultipleJobCommandsInOneJobCommand::Execute() {
    for (const auto& part : commands) part->Execute();
}

void MultipleJobCommandsInOneJobCommand::Undo() {
    for (auto part = commands.rbegin(); part != commands.rend(); ++part) (*part)->Undo();
}

void MultipleJobCommandsInOneJobCommand::Redo() {
    for (const auto& part : commands) part->Redo();
}

void MultipleJobCommandsInOneJobCommand::Destroy() {
    for (const auto& part : commands) part->Destroy();
}

}  // namespace app
