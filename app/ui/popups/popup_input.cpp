/*
 * Takes one or two texts and lets an answer out only when none of them is empty. Populate() names
 * the fields and settles what an empty one says; PopupOK() checks them, and a refused field gets
 * the keyboard and stays marked until its text changes. A single text goes to the opener if there
 * is one, else to everybody.
 */
#include "app/ui/popups/popup_input.h"

#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"

namespace app {

using engine::InputField;

// --- One text ---

void PopupInput::Build() {
    Piece card = MakeCard();
    inputText = AddField(card);
    AddCross(card);
    AddButtons(card);
}

void PopupInput::Populate(const Options& args) {
    Popup::Populate(args);
    // A plain string at index 4 becomes the placeholder of an AskedText without a complaint of its
    // own, which the next line then fills in.
    const auto asked = OptionAt<AskedText>(args, 4, {OptionAt<std::string>(args, 4), {}});
    missing = asked.missing.empty() ? Localized("POP_32", "Escribe un nombre") : asked.missing;
    Label(*inputText, asked.placeholder);
}

void PopupInput::PopupOK() {
    if (!CheckFilled(*inputText)) return;
    // Copied before Reply() closes the popup that holds the field.
    const std::string text = inputText->Text();
    if (!Reply(Answer::YES, text)) UIEvents::Trigger_PopupResponse(text, {});
}

engine::Ref<InputField> PopupInput::AddField(Piece card) {
    Piece place = engine::build::Row(card).FillWidth().Padding({0, 0, 18, 0});
    Piece field = engine::build::Field(place, "").Height(48);
    auto& input = field.Get<InputField>();
    input.onChange.Add(&input, [&input](const std::string&) { input.SetRefused(false); });
    return input;
}

void PopupInput::Label(InputField& field, const std::string& placeholder) const {
    // The placeholder may turn into an error.
    field.SetPlaceholder(placeholder).SetName(placeholder.empty() ? title->Text() : placeholder);
}

bool PopupInput::CheckFilled(InputField& field) const {
    if (!field.Text().empty()) return true;
    // Said in the placeholder, which an empty field shows. A blank counts as text, so " " is
    // accepted.
    field.SetPlaceholder(missing).SetRefused(true, missing).Select();
    return false;
}

// --- Two texts ---

void PopupDobleInput::Build() {
    Piece card = MakeCard();
    inputText = AddField(card);
    inputText2 = AddField(card);
    AddCross(card);
    AddButtons(card);
}

void PopupDobleInput::Populate(const Options& args) {
    PopupInput::Populate(args);
    Label(*inputText2, OptionAt<std::string>(args, 5));
    okAction = OptionAt<std::function<void()>>(args, 6);
    cancelAction = OptionAt<std::function<void()>>(args, 7);
}

void PopupDobleInput::PopupOK() {
    if (okAction) okAction();
    // Stops at the first empty field, so the keyboard goes to the upper one when both are empty.
    if (!CheckFilled(*inputText) || !CheckFilled(*inputText2)) return;
    UIEvents::Trigger_PopupDobleResponse(inputText->Text(), inputText2->Text(), {});
}

void PopupDobleInput::PopupCancel() {
    if (cancelAction) cancelAction();
    PopupInput::PopupCancel();
}

}  // namespace app
