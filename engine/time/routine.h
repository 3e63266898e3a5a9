// Work that spans frames, written as the sentence that describes it:
//     engine::Routine Clock::Tick() {
//         for (;;) { co_await engine::RealSeconds(1); ShowTime(); }
//     }
// Components start theirs with StartRoutine; the first pass runs inside that call.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "engine/object/object.h"
#include "engine/time/coroutine.h"
#include "engine/time/promise.h"

namespace engine {

// What a routine waits for. Everything but the end of the frame is looked at once a frame, from the next one
// on.
struct Wait {
    enum class Kind { Nothing, NextFrame, SceneTime, RealTime, Condition, EndOfFrame };
    Kind kind = Kind::Nothing;
    double seconds = 0;
    std::function<bool()> condition{};
};
inline Wait NextFrame() {
    return {Wait::Kind::NextFrame};
}
inline Wait Seconds(double scene) {
    return {Wait::Kind::SceneTime, scene};
}
inline Wait RealSeconds(double real) {
    return {Wait::Kind::RealTime, real};
}
inline Wait Until(std::function<bool()> condition) {
    return {Wait::Kind::Condition, 0, std::move(condition)};
}
inline Wait EndOfFrame() {
    return {Wait::Kind::EndOfFrame};
}

// Returned by a coroutine function. It does nothing until it is started or awaited by another routine.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() {
        if (handle) handle.destroy();
    }

    // Awaiting a routine runs it as part of the present one; what it throws arrives here.
    bool await_ready() const { return !handle || handle.done(); }
    void await_suspend(Handle parent);
    void await_resume() const;

private:
    friend class Routines;
    explicit Routine(Handle coroutine) : handle(coroutine) {}
    Handle handle;
};

// A started routine. A copy of the handle means the same one; an ended one is harmless.
struct RoutineHandle {
    uint64_t number = 0;

    bool IsRunning() const;
    void Stop() const;
};

// Runs the started routines, in the order in which they were started.
class Routines {
public:
    struct Task;

    // Runs the first pass at once. The routine ends with its owner; nobody's ends by itself or by its handle.
    static RoutineHandle Start(Routine routine, ObjectId owner = {});
    // Keeps the function, and so what it has captured, for as long as the routine runs.
    static RoutineHandle Start(std::function<Routine()> function, ObjectId owner = {});
    static void StopAllOf(ObjectId owner);
    static void StopEverything();

    // For the frame: those due now, and those that wait for its end.
    static void Resume();
    static void ResumeAtEndOfFrame();
};

struct Routine::promise_type {
    Routines::Task* task = nullptr;
    Handle parent;
    std::exception_ptr error;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    suspend_always initial_suspend() noexcept { return {}; }
    suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    struct WaitAwaiter {
        Wait wait;
        bool await_ready() const { return false; }
        void await_suspend(Handle waiting);
        void await_resume() const {}
    };
    template <class T>
    struct PromiseAwaiter {
        Promise<T> promise;
        bool await_ready() const { return !promise.IsPending(); }
        void await_suspend(Handle waiting) {
            WaitAwaiter{Until([settled = promise] { return !settled.IsPending(); })}.await_suspend(waiting);
        }
        const Promise<T>& await_resume() const { return promise; }
    };

    WaitAwaiter await_transform(Wait wait) { return {std::move(wait)}; }
    // Goes on once the promise is settled, either way, and answers the promise itself.
    template <class T>
    PromiseAwaiter<T> await_transform(Promise<T> promise) {
        return {std::move(promise)};
    }
    Routine&& await_transform(Routine&& routine) { return std::move(routine); }
};

}  // namespace engine
