// Is on or off, alone or as one of a group that excludes each other.
#pragma once

#include "engine/ui/control.h"

namespace engine {

class Toggle;

// At most one of its toggles is on. The others' "off" arrives before the new "on".
class ToggleGroup final : public Component {
public:
    bool allowsNone = false;  // the one that is on can be switched off by hand

    const std::vector<Ref<Toggle>>& Toggles() const { return toggles; }
    Toggle* On() const;  // null: none

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

class Toggle final : public Control {
public:
    bool IsOn() const { return on; }
    void SetOn(bool isOn);
    Toggle& SetGroup(ToggleGroup* newGroup);
    ToggleGroup* Group() const { return group.Get(); }
    // What assistive technology calls it; one of a group is always an option.
    Toggle& SetKind(ToggleKind newKind);
    Toggle& SetMark(SceneObject* shownWhenOn);    // such as a check mark
    Toggle& SetKnob(RectTransform* movedWhenOn);  // to the right end of its parent

    Event<bool> onChange;

    bool IsChosen() const override { return on || Control::IsChosen(); }
    void OnEnabled() override;
    bool OnPointerClick(const Pointer&) override;

private:
    void TellKind(CommandBuffer& changes) override;
    void OnPress() override;
    void Join();
    void ShowState();

    bool on = false;
    ToggleKind kind = ToggleKind::Checkbox;
    Ref<ToggleGroup> group;
    Ref<SceneObject> mark;
    Ref<RectTransform> knob;
};

}  // namespace engine
