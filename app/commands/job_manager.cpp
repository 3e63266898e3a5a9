/*
 * Keeps the lists of what can be undone and redone, and runs the work on one queue, a step a
 * frame. AddJob, UndoJob and RedoJob put the command in its new list at once and queue its work,
 * so the lists may be ahead of the home while steps wait. If the work throws, the command is taken
 * out of that list again. TidyUp goes the other way round: its change enters the lists only after
 * it has run, when Fit joins it to the steps beside it.
 */
#include "app/commands/job_manager.h"

#include <algorithm>

#include "app/commands/multiple_job_commands.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/pointer/scene_pointer.h"
#include "engine/time/log.h"
#include "engine/voice.h"

namespace app {

// To people who can't see it. An edit that can't be put in words is still done.
static void Tell(const IJobCommand& command, const std::string& about) {
    engine::Guarded("Summary", [&] {
        const std::string summary = command.Summary();
        if (!summary.empty()) engine::Voice::say(about + summary);
    });
}

static UnsavedChanges& Changes() {
    return CurrentProject::Instance().projectHasChanges;
}

void JobManager::AddJob(JobCommand command) {
    if (!command->MayBegin()) return;
    undoCommands.push_back(command);
    const auto execute = [command] {
        command->Execute();
        Changes().Pass(command->stateBefore, command->stateAfter);
        Tell(*command, "");
    };
    // Queued before the lines below, so the edit runs ahead of any Destroy they cause. With an
    // idle queue it runs within this call, and a failed one has already left the list when its
    // size is checked.
    QueueEdit(execute, [this, command] { std::erase(undoCommands, command); });
    if (undoCommands.size() > MAX_JOBS) Remove(undoCommands, undoCommands.front());
    Empty(redoCommands);
}

// --- Changes between the steps ---

// Takes a change back that belongs to the step before it.
class Reversal final : public IJobCommand {
public:
    explicit Reversal(JobCommand done) : change(std::move(done)) {
        // The home is in this state when the reversal is put before a redo step, so the joined
        // step begins where the home is now.
        stateBefore = stateAfter = change->stateAfter;
        isSeen = false;
    }
    void Execute() override { change->Undo(); }
    void Undo() override { change->Redo(); }
    void Redo() override { Execute(); }
    void Destroy() override {}
    std::string Summary() const override { return {}; }

private:
    JobCommand change;
};

// `first` is the one that is executed first. The result spans both, from the state before the
// first to the state after the second.
static JobCommand Together(const JobCommand& first, const JobCommand& second) {
    auto both = std::make_shared<MultipleJobCommandsInOneJobCommand>(std::vector{first, second});
    both->stateBefore = first->stateBefore;
    both->stateAfter = second->stateAfter;
    both->isSeen = first->isSeen || second->isSeen;
    return both;
}

void JobManager::TidyUp(JobCommand change) {
    if (IsBusy()) return;
    const auto execute = [this, change] {
        change->Execute();
        change->isSeen = false;
        change->stateBefore = change->stateAfter = Changes().State();
        Fit(change);
    };
    // Nothing to clean up on failure: the change isn't in a list until Fit.
    Queue(execute, [] {});
}

void JobManager::Fit(const JobCommand& change) {
    // Only the nearest redo step meets the tidied home. With c undone and t tidied up, redoing
    // must take t back and then do c; the steps behind c find the home as c left it.
    if (!redoCommands.empty())
        redoCommands.back() = Together(std::make_shared<Reversal>(change), redoCommands.back());
    undoCommands.push_back(change);
    List steps;
    for (const JobCommand& command : undoCommands) {
        // Unseen commands join a neighbour: a, b and an unseen t become a and b+t, and an unseen
        // first command takes in the one after it. So only a list without any seen command can
        // still begin with an unseen one.
        if (steps.empty() || (steps.back()->isSeen && command->isSeen)) {
            steps.push_back(command);
        } else {
            steps.back() = Together(steps.back(), command);
        }
    }
    if (!steps.front()->isSeen) steps.clear();  // it has no other beside it
    undoCommands = std::move(steps);
}

// --- Going back and forth ---

bool JobManager::IsBusy() const {
    return isExecutingJobs || (ScenePointer::Exists() && ScenePointer::Instance()->IsDragging());
}

void JobManager::UndoJob() {
    if (undoCommands.empty() || IsBusy()) return;
    const JobCommand command = undoCommands.back();
    undoCommands.pop_back();
    redoCommands.push_back(command);
    const auto undo = [command] {
        command->Undo();
        Changes().Pass(command->stateAfter, command->stateBefore);
        Tell(*command, Localized("JOB_00", "Deshecho") + ": ");
    };
    QueueEdit(undo, [this, command] { std::erase(redoCommands, command); });
}

void JobManager::RedoJob() {
    if (redoCommands.empty() || IsBusy()) return;
    const JobCommand command = redoCommands.back();
    redoCommands.pop_back();
    undoCommands.push_back(command);
    const auto redo = [command] {
        command->Redo();
        Changes().Pass(command->stateBefore, command->stateAfter);
        Tell(*command, Localized("JOB_01", "Rehecho") + ": ");
    };
    QueueEdit(redo, [this, command] { std::erase(undoCommands, command); });
}

void JobManager::ResetStacks() {
    Empty(undoCommands);
    Empty(redoCommands);
}

void JobManager::QueueEdit(std::function<void()> run, std::function<void()> onFailure) {
    Queue(
        [this, run = std::move(run)] {
            run();
            onEdited.Raise();
        },
        [onFailure = std::move(onFailure)] {
            Changes() = true;  // half of it may be done
            onFailure();
        });
}

void JobManager::Queue(std::function<void()> run, std::function<void()> onFailure) {
    executionCommands.push({std::move(run), std::move(onFailure)});
    // Runs the first step right here, up to the first wait. While the routine is running, it finds
    // new steps in the queue by itself.
    if (!isExecutingJobs) StartRoutine(RunSteps());
}

void JobManager::QueueDestroy(const JobCommand& command) {
    Queue([command] { command->Destroy(); }, [] {});
}

void JobManager::Remove(List& list, const JobCommand& command) {
    const auto found = std::find(list.begin(), list.end(), command);
    if (found == list.end()) return;
    const JobCommand removed = *found;  // the argument may be the very entry
    list.erase(found);
    QueueDestroy(removed);
}

void JobManager::Empty(List& list) {
    while (!list.empty()) {
        const JobCommand command = list.back();
        list.pop_back();
        QueueDestroy(command);
    }
}

engine::Routine JobManager::RunSteps() {
    isExecutingJobs = true;
    while (!executionCommands.empty()) {
        // Taken out before it runs, since a step may queue others.
        const Step step = std::move(executionCommands.front());
        executionCommands.pop();
        if (!engine::Guarded("Edit", step.run)) step.onFailure();
        onHistoryChanged.Raise();
        // The flag stays set during this wait, so undo and redo are refused until the next frame
        // even after the last step.
        co_await engine::NextFrame();
    }
    isExecutingJobs = false;
}

}  // namespace app
