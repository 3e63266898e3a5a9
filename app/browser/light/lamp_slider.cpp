/*
 * Shows the current lamp's intensity on the slider, rounded to a tenth, and sends out only the
 * changes that start at the slider. Both directions share lampValue: showing a lamp stores the
 * value before the slider moves, so a callback from that move finds nothing new and triggers no
 * event.
 */
#include "app/browser/light/lamp_slider.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/core/texts/localization_helper.h"
#include "app/home/objects/light_controller.h"
#include "app/view/light/lamp_light_controller.h"
#include "app/view/light/light_events.h"
#include "app/view/scenery.h"

namespace app {

LampSlider& LampSlider::Make(engine::SceneObject& column) {
    return Slider_UIElement::Make<LampSlider>(column, Localized("ENV_13", "Intensidad"), 0.1f, 3);
}

void LampSlider::OnStart() {
    Slider_UIElement::OnStart();
    UIEvents::OnConfigurePanelLampLightSlider.Add(this, &LampSlider::ConfigurePanelLampLightSlider);
    const auto lamp = Scenery::Instance().lampLightController->CurrentLightController;
    // The event may have come before this slider listened, so a lamp that is already current is
    // read here.
    if (lamp) ConfigurePanelLampLightSlider(lamp->CurrentIntensity);
}

// Being shown doesn't change a lamp, even one whose intensity the slider can't show exactly.
void LampSlider::ConfigurePanelLampLightSlider(float value) {
    // 0.87 becomes 8.7, rounds to 9 and shows as 0.9.
    lampValue = std::clamp(std::round(value * 10) / 10, m_sliderMinValue, m_sliderMaxValue);
    SetSliderValue(lampValue);
}

void LampSlider::OnSliderValueChange(float newValue) {
    Slider_UIElement::OnSliderValueChange(newValue);
    // The new value is stored either way; the old one decides whether the lamps are told.
    if (std::exchange(lampValue, newValue) != newValue) SceneEvents::Trigger_SetLampIntensity(newValue);
}

}  // namespace app
