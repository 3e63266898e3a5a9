// A text that people type.
#pragma once

#include <functional>

#include "engine/ui/control.h"
#include "engine/ui/label.h"

namespace engine {

class InputField final : public Control {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string newText);
    FieldKind Kind() const { return kind; }
    InputField& SetKind(FieldKind newKind);  // passwords are masked, Lines may have several
    const std::string& Placeholder() const { return placeholder; }
    InputField& SetPlaceholder(std::string newPlaceholder);
    InputField& SetStyle(TextStyle newStyle, Color newColor, Color newPlaceholderColor);
    InputField& SetPadding(Insets insets);  // from its element's edge to the text
    InputField& SetLimit(int characters);   // 0: none
    // Marks what stands there as wrong, with the colours of the chosen state. Assistive technology says why
    // with the field's name, at once where people are in it.
    bool IsRefused() const { return refused; }
    InputField& SetRefused(bool isRefused, std::string why = {});

    // Gets what would stand there after typing and answers what may.
    std::function<std::string(const std::string&)> validate;
    Event<const std::string&> onChange;
    Event<const std::string&> onEnd;     // the focus has left
    Event<const std::string&> onSubmit;  // Enter

    std::string Name() const override;
    bool IsChosen() const override { return refused; }
    // The host selects text with it.
    bool OnPointerClick(const Pointer&) override { return true; }
    bool OnDragStart(const Pointer&) override { return true; }
    bool OnDrag(const Pointer&) override { return true; }
    bool OnDragEnd(const Pointer&) override { return true; }

private:
    void TellKind(CommandBuffer& changes) override;
    void OnType(const std::string& typed) override;
    void OnCommit() override;
    void OnFocusLost() override;

    std::string text, placeholder, problem;
    std::string textOfHost;  // what stands there now
    FieldKind kind = FieldKind::Text;
    TextStyle style{14, 20, 600};
    Color color = Color::Black(), placeholderColor = Color::Black();
    Insets padding{12, 0};
    int limit = 0;
    bool refused = false;
};

}  // namespace engine
