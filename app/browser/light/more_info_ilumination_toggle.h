// One of the colour temperatures of the selected lamp. Switching it off puts the lamp out.
#pragma once

#include "app/home/objects/light_temp.h"
#include "app/ui/widgets/toggle_ui_element.h"

namespace app {

class MoreInfoIluminationToggle final : public DefaultToogleButton {
public:
    LightTemp buttonAction = LightTemp::Neutral;

    static MoreInfoIluminationToggle& Make(engine::SceneObject& row, LightTemp buttonAction);

    void ToggleOn() override;
    void ToggleOff() override;
    void HighLightOn() override {}
    void HighLightOff() override {}
    void OnStart() override;

private:
    void ConfigurePanelLampLightToggle(LightTemp temp, bool isOn);
    void TellLamp();
};

}  // namespace app
