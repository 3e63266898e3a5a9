/*
 * Chooses which picture of a turn to show, from a drag's whole way or from a short timed hint, and
 * passes both through ShowFrame, which wraps the index. Drags report a new picture through
 * onFrameChange; ShowFrame by itself doesn't.
 */
#include "app/ui/popups/turntable_animator.h"

#include <cmath>

#include "engine/input/input.h"

namespace app {

static constexpr float MOUSE_DISTANCE_FRAME = 25;  // units of a drag that turn it by one picture
static constexpr double TIME_TO_WAIT_START_ANIMATION = 0.5, STEP = 1.0 / 20;
static constexpr int FRAMES_TO_START_ANIMATION = 2, FRAMES_TO_END_ANIMATION = -3;

void TurntableAnimator::ShowFrame(int frameIndex) {
    const int count = static_cast<int>(GetFrames().size());
    // The second remainder is for negative indexes: with 36 pictures, -1 % 36 is -1, and (-1 + 36)
    // % 36 gives 35.
    if (count > 0) ShowPicture((frameIndex % count + count) % count);
}

engine::Routine TurntableAnimator::AnimLoop() {
    ShowFrame(FRAMES_TO_START_ANIMATION);
    co_await engine::Seconds(TIME_TO_WAIT_START_ANIMATION);
    for (int i = FRAMES_TO_START_ANIMATION; i >= FRAMES_TO_END_ANIMATION; --i) {
        ShowFrame(i);
        co_await engine::Seconds(STEP);
    }
}

// A finger that moves up or down scrolls what the picture lies in.
bool TurntableAnimator::OnDragStart(const engine::Pointer& pointer) {
    const engine::Vector2 way = pointer.position - pointer.pressedAt;
    if (!engine::Input::IsByMouse() && std::fabs(way.x) <= std::fabs(way.y)) return false;
    draggedFrom = Shown();
    return OnDrag(pointer);
}

bool TurntableAnimator::OnDrag(const engine::Pointer& pointer) {
    if (IsPlaying()) return true;
    const float way = pointer.position.x - pointer.pressedAt.x;
    const int before = Shown();
    // Floor, unlike a cast alone, rounds towards the left: -12 units make -0.48, so -1, and the
    // picture goes one on.
    ShowFrame(draggedFrom - static_cast<int>(std::floor(way / MOUSE_DISTANCE_FRAME)));
    if (Shown() != before) onFrameChange.Raise(Shown());
    return true;
}

}  // namespace app
