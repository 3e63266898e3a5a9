#include "app/ui/widgets/slider_ui_element.h"

#include <fmt/format.h>

namespace app {

using namespace engine::build;

void Slider_UIElement::Build(const std::string& title, float min, float max) {
    Piece texts = Row(Owner()).FillWidth();
    m_sliderTittle = Text(texts, title).FillWidth();
    m_sliderValue = Text(texts, "", {14, 20, 600});
    Track(Owner(), min, max, title);
    m_sliderMinValue = min;
    m_sliderMaxValue = max;
}

void Slider_UIElement::OnStart() {
    m_slider()->SetRange(m_sliderMinValue, m_sliderMaxValue);
    m_sliderValue->SetText(fmt::format("{}", m_slider()->Value()));
    m_slider()->onChange.Add(this, &Slider_UIElement::OnSliderValueChange);
}

void Slider_UIElement::SetSliderValue(float value) {
    if (value >= m_sliderMinValue && value <= m_sliderMaxValue) m_slider()->SetValue(value);
}

void Slider_UIElement::OnSliderValueChange(float newValue) {
    m_sliderValue->SetText(fmt::format("{:.1f}", newValue));
}

}  // namespace app
