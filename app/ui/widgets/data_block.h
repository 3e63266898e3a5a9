// The rows of a form: a title, what people enter, and below it what is wrong with that.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/core/style/application_style.h"
#include "app/core/texts/text_restriction.h"
#include "engine/ui/build.h"

namespace app {

class DataBlock : public engine::Component {
public:
    engine::Ref<engine::Label> title, statusText;
    ApplicationColor errorColor = ApplicationColor::ErrorColor;

    // Shows or clears the message too.
    virtual bool ValidateData() = 0;

protected:
    void AddStatusText();
    void ShowStatusText(const std::string& text);  // none: it takes no room
};

class InputFieldDataBlock : public DataBlock {
public:
    engine::Ref<engine::InputField> inputField;
    TextRestrictionMethod textRestrictionMethod = TextRestrictionMethod::None;
    bool canBeEmptyRestriction = false;
    // What is wrong with a text, where the restriction can't tell; nothing when it will do.
    std::function<std::string(const std::string& text)> objection;

    static InputFieldDataBlock& Make(engine::SceneObject& column, const std::string& title,
                                     TextRestrictionMethod restriction);

    bool ValidateData() override;
    void EnableStatusText(bool enable, const std::string& errorText);

protected:
    // Whatever stands beside the field goes into the row that this answers.
    engine::build::Piece Build(const std::string& name, TextRestrictionMethod restriction);

private:
    std::string ErrorIn(const std::string& text) const;
};

// What blocks with a list have in common.
class DropdownChoice {
public:
    engine::Ref<engine::Dropdown> dropdownField;

    void SetDropdownOptions(const std::vector<std::string>& options);  // chooses the first
    std::string GetSelectedOptionString() const;                       // empty when there is none
    void SetOption(const std::string& optionString);  // one that the list doesn't have changes nothing
};

class DropdownDataBlock : public DataBlock, public DropdownChoice {
public:
    // The invitation stands there until something is chosen.
    static DropdownDataBlock& Make(engine::SceneObject& column, const std::string& title,
                                   const std::string& invitation = {});

    bool ValidateData() override;  // something has to be chosen, where there is anything
};

// A list beside the field, such as for the country's dial code.
class DropdownInputFieldDataBlock : public InputFieldDataBlock, public DropdownChoice {
public:
    static DropdownInputFieldDataBlock& Make(engine::SceneObject& column, const std::string& title,
                                             const std::string& listName, TextRestrictionMethod restriction);
};

// Tab goes through these and back to the first.
void LinkTabOrder(const std::vector<engine::Ref<engine::Control>>& controls);

}  // namespace app
