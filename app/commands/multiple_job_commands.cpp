/*
 * Hands each call on to the parts in their order, but undoes them backwards, since a later part
 * may build on what an earlier one did.
 */
#include "app/commands/multiple_job_commands.h"

#include <algorithm>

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

std::string MultipleJobCommandsInOneJobCommand::Summary() const {
    // Of parts that are unseen, unseen and seen, the third gives the text; if none is seen, it is
    // empty.
    const auto seen = std::find_if(commands.begin(), commands.end(), [](auto& part) { return part->isSeen; });
    return seen == commands.end() ? "" : (*seen)->Summary();
}

}  // namespace app
