/*
 * Zooms and moves a picture within its parent. Pinches and drags work out a new scale and position
 * from the picture's present ones, and both go through Place, which sets the limits. Until Watch
 * has been called they change nothing.
 */
#include "app/render/viewing/closer_look.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/ui/element_group.h"

namespace app {

using engine::Vector2;

void CloserLook::OnCreated() {
    Owner().GetOrAdd<engine::ElementGroup>().SetTakesPinches(true);
}

void CloserLook::Watch(engine::RectTransform& newPicture) {
    picture = newPicture;
    Place(1, {});
}

// What is between the fingers stays there.
bool CloserLook::OnPinch(const engine::Pointer& pointer) {
    constexpr float NEAREST = 8;
    if (!picture) return false;
    const float before = picture->Scale().x, scale = std::clamp(before * pointer.pinch, 1.0f, NEAREST);
    const Vector2 fingers = pointer.position - picture->Parent()->OnScreen().Center();
    // With the fingers at 100, the picture at 0 and the scale going from 1 to 2, way is -100 and
    // the new position 100 - 200 = -100. The point under the fingers is still at 100.
    const Vector2 way = picture->AnchoredPosition() + pointer.movement - fingers;
    Place(scale, fingers + way * (scale / before));
    return true;
}

bool CloserLook::OnDrag(const engine::Pointer& pointer) {
    // OnPinch already adds the movement, so with two fingers it would count twice.
    const bool isPinch = engine::Input::Touches().size() > 1;
    if (picture && !isPinch) Place(picture->Scale().x, picture->AnchoredPosition() + pointer.movement);
    return true;
}

// Its edges never leave the room that it was fitted into.
void CloserLook::Place(float scale, Vector2 middle) {
    // Half of what sticks out: 300 wide at scale 2 in a room of 400 may move by 100 either way.
    // Where nothing sticks out, the picture is centred.
    const Vector2 beyond = (picture->Size() * scale - picture->Parent()->Size()) / 2;
    const auto within = [](float way, float limit) { return limit > 0 ? std::clamp(way, -limit, limit) : 0; };
    picture->SetScale({scale, scale});
    picture->SetAnchoredPosition({within(middle.x, beyond.x), within(middle.y, beyond.y)});
}

}  // namespace app
