/*
 * Hands a slider's value to the sun as one of its two angles, once the base class has dealt with
 * it and the number shown has its sign.
 */
#include "app/view/light/dir_light_slider.h"

#include "app/view/light/directional_light_controller.h"
#include "app/world_manager.h"

namespace app {

void DirLightSlider::OnSliderValueChange(float newValue) {
    Slider_UIElement::OnSliderValueChange(newValue);
    m_sliderValue->SetText(m_sliderValue->Text() + "º");
    DirectionalLightController& sun = *WorldManager::Instance()->m_dirLightController;
    if (m_rotationType == DirLightRotationType::Vertical) {
        sun.SetXAxisRotation(newValue);
    } else {
        sun.SetYAxisRotation(newValue);
    }
}

}  // namespace app
