#include "app/ui/popups/popup_alert.h"

#include "app/ui/events/popup_events.h"

namespace app {

void PopupAlert::Build() {
    const bool mayOfferTwo = myType == PopupType::ALERT_WITH_CHOICE || myType == PopupType::CONNECTION_ALERT;
    AddButtons(MakeCard(), mayOfferTwo);
}

void PopupAlert::Populate(const Options& args) {
    Popup::Populate(args);
    // Such an alert only has a second way on when its opener names one.
    if (myType == PopupType::CONNECTION_ALERT)
        cancelButton->Owner().SetActive(!OptionAt<std::string>(args, 3).empty());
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

// Alerts have no cross: where there is nothing to choose, its only button leads on.
engine::Button* PopupAlert::WayOut() const {
    const bool isChoice = cancelButton && cancelButton->IsActive();
    return isChoice ? cancelButton.Get() : OKButton.Get();
}

}  // namespace app
