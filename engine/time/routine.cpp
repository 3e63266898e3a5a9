#include "engine/time/routine.h"

#include <algorithm>
#include <vector>

#include "engine/time/clock.h"
#include "engine/time/log.h"

namespace engine {

struct Routines::Task {
    uint64_t number = 0;
    ObjectId owner;
    Routine root;
    Routine::Handle current;  // the innermost of the routines that await one another
    Wait wait;
    double dueTime = 0;
    uint64_t startFrame = 0;  // of the present wait
    bool running = false;
    bool stopped = false;

    bool IsDue() const;
    void Run();
};

namespace {

// In the order of starting. Ended tasks leave a gap until the pass is over.
std::vector<std::unique_ptr<Routines::Task>> tasks;
uint64_t lastNumber = 0;
int passes = 0;

// A routine that is stopped while it runs ends at its next wait: its frame can't be destroyed under its feet.
void End(std::unique_ptr<Routines::Task>& task) {
    task->stopped = true;
    if (!task->running) {
        const auto ended = std::move(task);  // out of the list first: what it held may look at the list
    }
}

void ForgetEnded() {
    if (passes == 0) std::erase(tasks, nullptr);
}

template <class Condition>
void ResumeThose(Condition isDue) {
    ++passes;
    // Tasks started meanwhile had their first pass already; they only join at the end of the list.
    const size_t count = tasks.size();
    for (size_t i = 0; i < count; ++i) {
        if (tasks[i] && !tasks[i]->running && isDue(*tasks[i])) {
            Routines::Task* task = tasks[i].get();
            task->Run();
            if (task->stopped) End(tasks[i]);
        }
    }
    --passes;
    ForgetEnded();
}

}  // namespace

bool Routines::Task::IsDue() const {
    if (wait.kind == Wait::Kind::EndOfFrame || Frame::Count() <= startFrame) return false;
    if (wait.kind == Wait::Kind::SceneTime) return Frame::Time() >= dueTime;
    if (wait.kind == Wait::Kind::RealTime) return Frame::RealTime() >= dueTime;
    if (wait.kind != Wait::Kind::Condition) return true;
    bool met = true;  // a condition that throws is over too, and logged
    Guarded("Routine's condition", [&] { met = wait.condition(); });
    return met;
}

void Routines::Task::Run() {
    running = true;
    wait = {};
    while (!stopped) {
        current.resume();
        if (!current.done()) {
            // Either a wait, or an inner routine has become the current one and runs now.
            if (wait.kind != Wait::Kind::Nothing) break;
            continue;
        }
        if (!current.promise().parent) {
            if (const auto error = current.promise().error) {
                Guarded("Routine", [&] { std::rethrow_exception(error); });
            }
            stopped = true;
        } else {
            current = current.promise().parent;
        }
    }
    running = false;
}

RoutineHandle Routines::Start(Routine routine, ObjectId owner) {
    auto made = std::make_unique<Task>(Task{++lastNumber, owner, std::move(routine), {}, {}});
    Task* task = made.get();
    task->current = task->root.handle;
    task->current.promise().task = task;
    tasks.push_back(std::move(made));
    const uint64_t number = task->number;
    ++passes;
    task->Run();
    --passes;
    if (task->stopped) {
        End(*std::find_if(tasks.begin(), tasks.end(), [task](const auto& one) { return one.get() == task; }));
        ForgetEnded();
    }
    return {number};
}

RoutineHandle Routines::Start(std::function<Routine()> function, ObjectId owner) {
    // The coroutine refers to the captures of the very function object it was called on.
    const auto kept = std::make_shared<std::function<Routine()>>(std::move(function));
    struct Holder {
        static Routine Run(std::shared_ptr<std::function<Routine()>> callable) { co_await (*callable)(); }
    };
    return Start(Holder::Run(kept), owner);
}

void Routines::StopAllOf(ObjectId owner) {
    ++passes;
    for (size_t i = 0; i < tasks.size(); ++i) {
        if (tasks[i] && tasks[i]->owner == owner) End(tasks[i]);
    }
    --passes;
    ForgetEnded();
}

void Routines::StopEverything() {
    ++passes;
    for (size_t i = 0; i < tasks.size(); ++i) {
        if (tasks[i]) End(tasks[i]);
    }
    --passes;
    ForgetEnded();
}

void Routines::Resume() {
    ResumeThose([](const Task& task) { return task.IsDue(); });
}

void Routines::ResumeAtEndOfFrame() {
    ResumeThose([](const Task& task) { return task.wait.kind == Wait::Kind::EndOfFrame; });
}

bool RoutineHandle::IsRunning() const {
    return std::any_of(tasks.begin(), tasks.end(),
                       [this](const auto& task) { return task && task->number == number && !task->stopped; });
}

void RoutineHandle::Stop() const {
    const uint64_t wanted = number;  // what ends may take this handle with it
    ++passes;
    for (size_t i = 0; i < tasks.size(); ++i) {
        if (tasks[i] && tasks[i]->number == wanted) End(tasks[i]);
    }
    --passes;
    ForgetEnded();
}

void Routine::await_suspend(Handle parent) {
    handle.promise().parent = parent;
    handle.promise().task = parent.promise().task;
    parent.promise().task->current = handle;
}

void Routine::await_resume() const {
    if (handle && handle.promise().error) std::rethrow_exception(handle.promise().error);
}

void Routine::promise_type::WaitAwaiter::await_suspend(Handle waiting) {
    Routines::Task& task = *waiting.promise().task;
    task.wait = std::move(wait);
    task.startFrame = Frame::Count();
    task.dueTime =
        task.wait.seconds + (task.wait.kind == Wait::Kind::SceneTime ? Frame::Time() : Frame::RealTime());
}

}  // namespace engine
