/*
 * Ties a part to the rectangle on its object, marking it for the display when it changes and
 * withdrawing it when it is disabled.
 */
#include "engine/ui/element_part.h"

#include "engine/ui/interface.h"

namespace engine {

RectTransform& ElementPart::Element() const {
    return Owner().GetOrAdd<RectTransform>();
}

void ElementPart::OnEnabled() {
    changed = true;
    Element().PartsChanged();
}

void ElementPart::OnDisabled() {
    // Get() rather than Element(), which would add a new rectangle if there were none.
    RectTransform* element = Get<RectTransform>();
    if (!element) return;
    if (element->derived.number && Aspect() != InterfaceCommand{}) {
        Interface::Forget(element->derived.number, Aspect());
    }
    element->PartsChanged();
}

void ElementPart::Changed() {
    changed = true;
    if (RectTransform* element = Get<RectTransform>()) element->MarkForShow();
}

void ElementPart::ContentChanged() {
    changed = true;
    if (RectTransform* element = Get<RectTransform>()) element->ContentChanged();
}

}  // namespace engine
