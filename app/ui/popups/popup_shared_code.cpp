/*
 * Shows a text that can be copied but not changed. The button copies it without sending an answer,
 * so the popup stays open.
 */
#include "app/ui/popups/popup_shared_code.h"

#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/utils_clipboard.h"

namespace app {

void PopupSharedCode::Build() {
    Piece card = MakeCard();
    Piece place = engine::build::Row(card).FillWidth().Padding({0, 0, 18, 0});
    code = engine::build::Field(place, "", engine::FieldKind::Shown).Height(48);
    AddCross(card);
    AddButtons(card, false);
}

void PopupSharedCode::Populate(const Options& args) {
    Popup::Populate(args);
    // After the base, so that this label has the last word.
    OKLabel->SetText(Localized("POP_46", "Copiar"));
    code->SetName(title->Text());
    const std::string shown = OptionAt<std::string>(args, 4);
    code->SetText(shown);
    // Whatever is typed, the field gets the shown text back: "ab1" becomes "ab12" again.
    code->validate = [shown](const std::string&) { return shown; };
}

void PopupSharedCode::PopupOK() {
    Utils::CopyToClipboard(code->Text());
}

void PopupSharedCode::PopupClose() {
    UIEvents::Trigger_PopupKill(myType);
}

}  // namespace app
