// One of the sun's presets, to be chosen by hand.
#pragma once

#include "app/ui/widgets/toggle_ui_element.h"
#include "app/view/light/light_mode.h"

namespace app {

class DirLightToggle final : public DefaultToogleButton {
public:
    LightMode lightMode = LightMode::sunny;

    static DirLightToggle& Make(engine::SceneObject& row, LightMode lightMode);

    void ToggleOn() override;  // changes the light
    void HighLightOn() override {}
    void HighLightOff() override {}
    void OnStart() override;

private:
    void LightToggleEvent(LightMode previous, LightMode current);
};

}  // namespace app
