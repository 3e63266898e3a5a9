// What people operate, by pointer, keyboard or assistive technology. All state changes raise the control's
// events, by hand or by code, and only when the value really changes.
#pragma once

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
    bool IsInteractable() const;  // also asks the groups around it
    Control& SetInteractable(bool takesInput);

    // Tints the image of its own element, or the one given here.
    const StateColors& Colors() const { return colors; }
    Control& SetColors(StateColors newColors);
    Control& SetTarget(Image* image);
    // The colours that icons and texts below take on, and the outline; none: they keep their own.
    Control& SetContentColors(std::optional<StateColors> newColors);
    Control& SetOutlineColors(std::optional<StateColors> newColors, float selectedWidth = 2);

    // What assistive technology calls it; unless set, the text it shows.
    std::string Name() const;
    Control& SetName(std::string newName);

    // Keeps the look of the chosen one, such as the button of the open panel.
    bool IsMarked() const { return marked; }
    Control& SetMarked(bool isMarked);

    bool IsSelected() const;  // has the keyboard focus
    void Select();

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
    virtual bool IsChosen() const { return marked; }

private:
    friend class Interface;
    bool TakesPointer() const override { return true; }
    void Tell(CommandBuffer& changes, uint32_t element) final;
    virtual void TellKind(CommandBuffer& changes) = 0;
    // What the host tells: pressed by key or assistive technology, another text, another value.
    virtual void OnPress() {}
    virtual void OnType(const std::string&) {}
    virtual void OnCommit() {}
    virtual void OnChoose(float) {}

    StateColors colors = StateColors::All(Color::White());
    std::optional<StateColors> contentColors, outlineColors;
    float selectedOutline = 2;
    Ref<Image> target;
    std::string name;
    bool interactable = true, marked = false;
    bool under = false, pressed = false;
};

class Button final : public Control {
public:
    Event<> onClick;
    void Click();  // as if pressed by hand

    bool OnPointerClick(const Pointer&) override;

private:
    void TellKind(CommandBuffer& changes) override;
    void OnPress() override { Click(); }
};

// Holds the toggles of which one at most is on. The others' "off" arrives before the new "on".
class ToggleGroup final : public Component {
public:
    bool allowsNone = false;  // the one that is on can be switched off by hand

    class Toggle* On() const;
    const std::vector<Ref<Toggle>>& Toggles() const { return toggles; }

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

class Toggle final : public Control {
public:
    enum class Kind : uint32_t { Switch, Checkbox, Option };

    bool IsOn() const { return on; }
    void SetOn(bool isOn);
    Toggle& SetGroup(ToggleGroup* newGroup);
    ToggleGroup* Group() const { return group.Get(); }
    Toggle& SetKind(Kind newKind);              // what assistive technology calls it
    Toggle& SetMark(SceneObject* shownWhenOn);  // a check mark, a knob at its other end

    Event<bool> onChange;

    void OnEnabled() override;
    void OnDisabled() override;
    bool OnPointerClick(const Pointer&) override;

private:
    void TellKind(CommandBuffer& changes) override;
    bool IsChosen() const override { return on || IsMarked(); }
    void OnPress() override;

    bool on = false;
    Kind kind = Kind::Switch;
    Ref<ToggleGroup> group;
    Ref<SceneObject> mark;
};

// A value in a range. On its own element it moves a handle along a track, or around an arc.
class Slider : public Control {
public:
    float Value() const { return value; }
    void SetValue(float newValue);  // held to the range
    float Min() const { return min; }
    float Max() const { return max; }
    Slider& SetRange(float newMin, float newMax);
    Slider& SetStep(float newStep);  // 0: any value
    Slider& SetParts(Image* filled, RectTransform* handle);

    Event<float> onChange;
    Event<> onPressed, onReleased;

    bool OnPointerDown(const Pointer&) override;
    bool OnPointerUp(const Pointer&) override;
    bool OnDragStart(const Pointer&) override;
    bool OnDrag(const Pointer&) override;
    void OnEnabled() override;

protected:
    float Share() const { return max > min ? (value - min) / (max - min) : 0; }
    Image* Filled() const { return filled.Get(); }
    RectTransform* Handle() const { return handle.Get(); }

private:
    virtual float ShareAt(Vector2 point) const;  // of the element
    virtual void ShowValue();
    void Follow(const Pointer& pointer);
    void TellKind(CommandBuffer& changes) override;
    void OnChoose(float newValue) override { SetValue(newValue); }

    float value = 0, min = 0, max = 1, step = 0;
    Ref<Image> filled;
    Ref<RectTransform> handle;
};

class CircularSlider final : public Slider {
public:
    // Degrees clockwise from the top: where the least value is, and how far around the greatest.
    CircularSlider& SetArc(float newFrom, float newSweep);

private:
    float ShareAt(Vector2 point) const override;
    void ShowValue() override;

    float from = 0, sweep = 360;
};

class InputField final : public Control {
public:
    enum class Kind : uint32_t { Text, Password, Email, Number, Search, Lines };

    const std::string& Text() const { return text; }
    void SetText(std::string newText);
    InputField& SetKind(Kind newKind);  // Password is masked, Lines has several
    Kind GetKind() const { return kind; }
    InputField& SetPlaceholder(std::string newPlaceholder);
    InputField& SetStyle(TextStyle newStyle, Color newColor, Color placeholderColor);
    InputField& SetLimit(int characters);    // 0: none
    InputField& SetRefused(bool isRefused);  // marks the content as wrong
    bool IsRefused() const { return refused; }
    InputField& SetPadding(Insets insets);  // from its element's edge to the text

    // Gets what would stand there after typing and answers what may stay.
    std::function<std::string(const std::string&)> validate;
    Event<const std::string&> onChange;
    Event<const std::string&> onEnd;     // the focus leaves
    Event<const std::string&> onSubmit;  // Enter

    bool OnPointerClick(const Pointer&) override { return true; }
    bool OnDragStart(const Pointer&) override { return true; }  // selects text
    bool OnDrag(const Pointer&) override { return true; }
    bool OnDragEnd(const Pointer&) override { return true; }

private:
    friend class Interface;
    void TellKind(CommandBuffer& changes) override;
    void OnType(const std::string& typed) override;
    void OnCommit() override { onSubmit.Raise(text); }

    std::string text, placeholder;
    Kind kind = Kind::Text;
    TextStyle style{14, 20, 600};
    Color color = Color::Black(), placeholderColor{0.39f, 0.44f, 0.5f, 1};
    Insets padding{12, 0};
    int limit = 0;
    bool refused = false;
};

class Dropdown final : public Control {
public:
    const std::vector<std::string>& Options() const { return options; }
    Dropdown& SetOptions(std::vector<std::string> newOptions);
    int Value() const { return value; }  // an index; -1: none
    void SetValue(int index);
    std::string Text() const;            // of the chosen option
    Dropdown& SetCaption(Label* label);  // shows the chosen option

    Event<int> onChange;

    bool OnPointerClick(const Pointer&) override { return true; }  // the host opens the list

private:
    void TellKind(CommandBuffer& changes) override;
    void OnChoose(float index) override { SetValue(static_cast<int>(index)); }
    void ShowCaption();

    std::vector<std::string> options;
    int value = -1;
    Ref<Label> caption;
};

}  // namespace engine
