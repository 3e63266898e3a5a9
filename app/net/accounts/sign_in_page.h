// The frame of the pages before the editor: a column to fill in beside a picture, or above it on an upright
// phone.
#pragma once

#include <string>

#include "engine/ui/build.h"

namespace app {

// Makes a page of an element and answers the column.
engine::build::Piece MakeSignInPage(engine::SceneObject& page);
// Begins with the logo; a low window shows none of it.
engine::build::Piece AddHeading(engine::build::Piece column);
// A button that looks like a word in a text.
engine::build::Piece LinkButton(engine::SceneObject& parent, const std::string& text);

// Without the blanks around it, which phones add.
std::string TypedEmail(const engine::InputField& field);

// What is wrong, and with which field. Nothing with an empty text.
struct Complaint {
    std::string text;
    engine::Ref<engine::InputField> field = nullptr;
};

// The line of a form that shows it: below the field, or else where it was made, after all fields.
class ErrorLine : public engine::Component {
public:
    static ErrorLine& Make(engine::SceneObject& form);
    // The field is marked and gets the keyboard, in place of the one before it.
    void Show(const Complaint& complaint);

private:
    engine::Ref<engine::Label> label;
    engine::Ref<engine::InputField> refused;
    int place = 0;  // where it was made
};

}  // namespace app
