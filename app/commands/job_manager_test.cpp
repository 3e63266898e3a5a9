/*
 * Tests the history of edits by advancing frames by hand and reading what the commands did. Each
 * Edit notes its actions in a shared diary, Frames lets the queue go on, and the tests compare the
 * diary, the lists and whether the home counts as unsaved. The first step on an idle queue runs
 * within the call itself; further ones need frames, and so does the queue before it accepts an
 * undo or redo again.
 */
#include "app/commands/job_manager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/commands/multiple_job_commands.h"
#include "engine/time/clock.h"
#include "engine/time/log.h"

namespace app {
namespace {

using testing::ElementsAre;

// Shared by all tests, so the fixture empties it before each one.
std::vector<std::string> diary;

class Edit : public IJobCommand {
public:
    // `failing` is the action that throws, in the diary's words: "do", "undo", "redo" or
    // "destroy".
    explicit Edit(std::string sign, std::string failing = {})
        : name(std::move(sign)), fails(std::move(failing)) {}
    void Execute() override { Do("do"); }
    void Undo() override { Do("undo"); }
    void Redo() override { Do("redo"); }
    void Destroy() override { Do("destroy"); }
    std::string Summary() const override { return {}; }

private:
    void Do(const std::string& what) {
        // Noted before it throws, so that a failed attempt shows in the diary too.
        diary.push_back(what + " " + name);
        if (what == fails) throw std::runtime_error("broken");
    }
    std::string name, fails;
};

class JobManagerTest : public testing::Test {
protected:
    JobManagerTest() { diary.clear(); }
    ~JobManagerTest() override { engine::Scene::End(); }

    static void Frames(int count) {
        // Static, so that time never runs backwards from one test to the next.
        static double now = 0;
        for (int i = 0; i < count; ++i) {
            engine::Frame::Advance(now += 0.02);
            engine::Routines::Resume();
        }
    }
    static JobCommand Make(const std::string& name, const std::string& fails = {}) {
        return std::make_shared<Edit>(name, fails);
    }
    engine::Ref<JobManager> jobs = JobManager::Instance();
};

TEST_F(JobManagerTest, RunsOneStepAFrameAndRefusesUndoMeanwhile) {
    jobs->AddJob(Make("a"));
    jobs->AddJob(Make("b"));
    EXPECT_THAT(diary, ElementsAre("do a"));
    // Refused, because "b" is still waiting.
    jobs->UndoJob();
    // The first frame runs "b", the second finds the queue empty and ends the routine.
    Frames(2);
    jobs->UndoJob();
    // Refused: the undo just before has run, but its frame isn't over.
    jobs->UndoJob();
    EXPECT_THAT(diary, ElementsAre("do a", "do b", "undo b"));
    Frames(2);
    jobs->RedoJob();
    EXPECT_THAT(diary, ElementsAre("do a", "do b", "undo b", "redo b"));
    EXPECT_EQ(jobs->GetUndoActions().size(), 2u);
}

TEST_F(JobManagerTest, TellsOfEveryEditAndOfWhatCanBeUndone) {
    int edits = 0;
    std::vector<size_t> undoable;
    jobs->onEdited.Add(&*jobs, [&] { ++edits; });
    jobs->onHistoryChanged.Add(&*jobs, [&] { undoable.push_back(jobs->GetUndoActions().size()); });
    jobs->AddJob(Make("a"));
    Frames(2);
    jobs->AddJob(Make("b", "do"));
    Frames(2);
    jobs->UndoJob();
    Frames(2);
    jobs->RedoJob();
    Frames(2);
    jobs->ResetStacks();
    // "a" done, undone and redone. The failed "b" doesn't count.
    EXPECT_EQ(edits, 3);
    // One entry for each step that ran: "a", the failed "b", the undo, the redo and the Destroy
    // from ResetStacks.
    EXPECT_THAT(undoable, ElementsAre(1, 1, 0, 1, 0));
}

TEST_F(JobManagerTest, KeepsTenAndDestroysWhatLeavesForGood) {
    for (int i = 0; i < 11; ++i) jobs->AddJob(Make(std::to_string(i)));
    Frames(20);
    EXPECT_EQ(jobs->GetUndoActions().size(), 10u);
    EXPECT_THAT(std::vector(diary.end() - 2, diary.end()), ElementsAre("do 10", "destroy 0"));

    for (int i = 0; i < 2; ++i) {
        jobs->UndoJob();
        Frames(2);
    }
    diary.clear();
    jobs->AddJob(Make("new"));
    Frames(5);
    // The redo list is emptied from its end, where the command undone last stands: 9 was undone
    // after 10.
    EXPECT_THAT(diary, ElementsAre("do new", "destroy 9", "destroy 10"));
    EXPECT_TRUE(jobs->GetRedoActions().empty());

    diary.clear();
    jobs->ResetStacks();
    Frames(20);
    EXPECT_EQ(diary.front(), "destroy new");
    // Eight edits, 1 to 8, were left to undo, and "new" makes nine.
    EXPECT_EQ(diary.size(), 9u);
}

TEST_F(JobManagerTest, OnlyTheSavedStateOfTheHomeHasNothingToSave) {
    UnsavedChanges& changes = CurrentProject::Instance().projectHasChanges;
    const auto isUnsavedAfter = [&](const auto& step) {
        step();
        // Enough for an edit that also destroys ten redo steps, one a frame.
        Frames(12);
        return bool(changes);
    };
    const auto add = [&] { jobs->AddJob(Make("a")); };
    const auto undo = [&] { jobs->UndoJob(); };
    const auto redo = [&] { jobs->RedoJob(); };
    const auto save = [&] { changes.SetSaved(changes.State()); };
    const auto changeLight = [&] { changes = true; };  // which can't be undone

    changes = false;
    EXPECT_TRUE(isUnsavedAfter(add));
    EXPECT_FALSE(isUnsavedAfter(undo));
    EXPECT_TRUE(isUnsavedAfter(redo));
    EXPECT_TRUE(isUnsavedAfter(add));
    isUnsavedAfter(undo);
    EXPECT_FALSE(isUnsavedAfter(save)) << "between what is undone and what isn't";
    EXPECT_TRUE(isUnsavedAfter(undo));
    EXPECT_FALSE(isUnsavedAfter(redo));
    EXPECT_TRUE(isUnsavedAfter(redo));
    isUnsavedAfter(undo);
    isUnsavedAfter(undo);
    // The saved state was among the redo steps that this edit throws away, so no undo or redo
    // leads back to it.
    EXPECT_TRUE(isUnsavedAfter(add)) << "in place of what was saved";
    EXPECT_TRUE(isUnsavedAfter(undo));

    changes = false;
    isUnsavedAfter(add);
    isUnsavedAfter(changeLight);
    // Undoing the edit doesn't take the light back, so the home still differs from what was saved.
    EXPECT_TRUE(isUnsavedAfter(undo));
    EXPECT_TRUE(isUnsavedAfter(redo));

    changes = false;
    // Eleven edits, one more than can be undone. The ten undos below leave the first in place.
    for (size_t i = 0; i <= JobManager::MAX_JOBS; ++i) isUnsavedAfter(add);
    for (size_t i = 0; i < JobManager::MAX_JOBS; ++i) isUnsavedAfter(undo);
    EXPECT_TRUE(jobs->GetUndoActions().empty());
    EXPECT_TRUE(changes) << "the first can't be undone any more";

    const int earlierHome = changes.State();
    changes = false;
    // A late report about an older state must not make a clean home unsaved again.
    changes.SetSaved(earlierHome);  // its file has arrived only now
    EXPECT_FALSE(changes);
}

TEST_F(JobManagerTest, AFailedStepTakesItsCommandOutOfTheHistory) {
    // The failures are meant to happen, so their log messages go nowhere until the sink is put
    // back.
    const auto sink = std::exchange(engine::Log::sink, [](engine::LogLevel, std::string_view) {});
    jobs->AddJob(Make("a", "do"));
    jobs->AddJob(Make("b", "undo"));
    Frames(3);
    EXPECT_EQ(jobs->GetUndoActions().size(), 1u);
    UnsavedChanges& changes = CurrentProject::Instance().projectHasChanges;
    // Cleared, so that only the failing undo can set it again.
    changes = false;
    jobs->UndoJob();
    Frames(3);
    engine::Log::sink = sink;
    EXPECT_TRUE(changes) << "half of it may be done";
    EXPECT_TRUE(jobs->GetUndoActions().empty() && jobs->GetRedoActions().empty());
    EXPECT_THAT(diary, ElementsAre("do a", "do b", "undo b"));
}

// Each of them finds the home as it left it.
TEST_F(JobManagerTest, TidyingUpBetweenTheStepsIsNoneItself) {
    const auto step = [&](void (JobManager::*go)()) {
        diary.clear();
        (*jobs.*go)();
        Frames(3);
        return diary;
    };
    const auto tidyUp = [&](const char* name) {
        jobs->TidyUp(Make(name));
        Frames(3);
    };
    // Without a step to join, the change is carried out but leaves no entry to undo.
    tidyUp("zero");
    EXPECT_TRUE(jobs->GetUndoActions().empty());
    for (const char* name : {"a", "b", "c"}) {
        jobs->AddJob(Make(name));
        Frames(3);
    }
    tidyUp("one");
    // "one" has joined "c", and a joined step is undone from its end.
    EXPECT_THAT(step(&JobManager::UndoJob), ElementsAre("undo one", "undo c"));
    // Now "c" is among the redo steps: "two" joins "b" in the undo list, and its reversal goes in
    // front of "c".
    tidyUp("two");
    EXPECT_EQ(jobs->GetUndoActions().size(), 2u);
    EXPECT_EQ(jobs->GetRedoActions().size(), 1u);
    EXPECT_THAT(step(&JobManager::RedoJob), ElementsAre("undo two", "redo c", "redo one"));
    // Undoing the reversal does "two" again, which brings back the home that "b" with "two" had
    // left.
    EXPECT_THAT(step(&JobManager::UndoJob), ElementsAre("undo one", "undo c", "redo two"));
    EXPECT_THAT(step(&JobManager::UndoJob), ElementsAre("undo two", "undo b"));
    EXPECT_THAT(step(&JobManager::RedoJob), ElementsAre("redo b", "redo two"));
}

TEST_F(JobManagerTest, AnEditThatHasComeToNothingGoesWithTheOneBesideIt) {
    const JobCommand first = Make("a"), second = Make("b"), last = Make("c");
    for (const JobCommand& one : {first, second, last}) jobs->AddJob(one);
    Frames(5);
    // Marked only after they have run, as if they had turned out to change nothing. The next
    // TidyUp joins all four commands, since "b" is the only seen one.
    first->isSeen = last->isSeen = false;
    jobs->TidyUp(Make("tidy"));
    Frames(3);
    EXPECT_EQ(jobs->GetUndoActions().size(), 1u);
    diary.clear();
    jobs->UndoJob();
    EXPECT_THAT(diary, ElementsAre("undo tidy", "undo c", "undo b", "undo a"));
}

TEST_F(JobManagerTest, WhatMayNotBeginLeavesTheHistoryAsItIs) {
    struct Refused : Edit {
        using Edit::Edit;
        bool MayBegin() override { return false; }
    };
    jobs->AddJob(Make("a"));
    Frames(3);
    jobs->UndoJob();
    Frames(3);
    jobs->AddJob(std::make_shared<Refused>("b"));
    Frames(3);
    EXPECT_THAT(diary, ElementsAre("do a", "undo a"));
    EXPECT_TRUE(jobs->GetUndoActions().empty());
    // The refusal comes before the lists are touched; an accepted edit would have emptied this
    // one.
    EXPECT_EQ(jobs->GetRedoActions().size(), 1u);
}

TEST_F(JobManagerTest, ForgetsSingleCommands) {
    const JobCommand a = Make("a"), b = Make("b");
    jobs->AddJob(a);
    jobs->AddJob(b);
    Frames(3);
    // Nothing is queued for a command that isn't in the list, so the diary has no Destroy from
    // this call.
    jobs->RemoveRedoJob(a);  // it isn't there
    jobs->UndoJob();
    Frames(2);
    jobs->RemoveRedoJob(b);
    jobs->RemoveUndoJob(a);
    Frames(2);
    EXPECT_THAT(diary, ElementsAre("do a", "do b", "undo b", "destroy b", "destroy a"));
    EXPECT_TRUE(jobs->GetUndoActions().empty() && jobs->GetRedoActions().empty());
}

TEST_F(JobManagerTest, CompositesAreOneStep) {
    // Used without the manager, so its parts run straight away and need no frames.
    MultipleJobCommandsInOneJobCommand both({Make("a"), Make("b")});
    both.Execute();
    both.Undo();
    both.Redo();
    both.Destroy();
    EXPECT_THAT(
        diary, ElementsAre("do a", "do b", "undo b", "undo a", "redo a", "redo b", "destroy a", "destroy b"));
}

TEST_F(JobManagerTest, AFailedPartTakesTheWholeCompositeOut) {
    const auto sink = std::exchange(engine::Log::sink, [](engine::LogLevel, std::string_view) {});
    // "b" throws, so "c" is never reached, and the history loses the composite as a whole rather
    // than the failed part.
    jobs->AddJob(std::make_shared<MultipleJobCommandsInOneJobCommand>(
        std::vector{Make("a"), Make("b", "do"), Make("c")}));
    engine::Log::sink = sink;
    EXPECT_THAT(diary, ElementsAre("do a", "do b"));
    EXPECT_TRUE(jobs->GetUndoActions().empty());
}

}  // namespace
}  // namespace app
