/*
 * Gives a press in the scene to one PointerUser and turns the finger's way into its drag calls.
 * While nobody is the owner, OnFrame() offers new presses; afterwards it judges the held finger,
 * and OnAfterFrame() passes the drag on. Every end goes through GiveBack(), which clears the
 * shared state before EndDrag() or CancelDrag() is called.
 */
#include "app/ui/pointer/scene_pointer.h"

#include <algorithm>

#include "app/ui/events/popup_events.h"
#include "engine/ui/interface.h"

namespace app {

using engine::Input;
using engine::Touch;

PointerUser::PointerUser() {
    ScenePointer::users.push_back(this);
}

// An owner that goes gets no CancelDrag(): its derived part is already destroyed here.
PointerUser::~PointerUser() {
    std::erase(ScenePointer::users, this);
    if (ScenePointer::Exists() && ScenePointer::Instance()->owner == this)
        ScenePointer::Instance()->GiveBack();
}

static float ScreenWidth() {
    return engine::Host::Current().display.Shape().size.x;
}

void ScenePointer::OnCreated() {
    // Nobody sees any longer what he drags.
    UIEvents::OnPopupOpen.Add(this, [this](auto&&...) { BreakOff(); });
}

// Only a lone finger in the frame of its landing is offered, so a press that nobody took isn't
// offered again later.
void ScenePointer::Offer() {
    const auto touches = Input::Touches();
    if (touches.size() != 1 || touches[0].phase != Touch::Phase::Began || touches[0].onInterface) return;
    for (size_t i = users.size(); i-- > 0;) {
        if (users[i]->TakesPress()) return Give(*users[i], touches[0]);
    }
}

// The straight distance from the beginning, and strictly more than the limit: 5 is still a tap,
// 5.1 a drag.
static bool HasMoved(const Touch& held) {
    return engine::Vector2::Distance(held.position, held.beganAt) > ScenePointer::MOVEMENT_TRIGGER_DISTANCE;
}

// Its first finger lands a moment early and may have slipped.
bool ScenePointer::IsPinch(const Touch& held) const {
    // Expects `held` to be among the touches, so back() exists. During a drag a second finger
    // counts only in the frame it lands in, and by the events' times: 0.1 seconds after the first
    // is a pinch, 0.4 is not.
    constexpr double MOMENT = 0.3;  // seconds
    const Touch& latest = Input::Touches().back();
    const bool isEarly = latest.phase == Touch::Phase::Began && latest.beganTime - held.beganTime < MOMENT;
    return latest.id != held.id && !isFromInterface && (!isDragging || isEarly);
}

void ScenePointer::TakeFromInterface(PointerUser& user) {
    const auto touches = Input::Touches();
    if (owner || touches.size() != 1 || touches[0].IsOver() || !touches[0].onInterface) return;
    engine::Interface::LetGo(touches[0].id);
    // Set before Give() raises OnTaken, so that listeners already see a drag that is being
    // carried.
    isDragging = isFromInterface = true;
    Give(user, touches[0]);
    user.StartDrag();
}

void ScenePointer::Give(PointerUser& user, const Touch& press) {
    owner = &user;
    touch = press.id;
    screenWidth = ScreenWidth();
    OnTaken.Raise();
}

void ScenePointer::OnFrame() {
    if (!owner) return Offer();
    const auto touches = Input::Touches();
    const auto held =
        std::find_if(touches.begin(), touches.end(), [&](const Touch& one) { return one.id == touch; });
    const bool isLost = held == touches.end() || held->phase == Touch::Phase::Cancelled;
    const bool isTurned = ScreenWidth() != screenWidth;  // something else is below the finger now
    const bool isPinch = !isLost && IsPinch(*held);
    const bool isPutBack = !isLost && held->IsOver() && isFromInterface &&
                           (!HasMoved(*held) || engine::Interface::IsPointerOver(held->position));
    // Asked before the plain release, because a carried thing that is put back is also over, but
    // must be cancelled and not ended.
    if (isLost || isTurned || isPinch || isPutBack) {
        BreakOff();
    } else if (held->IsOver()) {
        // Kept aside, since GiveBack() clears both. A mere tap ends without any call.
        PointerUser& user = *owner;
        const bool hasDragged = isDragging;
        GiveBack();
        if (hasDragged) user.EndDrag();
    } else if (!isDragging && HasMoved(*held)) {
        isDragging = true;
        owner->StartDrag();
    }
}

void ScenePointer::OnAfterFrame() {
    if (isDragging) owner->Drag();
}

bool ScenePointer::BreakOff() {
    if (!owner) return false;
    PointerUser& user = *owner;
    const bool hasDragged = isDragging;
    GiveBack();
    if (hasDragged) user.CancelDrag();
    return hasDragged;
}

void ScenePointer::GiveBack() {
    owner = nullptr;
    isDragging = isFromInterface = false;
    OnGivenBack.Raise();
}

}  // namespace app
