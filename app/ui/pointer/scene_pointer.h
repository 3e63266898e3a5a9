// Who has the pointer in the scene. A press beside the interface is offered to everybody who may want it, the
// newest first. Whoever takes it has it until it is released, and the camera stands still meanwhile; what
// nobody takes moves the camera. A second finger makes a press the camera's; a drag only right after the
// first, which then was the beginning of a pinch.
#pragma once

#include "engine/input/input.h"
#include "engine/object/singleton.h"
#include "engine/time/event.h"

namespace app {

// Deriving from it is enough to be asked.
class PointerUser {
public:
    PointerUser();
    PointerUser(const PointerUser&) : PointerUser() {}
    virtual ~PointerUser();

    // A finger has gone down at InputUtils::position(). True: it is mine.
    virtual bool TakesPress() = 0;
    // The finger has moved away from there: from now on it drags. A press without that is a mere tap.
    virtual void StartDrag() {}
    virtual void Drag() {
    }  // in every frame until the end, the first one included, when all others have moved
    virtual void EndDrag() {}     // lifted: what it has done stays
    virtual void CancelDrag() {}  // broken off: everything goes back to where it was
};

class ScenePointer final : public engine::Singleton<ScenePointer> {
public:
    static inline engine::Event<> OnTaken, OnGivenBack;  // the camera stands still in between

    static constexpr float MOVEMENT_TRIGGER_DISTANCE = 5;  // interface units from which on a press is a drag

    bool IsTaken() const { return owner != nullptr; }
    bool IsDragging() const { return isDragging; }
    bool IsCarrying() const { return isFromInterface; }  // what was picked up there, over the home
    // What was picked up on the interface is carried on by `user`, with the press that still holds it. To let
    // it go over the interface, or where it was picked up, is to break it off.
    void TakeFromInterface(PointerUser& user);
    // What is being dragged is about to go, or the user has thought better of it. False: nothing was.
    bool BreakOff();

    void OnCreated() override;
    void OnFrame() override;
    void OnAfterFrame() override;

private:
    friend class PointerUser;

    void Offer();
    bool IsPinch(const engine::Touch& held) const;
    void Give(PointerUser& user, const engine::Touch& press);
    void GiveBack();

    static inline std::vector<PointerUser*> users;
    PointerUser* owner = nullptr;
    int touch = 0;  // the one that went down
    float screenWidth = 0;
    bool isDragging = false, isFromInterface = false;
};

}  // namespace app
