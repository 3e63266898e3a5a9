/*
 * Switches toggles on and off and keeps those of a group exclusive. A click goes through OnPress
 * to SetOn, which switches off the others, shows the new state on mark and knob and then tells the
 * listeners. The group only lists its toggles: each enters itself through Join, when it is given a
 * group and when it is enabled.
 */
#include "engine/ui/toggle.h"

namespace engine {

Toggle* ToggleGroup::On() const {
    for (const auto& toggle : toggles) {
        if (toggle && toggle->IsOn()) return toggle.Get();
    }
    return nullptr;
}

void Toggle::SetOn(bool isOn) {
    if (on == isOn) return;
    if (isOn && group) {
        // Over a copy: whoever hears of an "off" may change the group.
        const auto others = group->toggles;
        for (const auto& other : others) {
            if (other && other != this) other->SetOn(false);
        }
    }
    // Stored and shown before the event, so a listener that asks IsOn gets the new state, and
    // setting the same state again returns at once.
    on = isOn;
    ShowState();
    onChange.Raise(on);
}

Toggle& Toggle::SetGroup(ToggleGroup* newGroup) {
    if (group) std::erase(group->toggles, Ref<Toggle>(this));
    group = newGroup;
    Join();
    Changed();
    return *this;
}

void Toggle::Join() {
    if (!group) return;
    auto& toggles = group->toggles;
    std::erase_if(toggles, [](const Ref<Toggle>& one) { return !one; });
    if (std::find(toggles.begin(), toggles.end(), this) == toggles.end()) toggles.emplace_back(this);
}

Toggle& Toggle::SetKind(ToggleKind newKind) {
    kind = newKind;
    Changed();
    return *this;
}

Toggle& Toggle::SetMark(SceneObject* shownWhenOn) {
    mark = shownWhenOn;
    ShowState();
    return *this;
}

Toggle& Toggle::SetKnob(RectTransform* movedWhenOn) {
    knob = movedWhenOn;
    ShowState();
    return *this;
}

void Toggle::ShowState() {
    if (mark) mark->SetActive(on);
    if (knob) {
        const Vector2 end{on ? 1.0f : 0.0f, 0.5f};
        // The gap above and below the knob is kept at the ends, too: a knob 18 high in a parent 24
        // high gets a margin of 3, to the right when off and to the left when on.
        const float margin = (knob->Parent()->Size().y - knob->Size().y) / 2;
        knob->Pin(end, {on ? -margin : margin, 0});
    }
    Repaint();
}

void Toggle::OnEnabled() {
    Control::OnEnabled();
    Join();  // a copy's group doesn't know it yet
}

bool Toggle::OnPointerClick(const Pointer&) {
    OnPress();
    return true;
}

void Toggle::OnPress() {
    // Only a press is refused here; SetOn(false) from code can still leave the group with none on.
    if (!on || !group || group->allowsNone) SetOn(!on);
}

void Toggle::TellKind(CommandBuffer& changes) {
    changes.Put(static_cast<uint32_t>(ControlKind::Toggle));
    changes.Put(static_cast<uint32_t>(group ? ToggleKind::Option : kind));
    changes.Put(on);
}

}  // namespace engine
