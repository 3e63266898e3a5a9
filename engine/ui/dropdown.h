// One of several texts, chosen from a list that the host opens.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"

namespace engine {

class Dropdown final : public Control {
public:
    const std::vector<std::string>& Options() const { return options; }
    Dropdown& SetOptions(std::vector<std::string> newOptions);  // chooses none
    Dropdown& SetKind(FieldKind newKind);
    int Value() const { return value; }  // -1: none
    void SetValue(int index);
    std::string Text() const;            // the chosen option
    Dropdown& SetCaption(Label* label);  // shows the chosen option; with none, the text it has now

    Event<int> onChange;

    bool OnPointerClick(const Pointer&) override { return true; }

private:
    void TellKind(CommandBuffer& changes) override;
    void OnChoose(float index) override { SetValue(static_cast<int>(index)); }
    void ShowCaption();

    FieldKind kind = FieldKind::Text;
    std::vector<std::string> options;
    int value = -1;
    Ref<Label> caption;
    std::string captionOfNone;
};

}  // namespace engine
