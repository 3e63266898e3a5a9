#include "app/ui/widgets/sprite_animator.h"

#include "engine/ui/build.h"

namespace app {

using namespace engine::build;

void SpriteAnimator::SetFrames(Frames pictures) {
    StopAnimation();
    for (const auto& layer : layers) engine::Scene::Destroy(&layer->Owner());
    layers.clear();
    frames = std::move(pictures);
    for (const auto& frame : frames) {
        Piece layer = Element(Owner(), "Frame").Stretch();
        layer.Add<engine::Image>().SetSprite(frame).SetKeepsAspect(true).SetCatchesPointer(false);
        layers.push_back(layer.Add<engine::ElementGroup>().SetOpacity(0));
    }
    shown = 0;
    if (!frames.empty()) ShowPicture(0);
}

void SpriteAnimator::ShowPicture(int index) {
    layers[static_cast<size_t>(shown)]->SetOpacity(0);
    shown = index;
    layers[static_cast<size_t>(shown)]->SetOpacity(1);
}

void SpriteAnimator::PlayAnimation() {
    StopAnimation();
    if (!frames.empty()) loop = StartRoutine(AnimLoop());
}

engine::Routine SpriteAnimator::AnimLoop() {
    // The first picture is what was there before it moved.
    for (int i = 1;; ++i) {
        ShowPicture(i % static_cast<int>(frames.size()));
        co_await engine::Seconds(1.0 / animFPS);
    }
}

}  // namespace app
