// How strong the selected lamp is.
#pragma once

#include "app/ui/widgets/slider_ui_element.h"

namespace app {

class LampSlider final : public Slider_UIElement {
public:
    static LampSlider& Make(engine::SceneObject& column);

    void OnSliderValueChange(float newValue) override;
    void OnStart() override;

private:
    void ConfigurePanelLampLightSlider(float value);

    float lampValue = 0;  // what the lamp has, as far as the slider can show it
};

}  // namespace app
