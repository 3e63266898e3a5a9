#include "app/ui/popups/popup_alert.h"

#include "app/ui/popups/popup_events.h"

namespace app {

void PopupAlert::Build() {
    AddButtons(MakeCard(), myType == PopupType::ALERT_WITH_CHOICE);
}

void PopupAlert::Populate(const Options& args) {
    Popup::Populate(args);
    customAction = OptionAt<std::function<void()>>(args, 3);
}

void PopupAlert::PopupOK() {
    customAction ? customAction() : Popup::PopupOK();
}

// Openers of such an alert only wait for its OK.
void PopupAlert::PopupCancel() {
    if (Reply(Answer::NO)) return;
    UIEvents::Trigger_PopupCancel();
    if (IsActive()) UIEvents::Trigger_PopupKill(myType);
}

}  // namespace app
