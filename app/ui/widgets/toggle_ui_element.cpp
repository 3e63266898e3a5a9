#include "app/ui/widgets/toggle_ui_element.h"

namespace app {

void Toggle_UIElement::OnCreated() {
    m_toggle()->onChange.Add(this, &Toggle_UIElement::OnToggleValueChange);
    m_toggle()->SetOn(false);
}

void Toggle_UIElement::OnToggleValueChange(bool value) {
    value ? ToggleOn() : ToggleOff();
}

void Toggle_UIElement::OnPointerEnter(const engine::Pointer&) {
    if (!m_toggle()->IsOn()) HighLightOn();
}

void Toggle_UIElement::OnPointerExit(const engine::Pointer&) {
    if (!m_toggle()->IsOn()) HighLightOff();
}

void DefaultToogleButton::Build(engine::ToggleGroup& group) {
    const auto& theme = engine::Theme::Current();
    m_normalColor = m_highlightedColor = theme.ink;
    m_selectedColor = theme.active;
    icon = Owner().GetBelow<engine::Icon>(engine::Inactive::Include);
    label = Owner().GetBelow<engine::Label>(engine::Inactive::Include);
    label->SetFontSize(12).SetOverflow(engine::Overflow::Show);
    m_toggle()->SetGroup(&group);
}

void DefaultToogleButton::Paint(engine::Color frame, engine::Color content) {
    if (frameImage) frameImage->SetColor(frame);
    if (icon) icon->SetColor(content);
    if (label) label->SetColor(content);
}

}  // namespace app
