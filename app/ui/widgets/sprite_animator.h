// Shows pictures one after the other, over and over.
#pragma once

#include <vector>

#include "engine/ui/graphic.h"

namespace app {

// Plays while its object is shown.
class SpriteAnimator : public engine::Component {
public:
    int animFPS = 24;
    std::vector<engine::Shared<engine::Sprite>> frames;
    engine::Ref<engine::Image> myImage;  // unless set, that of its own object

    void PlayAnimation();
    void StopAnimation() { loop.Stop(); }
    bool IsPlaying() const { return loop.IsRunning(); }

    void OnEnabled() override { PlayAnimation(); }
    void OnDisabled() override { StopAnimation(); }

protected:
    virtual engine::Routine AnimLoop();

private:
    engine::RoutineHandle loop;
};

}  // namespace app
