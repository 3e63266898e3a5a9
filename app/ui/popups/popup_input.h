// Asks for a text, or for two.
#pragma once

#include <functional>

#include "app/ui/popups/popup.h"

namespace app {

struct AskedText {
    std::string placeholder;
    std::string missing;  // said of an empty field
};

// Arguments after title and message: the labels of both buttons and the field's placeholder, or an AskedText
// for what is no name. It stays open until its opener has accepted the text.
class PopupInput : public Popup {
public:
    engine::Ref<engine::InputField> inputText;

    void Build() override;
    void Populate(const Options& args) override;
    void PopupOK() override;

protected:
    static engine::Ref<engine::InputField> AddField(Piece card);
    void Label(engine::InputField& field, const std::string& placeholder) const;
    // False for an empty one, which then asks for a value.
    bool CheckFilled(engine::InputField& field) const;

private:
    std::string missing;
};

// The second placeholder follows the first, then an action for each button.
class PopupDobleInput : public PopupInput {
public:
    engine::Ref<engine::InputField> inputText2;

    void Build() override;
    void Populate(const Options& args) override;
    void PopupOK() override;
    void PopupCancel() override;

private:
    std::function<void()> okAction, cancelAction;
};

}  // namespace app
