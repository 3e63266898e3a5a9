/*
 * Builds a titled slider with its value written beside the title. Make leaves the value's text
 * empty; OnStart sets the range from the stored limits, writes the first value and then listens,
 * so that each change rewrites it.
 */
#include "app/ui/slider_ui_element.h"

#include <fmt/format.h>

namespace app {

using namespace engine::build;

Slider_UIElement& Slider_UIElement::Make(engine::SceneObject& column, const std::string& title, float min,
                                         float max) {
    Piece all = Column(column, title).FillWidth().Gap(2);
    auto& slider = all.Add<Slider_UIElement>();
    Piece texts = Row(all).FillWidth();
    slider.m_sliderTittle = Text(texts, title).FillWidth();
    slider.m_sliderValue = Text(texts, "", {14, 20, 600});
    Track(all, min, max, title);
    slider.m_sliderMinValue = min;
    slider.m_sliderMaxValue = max;
    return slider;
}

void Slider_UIElement::OnStart() {
    m_slider()->SetRange(m_sliderMinValue, m_sliderMaxValue);
    m_sliderValue->SetText(fmt::format("{}", m_slider()->Value()));
    m_slider()->onChange.Add(this, &Slider_UIElement::OnSliderValueChange);
}

void Slider_UIElement::SetSliderValue(float value) {
    // A value beyond the limits is dropped, not clamped: with 0 to 10, asking for 12 leaves the
    // slider as it is.
    if (value >= m_sliderMinValue && value <= m_sliderMaxValue) m_slider()->SetValue(value);
}

void Slider_UIElement::OnSliderValueChange(float newValue) {
    m_sliderValue->SetText(fmt::format("{:.1f}", newValue));
}

}  // namespace app
