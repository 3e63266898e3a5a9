#include "app/ui/widgets/default_button.h"

namespace app {

engine::Button& DefaultButton::myButton() const {
    return *engine::Ref(Owner().GetBelow<engine::Button>(engine::Inactive::Include));
}

void DefaultButton::DisableIcon() {
    if (icon) icon->Owner().SetActive(false);
    if (childLayoutGroup) childLayoutGroup->SetAlignment(engine::Align::Center);
}

void DefaultButton::SetElementsSize(float factor) {
    auto& rect = myButton().Element();
    rect.SetSize(rect.Size() * factor);
    if (label) label->SetFontSize(label->Style().size * factor);
}

void DefaultButtonOverlay::HighLightOn() {
    Paint(engine::Color::White(), true);
}

void DefaultButtonOverlay::HighLightOff() {
    Paint(overlayColor, false);
}

void DefaultButtonOverlay::Paint(engine::Color content, bool showsOverlay) {
    if (overlay) {
        overlay->SetActive(showsOverlay);
        overlay->Get<engine::Image>()->SetColor(overlayColor);
    }
    if (icon) icon->SetColor(content);
    if (label) label->SetColor(content);
}

}  // namespace app
