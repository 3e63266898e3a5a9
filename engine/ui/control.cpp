/*
 * Keeps the state of a control (interactable, chosen, pointer over it, pressed) and turns it into
 * colours, a spoken name and commands for the display. Pointer handlers and setters change the
 * state and then call Repaint(), which marks the control and the graphics below it to be told
 * again. Those graphics ask Present() for the colour when they are told, so no colour is stored
 * per state change.
 */
#include "engine/ui/control.h"

#include "engine/ui/element_group.h"
#include "engine/ui/interface.h"
#include "engine/ui/label.h"

namespace engine {

bool Control::IsInteractable() const {
    if (!interactable) return false;
    // Starts at the control's own element and goes up to the root. One group that is off is
    // enough, and a group further in can't switch it on again.
    for (const RectTransform* element = &Element(); element; element = element->Parent()) {
        const ElementGroup* group = element->GetParts().group;
        if (group && !group->IsInteractable()) return false;
    }
    return true;
}

Control& Control::SetInteractable(bool takesInput) {
    if (interactable == takesInput) return *this;
    interactable = takesInput;
    // Otherwise it would come back highlighted or pressed when it is switched on again.
    if (!takesInput) under = pressed = false;
    Repaint();
    return *this;
}

// --- Look ---

Control& Control::SetColors(StateColors newColors) {
    colors = newColors;
    Repaint();
    return *this;
}

Image* Control::Target() const {
    // Without a target set, the image on the control's own element serves.
    return target ? target.Get() : Get<Image>();
}

Control& Control::SetTarget(Image* image) {
    target = image;
    Repaint();
    return *this;
}

Control& Control::SetContentColors(std::optional<StateColors> newColors) {
    contentColors = newColors;
    Repaint();
    return *this;
}

Control& Control::SetOutlineColors(std::optional<StateColors> newColors, float selectedWidth) {
    outlineColors = newColors;
    selectedOutline = selectedWidth;
    Repaint();
    return *this;
}

Control& Control::SetEmphasis(bool emphasises) {
    emphasis = emphasises;
    Repaint();
    return *this;
}

// The order decides where several states hold at once: a chosen control that is also pressed shows
// its selected colour. Selected here means chosen, not the keyboard's focus.
Color Control::Present(const StateColors& states) const {
    if (!IsInteractable()) return states.disabled;
    if (IsChosen()) return states.selected;
    if (pressed) return states.pressed;
    return under ? states.highlighted : states.normal;
}

void Control::Repaint() {
    Changed();
    if (!IsActive()) return;  // all is painted when it is shown
    for (Graphic* graphic : Owner().GetAllBelow<Graphic>()) graphic->Repaint();
}

Control& Control::SetChosen(bool isChosen) {
    if (chosen == isChosen) return *this;
    chosen = isChosen;
    Repaint();
    return *this;
}

// --- Name ---

std::string Control::Name() const {
    if (!name.empty()) return name;
    std::string shown;
    // Gathers texts depth first, a parent's before its children's, joined by spaces: "Save", an
    // empty one and "all" give "Save all". It takes itself as a parameter because a lambda can't
    // name itself. Controls further down are left out with all below them, as they have names of
    // their own.
    const auto collect = [&shown](const auto& self, const RectTransform& element) -> void {
        const auto* label = element.Owner().Get<Label>();
        const std::string text = label && label->IsEnabled() ? label->Text() : std::string();
        if (!text.empty()) shown += (shown.empty() ? "" : " ") + text;
        for (const RectTransform* child : element.Children()) {
            if (!child->Owner().Get<Control>()) self(self, *child);
        }
    };
    collect(collect, Element());
    return shown;
}

Control& Control::SetName(std::string newName) {
    name = std::move(newName);
    Changed();
    return *this;
}

void Control::Tell(Telling telling) {
    toldName = Name();
    CommandBuffer& changes = telling.Begin(InterfaceCommand::Control);
    changes.Put(toldName);
    changes.Put(IsInteractable());
    TellKind(changes);
}

// --- Focus and pointer ---

bool Control::IsSelected() const {
    return Interface::Selected() == this;
}

void Control::Select() {
    Interface::Select(this);
}

void Control::OnEnabled() {
    ElementPart::OnEnabled();
    // The pointer may have moved on while it was off, so it starts afresh.
    under = pressed = false;
}

void Control::OnDisabled() {
    // Comes first, so that the focus doesn't stay on a control that is switched off.
    if (IsSelected()) Interface::LoseFocus();
    ElementPart::OnDisabled();
}

Control& Control::SetNext(Control* control) {
    next = control;
    return *this;
}

bool Control::OnPointerDown(const Pointer&) {
    pressed = true;
    Repaint();
    return true;
}

bool Control::OnPointerUp(const Pointer&) {
    Release();
    return true;
}

void Control::Release() {
    if (!pressed) return;
    pressed = false;
    Repaint();
}

void Control::OnPointerEnter(const Pointer&) {
    under = true;
    Repaint();
}

void Control::OnPointerExit(const Pointer&) {
    under = false;
    Repaint();
}

}  // namespace engine
