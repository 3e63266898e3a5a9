// This run of the application among others: several pages may show it at the same time, and share what they
// store.
#pragma once

#include <functional>
#include <string>

namespace engine {

// Where the host has nothing to tell there are no others, and all that is stored stays.
class Visit {
public:
    virtual ~Visit() = default;

    virtual std::string ProgramDate() { return {}; }  // when the program was built, for people to read

    // --- How it may end ---
    // Whether the files that it stores in that folder outlive it: some browsers refuse, or run out of room.
    virtual bool IsRemembered(const std::string& /*folder*/) { return true; }
    // Then all that was stored so far outlives it, wherever that is possible.
    virtual void Remember(std::function<void()> onDone) { onDone(); }
    virtual void AskBeforeLeaving(bool /*asks*/) {}  // what a LeavingQuestion is for
    virtual int MemoryLimit() { return 0; }          // megabytes that it may take; 0: nobody knows

    // --- Others ---
    virtual std::string Name() { return "alone"; }  // no other one has ever had it
    // Goes on under this name, too, unless another one does already.
    virtual void TakeName(const std::string& /*name*/) {}
    // Then their latest changes are here, and it is known which of them go on: who doesn't has changed
    // nothing since. A browser that can't tell within so many seconds leaves it unknown; then nobody counts
    // as gone.
    virtual void Refresh(double /*patience*/, std::function<void()> onDone) { onDone(); }
    static constexpr double SHORT_PATIENCE = 8;  // of who has something else to do by then
    static constexpr double LONG_PATIENCE = 60;  // and of who hasn't
    virtual bool KnowsOthers() { return true; }
    virtual bool IsGoingOn(const std::string& /*name*/) { return false; }  // another one

    static Visit& Current() {
        static Visit alone;
        return current ? *current : alone;
    }
    static inline Visit* current = nullptr;
};

// People are asked whether they really want to close the page, for as long as one of these exists.
class LeavingQuestion {
public:
    LeavingQuestion() {
        if (questions++ == 0) Visit::Current().AskBeforeLeaving(true);
    }
    ~LeavingQuestion() {
        if (--questions == 0) Visit::Current().AskBeforeLeaving(false);
    }
    LeavingQuestion(const LeavingQuestion&) = delete;
    LeavingQuestion& operator=(const LeavingQuestion&) = delete;

private:
    static inline int questions = 0;
};

}  // namespace engine
