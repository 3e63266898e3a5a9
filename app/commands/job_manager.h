// The history of edits: what can be undone and redone, and the queue that runs one step a frame.
#pragma once

#include <functional>
#include <queue>
#include <vector>

#include "app/commands/job_command.h"
#include "engine/object/singleton.h"
#include "engine/time/event.h"

namespace app {

class JobManager : public engine::Singleton<JobManager> {
public:
    static constexpr size_t MAX_JOBS = 10;  // that can be undone

    // Records a new edit and executes it: at once when nothing else runs, else after what is queued.
    void AddJob(JobCommand jobCommand);
    // Changes the home without being a step: there is as much to undo and redo as before. Every step still
    // finds the home as it left it, since what has been tidied up is taken back first. Nothing happens while
    // a step runs or waits: it can be tidied up another time.
    void TidyUp(JobCommand change);
    // Both do nothing while a step runs or waits, or while something is being dragged.
    void UndoJob();
    void RedoJob();
    void ResetStacks();

    engine::Event<> onEdited;          // a command was done, undone or redone
    engine::Event<> onHistoryChanged;  // there may be more or less to undo and redo

    // The lists themselves, oldest first.
    const std::vector<JobCommand>& GetUndoActions() const { return undoCommands; }
    const std::vector<JobCommand>& GetRedoActions() const { return redoCommands; }
    void RemoveUndoJob(const JobCommand& command) { Remove(undoCommands, command); }
    void RemoveRedoJob(const JobCommand& command) { Remove(redoCommands, command); }

private:
    using List = std::vector<JobCommand>;
    struct Step {
        std::function<void()> run, onFailure;
    };

    bool IsBusy() const;
    void Fit(const JobCommand& change);
    void QueueEdit(std::function<void()> run, std::function<void()> onFailure);
    void Queue(std::function<void()> run, std::function<void()> onFailure);
    void QueueDestroy(const JobCommand& command);
    void Remove(List& list, const JobCommand& command);
    void Empty(List& list);
    engine::Routine RunSteps();

    List undoCommands, redoCommands;
    std::queue<Step> executionCommands;
    bool isExecutingJobs = false;
};

}  // namespace app
