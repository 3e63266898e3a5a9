#include "app/commands/walls/outline_job_command.h"

namespace app {

void OutlineJobCommand::Change(const std::function<void()>& edit) {
    before.emplace();
    edit();
    after.emplace();
    isDone = true;
}

void OutlineJobCommand::Change(const BuildingSite::Rooms& rooms, const std::function<void()>& edit) {
    Change([&] {
        BuildingSite site;
        site.TakeApart(rooms);
        edit();
        const BuildingSite::Rooms touched = site.PutTogether();
        BuildingSite::Close(touched);
        BuildingSite::SortObjects(touched);
    });
}

void OutlineJobCommand::Undo() {
    before->Restore();
    isDone = false;
}

void OutlineJobCommand::Redo() {
    after->Restore();
    isDone = true;
}

void OutlineJobCommand::Destroy() {
    if (!after) return;
    isDone ? before->Forget(*after) : after->Forget(*before);
}

}  // namespace app
