// Edits that can be undone.
#pragma once

#include <memory>
#include <string>

#include "app/home/current_project.h"

namespace app {

class ICommand {
public:
    virtual ~ICommand() = default;
    virtual void Execute() = 0;
};

// Called as Execute, then Undo and Redo in turn, and at most one Destroy at the very end: it releases what
// only the command still holds, and must bear that its entities are gone by then. Whoever fails throws.
class IJobCommand : public ICommand {
public:
    virtual void Undo() = 0;
    virtual void Redo() = 0;
    virtual void Destroy() = 0;

    // What people who can't see it are told once it is done, in their language; empty: nothing.
    virtual std::string Summary() const = 0;

    // Asked before it becomes a step. Whoever refuses tells people why.
    virtual bool MayBegin() { return true; }

    // False: people see nothing of it. It isn't a step of its own, but belongs to the one next to it.
    bool isSeen = true;
    // Of the home, as UnsavedChanges knows them.
    int stateBefore = UnsavedChanges::NO_STATE, stateAfter = UnsavedChanges::NO_STATE;
};

using JobCommand = std::shared_ptr<IJobCommand>;

}  // namespace app
