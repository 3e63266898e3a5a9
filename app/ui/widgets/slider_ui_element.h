// A slider below its title and its value.
#pragma once

#include "engine/ui/build.h"

namespace app {

class Slider_UIElement : public engine::Component {
public:
    engine::Ref<engine::Label> m_sliderTittle, m_sliderValue;
    float m_sliderMinValue = 0, m_sliderMaxValue = 1;

    // Puts title, value and slider into a column.
    template <class T = Slider_UIElement>
    static T& Make(engine::SceneObject& column, const std::string& title, float min, float max) {
        T& slider = engine::build::Column(column, title).FillWidth().Gap(2).Add<T>();
        slider.Build(title, min, max);
        return slider;
    }

    engine::Slider* m_slider() const { return Owner().GetBelow<engine::Slider>(engine::Inactive::Include); }
    void SetSliderValue(float value);  // ignored outside of the range
    virtual void OnSliderValueChange(float newValue);

    void OnStart() override;

private:
    void Build(const std::string& title, float min, float max);
};

}  // namespace app
