/*
 * Shows a white image that fades in and out again when the shutter event arrives, 0.1 seconds each
 * way; the second fade starts from the first one's end callback.
 */
#include "app/frame/views/camera_shutter_effect.h"

#include "app/ui/events/bar_events.h"
#include "engine/time/tween.h"

namespace app {

using namespace engine::build;

void CameraShutterEffect::OnCreated() {
    flash = Element(Owner(), "Shutter").Stretch().Box(engine::Color::White()).Hidden();
    flash->SetCatchesPointer(false);
    UIEvents::OnCameraShutter.Add(this, [this] { Fade(0, 1, [this] { Fade(1, 0, {}); }); });
}

void CameraShutterEffect::Fade(float from, float to, std::function<void()> next) {
    constexpr float SECONDS = 0.1f;
    flash->Owner().SetActive(true);
    const auto show = [this](float opacity) {
        flash->SetOpacity(opacity);
        // At opacity 0 the object is switched off, so Fade() must activate it again.
        flash->Owner().SetActive(opacity > 0);
    };
    engine::Tween::Value<float>(Id(), from, to, SECONDS, show, {.onEnd = std::move(next), .realTime = true});
}

}  // namespace app
