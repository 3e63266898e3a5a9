// A product seen from all around: it turns with the pointer that drags it, and once a little by itself, to
// show that it can.
#pragma once

#include "app/ui/widgets/sprite_animator.h"
#include "engine/time/event.h"
#include "engine/ui/pointer.h"

namespace app {

// PlayAnimation() shows the hint.
class TurntableAnimator final : public SpriteAnimator, public engine::PointerHandler {
public:
    void ShowFrame(int frameIndex);    // goes on around, either way
    engine::Event<int> onFrameChange;  // by a drag

    void OnEnabled() override {}
    bool OnDragStart(const engine::Pointer& pointer) override;
    bool OnDrag(const engine::Pointer& pointer) override;

private:
    engine::Routine AnimLoop() override;

    int draggedFrom = 0;  // the frame that the drag began with
};

}  // namespace app
