// What people operate, by pointer, keyboard or assistive technology. Every change of state raises the
// control's events, whether by hand or by code, and only when the value really changes.
#pragma once

#include <optional>
#include <string>

#include "engine/time/event.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

struct StateColors {
    Color normal, highlighted, pressed, selected, disabled;
    float multiplier = 1;
    float fade = 0.12f;  // seconds

    static StateColors All(Color color) { return {color, color, color, color, color}; }
};

class Control : public ElementPart, public PointerHandler {
public:
    // Off means no input at all. Groups around it may switch it off too.
    bool IsInteractable() const;
    Control& SetInteractable(bool takesInput);

    // These tint the image of its own element, or another one.
    const StateColors& Colors() const { return colors; }
    Control& SetColors(StateColors newColors);
    Image* Target() const;
    Control& SetTarget(Image* image);
    // These are for the icons and texts in it that have no colour of their own, and for the target's outline.
    const StateColors* ContentColors() const { return contentColors ? &*contentColors : nullptr; }
    Control& SetContentColors(std::optional<StateColors> newColors);
    const StateColors* OutlineColors() const { return outlineColors ? &*outlineColors : nullptr; }
    Control& SetOutlineColors(std::optional<StateColors> newColors, float selectedWidth = 2);
    float SelectedOutline() const { return selectedOutline; }
    // Solid icons and bold texts while it is the chosen one.
    Control& SetEmphasis(bool emphasises);
    bool IsEmphasised() const { return emphasis && IsChosen(); }

    Color Present(const StateColors& states) const;  // the one of its present state

    // What assistive technology calls it: the text it shows, unless set here.
    virtual std::string Name() const;
    Control& SetName(std::string newName);

    // The one of several whose page or panel is open.
    Control& SetChosen(bool isChosen);
    virtual bool IsChosen() const { return chosen; }

    // The keyboard's focus.
    bool IsSelected() const;
    void Select();
    // Where Tab goes from here, in place of the next one on the screen. Shift+Tab still passes by them all.
    Control* Next() const { return next.Get(); }
    Control& SetNext(Control* control);

    void OnEnabled() override;
    void OnDisabled() override;
    bool OnPointerDown(const Pointer&) override;
    bool OnPointerUp(const Pointer&) override;
    void OnPointerEnter(const Pointer&) override;
    void OnPointerExit(const Pointer&) override;

protected:
    Control() = default;
    Control(const Control&) = default;

    void Repaint();  // after a change of state
    bool IsPressed() const { return pressed; }

private:
    friend class Interface;
    friend class PointerTracker;
    friend class ElementGroup;
    void Release();  // the pointer holds something else now
    bool TakesPointer() const override { return true; }
    void Tell(Telling telling) final;
    InterfaceCommand Aspect() const override { return InterfaceCommand::Control; }
    virtual void TellKind(CommandBuffer& changes) = 0;  // see ControlKind

    // What the host tells of keyboard, typing and assistive technology.
    virtual void OnPress() {}
    virtual void OnType(const std::string&) {}
    virtual void OnCommit() {}
    virtual void OnChoose(float) {}
    virtual void OnFocusLost() {}

    StateColors colors = StateColors::All(Color::White());
    std::optional<StateColors> contentColors, outlineColors;
    float selectedOutline = 2;
    Ref<Image> target;
    Ref<Control> next;
    std::string name, toldName;
    bool interactable = true, chosen = false, emphasis = false;
    bool under = false, pressed = false;  // the pointer is over it; holds it
};

}  // namespace engine
