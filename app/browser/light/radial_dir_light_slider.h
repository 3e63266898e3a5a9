// A dial that turns the sun: a half circle for its height, a full one for its direction.
#pragma once

#include "app/view/light/dir_light_rotation_type.h"
#include "engine/ui/build.h"

namespace app {

// On a card with the dial, its value and its title.
class RadialDirLightSlider final : public engine::Component {
public:
    DirLightRotationType sunRotationType = DirLightRotationType::Horizontal;
    engine::Ref<engine::Label> sliderValueText, tittleText;

    static RadialDirLightSlider& Make(engine::SceneObject& parent, DirLightRotationType sunRotationType);

    engine::Slider& Dial() const { return *Owner().GetBelow<engine::Slider>(engine::Inactive::Include); }
    void SetSliderValue(float value) { Dial().SetValue(value); }
    void OnSliderValueChange(float newValue);

    void OnStart() override;

private:
    float SunAngle() const;
    void FollowSun() { SetSliderValue(SunAngle()); }
};

}  // namespace app
