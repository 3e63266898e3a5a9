// Shows pictures one after the other, over and over.
#pragma once

#include <vector>

#include "engine/ui/element_group.h"
#include "engine/ui/graphic.h"

namespace app {

// Plays while its object is shown.
class SpriteAnimator : public engine::Component {
public:
    using Frames = std::vector<engine::Shared<engine::Sprite>>;

    int animFPS = 24;

    void SetFrames(Frames pictures);
    const Frames& GetFrames() const { return frames; }
    int Shown() const { return shown; }

    void PlayAnimation();
    void StopAnimation() { loop.Stop(); }
    bool IsPlaying() const { return loop.IsRunning(); }

    void OnEnabled() override { PlayAnimation(); }
    void OnDisabled() override { StopAnimation(); }

protected:
    void ShowPicture(int index);
    virtual engine::Routine AnimLoop();

private:
    Frames frames;
    // Each picture has an element of its own: a display takes a moment to show one that it doesn't have yet.
    std::vector<engine::Ref<engine::ElementGroup>> layers;
    int shown = 0;
    engine::RoutineHandle loop;
};

}  // namespace app
