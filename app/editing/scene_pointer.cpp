/*
 * Lends one press at a time to one of the registered users, and keeps the camera still meanwhile.
 * A press is offered when it begins, becomes a drag once it has moved far enough, and ends in
 * EndDrag or CancelDrag. Each ending goes through GiveBack, which returns the camera to its former
 * mode.
 */
#include "app/editing/scene_pointer.h"

#include <algorithm>

#include "app/game_manager.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/ui/interface.h"

namespace app {

using engine::Input;
using engine::Touch;

PointerUser::PointerUser() {
    ScenePointer::users.push_back(this);
}

PointerUser::~PointerUser() {
    std::erase(ScenePointer::users, this);
    // The derived part is already destroyed here, so the press is given back without calling
    // CancelDrag on it.
    if (ScenePointer::Exists() && ScenePointer::Instance()->owner == this)
        ScenePointer::Instance()->GiveBack();
}

static SceneCameraManager* Cameras() {
    return SceneCameraManager::mainCamera ? SceneCameraManager::mainCamera->Get<SceneCameraManager>()
                                          : nullptr;
}

// Only one finger alone: two belong to the camera.
void ScenePointer::Offer() {
    const auto touches = Input::Touches();
    if (touches.size() != 1 || touches[0].phase != Touch::Phase::Began || touches[0].onInterface) return;
    // Backwards, so that the user created last is asked first.
    for (size_t i = users.size(); i-- > 0;) {
        if (users[i]->TakesPress()) return Give(*users[i], touches[0]);
    }
}

void ScenePointer::TakeFromInterface(PointerUser& user) {
    const auto touches = Input::Touches();
    if (owner || touches.size() != 1 || touches[0].IsOver() || !touches[0].onInterface) return;
    engine::Interface::LetGo(touches[0].id);
    Give(user, touches[0]);
    // This drag starts at once, without waiting for the trigger distance.
    isDragging = isFromInterface = true;
    user.StartDrag();
}

void ScenePointer::Give(PointerUser& user, const Touch& press) {
    owner = &user;
    touch = press.id;
    pressedAt = press.position;
    if (SceneCameraManager* cameras = Cameras()) cameras->SetNullState();
}

void ScenePointer::OnFrame() {
    if (!owner) return Offer();
    const auto touches = Input::Touches();
    const auto held =
        std::find_if(touches.begin(), touches.end(), [&](const Touch& one) { return one.id == touch; });
    if (held == touches.end() || held->phase == Touch::Phase::Cancelled) return BreakOff();
    if (held->IsOver()) {
        // What was pulled out of the interface and let go over it again counts as cancelled.
        if (isFromInterface && engine::Interface::IsPointerOver(held->position)) return BreakOff();
        PointerUser& user = *owner;
        const bool hasDragged = isDragging;
        // Giving back clears the owner and the drag, hence the copies above. The user can then end
        // its drag with the pointer already free.
        GiveBack();
        if (hasDragged) user.EndDrag();
    } else if (!isDragging &&
               engine::Vector2::Distance(held->position, pressedAt) > MOVEMENT_TRIGGER_DISTANCE) {
        isDragging = true;
        owner->StartDrag();
    }
}

void ScenePointer::OnAfterFrame() {
    // The owner is set whenever this is true, since GiveBack clears both together.
    if (isDragging) owner->Drag();
}

void ScenePointer::BreakOff() {
    if (!owner) return;
    PointerUser& user = *owner;
    const bool hasDragged = isDragging;
    GiveBack();
    if (hasDragged) user.CancelDrag();
}

void ScenePointer::GiveBack() {
    owner = nullptr;
    isDragging = isFromInterface = false;
    if (SceneCameraManager* cameras = Cameras()) cameras->SetPreviousMode();
}

}  // namespace app
