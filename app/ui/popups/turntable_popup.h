// A product seen from all around, large, to be turned by hand or with a slider.
#pragma once

#include "app/ui/popups/popup.h"
#include "app/ui/popups/turntable_animator.h"

namespace app {

// The third of the opener's arguments are the pictures, in the order of the turn.
class PopupTurntable final : public Popup {
public:
    void Build() override;
    void Populate(const Options& args) override;
    void PopupClose() override;

private:
    void SliderChangeValue(float value);
    void TurntableFrameValue(int frameIndex);

    engine::Ref<TurntableAnimator> turntableAnimator;
    engine::Ref<engine::Slider> slider;
};

}  // namespace app
