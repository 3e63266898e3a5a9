/*
 * Holds a list of options and the index of the chosen one, and keeps a caption label in step with
 * it. Choices by the host and by code both go through SetValue().
 */
#include "engine/ui/dropdown.h"

#include "engine/ui/theme.h"

namespace engine {

Dropdown& Dropdown::SetOptions(std::vector<std::string> newOptions) {
    options = std::move(newOptions);
    // Comes after the new list is in place, and raises onChange if something was chosen. With
    // nothing chosen it returns early, hence the Changed() below.
    SetValue(-1);
    Changed();
    return *this;
}

Dropdown& Dropdown::SetKind(FieldKind newKind) {
    kind = newKind;
    Changed();
    return *this;
}

void Dropdown::SetValue(int index) {
    // Whatever is out of range means none: with three options, 3 becomes -1.
    if (index < 0 || index >= static_cast<int>(options.size())) index = -1;
    if (value == index) return;
    value = index;
    ShowCaption();
    Changed();
    onChange.Raise(value);
}

std::string Dropdown::Text() const {
    return value < 0 ? std::string() : options[static_cast<size_t>(value)];
}

Dropdown& Dropdown::SetCaption(Label* label) {
    caption = label;
    // Read before ShowCaption() can overwrite it with an option.
    if (label) captionOfNone = label->Text();
    ShowCaption();
    return *this;
}

void Dropdown::ShowCaption() {
    if (!caption) return;
    const Theme& colors = Theme::Current();
    caption->SetText(value < 0 ? captionOfNone : Text()).SetColor(value < 0 ? colors.medium : colors.ink);
}

void Dropdown::TellKind(CommandBuffer& changes) {
    changes.Put(static_cast<uint32_t>(ControlKind::Dropdown));
    changes.Put(static_cast<uint32_t>(kind));
    changes.Put(value);
    changes.Put(static_cast<uint32_t>(options.size()));
    for (const std::string& option : options) changes.Put(option);
}

}  // namespace engine
