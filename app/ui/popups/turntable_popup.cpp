/*
 * Lays out the turning product above a slider and keeps the two in step. The slider's handler
 * turns the product; a drag on the product comes back through onFrameChange and moves the slider.
 * That doesn't go round in circles, because ShowFrame raises no onFrameChange.
 */
#include "app/ui/popups/turntable_popup.h"

#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"

namespace app {

using namespace engine::build;

void PopupTurntable::Build() {
    Piece card = MakeCard(640);
    const float height = CurrentPlatform() == BuildPlatform::Mobile ? 280 : 420;
    Piece content = Column(card, "Turntable").FillWidth().Gap(16).Padding({0, 0, 18, 0});
    Piece place = Element(content, "Picture").FillWidth().Height(height);
    KeepInSight(card, place, [height] { return height; });
    place.Box(engine::Theme::Current().light, {14});
    Piece product = Element(place, "Product").Stretch(16).Box(engine::Color::Clear());
    turntableAnimator = product.Add<TurntableAnimator>();
    slider = Track(content, 0, 1, Localized("POP_90", "Girar")).FillWidth();
    AddCross(card);
}

// The slider's middle is the first picture; to the right it turns like a drag to the right.
void PopupTurntable::Populate(const Options& args) {
    Popup::Populate({Localized("POP_91", "Vista 360°")});
    turntableAnimator->SetFrames(OptionAt<SpriteAnimator::Frames>(args, 4));
    const int count = static_cast<int>(turntableAnimator->GetFrames().size());
    // Each picture gets one value: 36 pictures make -18 to 17, 35 make -17 to 17.
    slider->SetStep(1).SetRange(static_cast<float>(-(count / 2)), static_cast<float>((count - 1) / 2));
    slider->SetValue(0);
    slider->onChange.Add(this, &PopupTurntable::SliderChangeValue);
    turntableAnimator->onFrameChange.Add(this, &PopupTurntable::TurntableFrameValue);
}

void PopupTurntable::SliderChangeValue(float value) {
    // A slider value of 5 asks for frame -5, which ShowFrame wraps to 31 of 36.
    turntableAnimator->ShowFrame(static_cast<int>(-value));
}

void PopupTurntable::TurntableFrameValue(int frameIndex) {
    const int count = static_cast<int>(turntableAnimator->GetFrames().size());
    // The reverse of SliderChangeValue: of 36 pictures, frame 18 gives -18, while 19 gives 36 - 19
    // = 17, the slider's right end.
    slider->SetValue(static_cast<float>(frameIndex <= count / 2 ? -frameIndex : count - frameIndex));
}

void PopupTurntable::PopupClose() {
    UIEvents::Trigger_PopupKill(PopupType::TURNTABLE);
}

}  // namespace app
