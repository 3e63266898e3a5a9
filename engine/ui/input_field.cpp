#include "engine/ui/input_field.h"

#include <algorithm>

#include "engine/ui/font_weights.h"
#include "engine/voice.h"

namespace engine {

void InputField::SetText(std::string newText) {
    if (text == newText) return;
    text = std::move(newText);
    Changed();
    onChange.Raise(text);
}

InputField& InputField::SetKind(FieldKind newKind) {
    kind = newKind;
    Changed();
    return *this;
}

InputField& InputField::SetPlaceholder(std::string newPlaceholder) {
    placeholder = std::move(newPlaceholder);
    Changed();
    return *this;
}

InputField& InputField::SetStyle(TextStyle newStyle, Color newColor, Color newPlaceholderColor) {
    style = newStyle;
    color = newColor;
    placeholderColor = newPlaceholderColor;
    Changed();
    return *this;
}

InputField& InputField::SetPadding(Insets insets) {
    padding = insets;
    Changed();
    return *this;
}

InputField& InputField::SetLimit(int characters) {
    limit = characters;
    Changed();
    return *this;
}

InputField& InputField::SetRefused(bool isRefused, std::string why) {
    if (refused == isRefused && problem == why) return *this;
    refused = isRefused;
    problem = std::move(why);
    Repaint();
    if (IsSelected() && !problem.empty()) Voice::say(Name() + ": " + problem);
    return *this;
}

std::string InputField::Name() const {
    const std::string name = Control::Name();
    return name.empty() ? placeholder : name;
}

// Words from documents and tables bring along signs that nobody sees, and that no service takes.
// Of a password, each one that can be typed counts.
static std::string WithoutControlSigns(std::string text, FieldKind kind) {
    const bool isPassword =
        kind == FieldKind::Password || kind == FieldKind::NewPassword || kind == FieldKind::ShownPassword;
    const std::string_view kept = isPassword || kind == FieldKind::Lines ? "\n\r\t" : "";
    const auto isUnseen = [kept](char letter) {
        const bool isControl = static_cast<unsigned char>(letter) < ' ' || letter == '\x7F';
        return isControl && kept.find(letter) == std::string_view::npos;
    };
    std::replace_if(text.begin(), text.end(), isUnseen, ' ');
    return text;
}

void InputField::OnType(const std::string& typed) {
    textOfHost = typed;
    const std::string sound = WithoutControlSigns(typed, kind), allowed = validate ? validate(sound) : sound;
    if (allowed != typed) Changed();
    SetText(allowed);
}

void InputField::OnCommit() {
    onSubmit.Raise(text);
}

void InputField::OnFocusLost() {
    onEnd.Raise(text);
}

void InputField::TellKind(CommandBuffer& changes) {
    changes.Put(static_cast<uint32_t>(ControlKind::Field));
    changes.Put(static_cast<uint32_t>(kind));
    changes.Put(text);
    // Else people lose what they have typed since.
    changes.Put(text != textOfHost);
    textOfHost = text;
    changes.Put(placeholder);
    changes.Put(refused);
    changes.Put(problem);
    changes.Put(limit);
    changes.Put(style.size);
    changes.Put(style.lineHeight);
    changes.Put(FontWeights::Of(style.weight));
    changes.Put(color.ToRgba8());
    changes.Put(placeholderColor.ToRgba8());
    for (const float inset : {padding.left, padding.right, padding.top, padding.bottom}) changes.Put(inset);
}

}  // namespace engine
