#include "app/ui/widgets/sprite_animator.h"

namespace app {

void SpriteAnimator::PlayAnimation() {
    StopAnimation();
    if (frames.empty()) return;
    if (!myImage) {
        myImage = Get<engine::Image>();
        myImage->SetKeepsAspect(true);
    }
    loop = StartRoutine(AnimLoop());
}

engine::Routine SpriteAnimator::AnimLoop() {
    // The first picture is what was there before it moved.
    for (size_t i = 1;; ++i) {
        myImage->SetSprite(frames[i % frames.size()]);
        co_await engine::Seconds(1.0 / animFPS);
    }
}

}  // namespace app
