/*
 * Clicks by pointer, press or code all pass through Click(), which does nothing while the button
 * is inactive or not interactable.
 */
#include "engine/ui/button.h"

namespace engine {

void Button::Click() {
    if (IsActive() && IsInteractable()) onClick.Raise();
}

bool Button::OnPointerClick(const Pointer&) {
    Click();
    return true;
}

void Button::TellKind(CommandBuffer& changes) {
    changes.Put(static_cast<uint32_t>(ControlKind::Button));
    changes.Put(IsChosen());
}

}  // namespace engine
