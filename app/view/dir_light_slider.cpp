/*
 * Turns the sun by the slider's value, its elevation or its azimuth; the degree sign joins the
 * text after the base class has handled the new value.
 */
#include "app/view/dir_light_slider.h"

#include "app/core/world_manager.h"
#include "app/view/directional_light_controller.h"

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
