// A straight slider that turns the sun, where there is no room for a dial.
#pragma once

#include "app/ui/widgets/slider_ui_element.h"
#include "app/view/light/dir_light_rotation_type.h"

namespace app {

class DirLightSlider final : public Slider_UIElement {
public:
    // Named after the way the slider lies, not the sun's axis: Vertical sets the height, Horizontal the
    // direction.
    DirLightRotationType m_rotationType = DirLightRotationType::Horizontal;

    void OnSliderValueChange(float newValue) override;
};

}  // namespace app
