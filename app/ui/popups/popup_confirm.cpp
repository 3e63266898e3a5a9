/*
 * Answers a question by running the pressed button's own action, if it has one, before it passes
 * the answer on to the base.
 */
#include "app/ui/popups/popup_confirm.h"

#include "app/ui/events/popup_events.h"

namespace app {

void PopupConfirm::Build() {
    Piece card = MakeCard();
    AddCross(card);
    AddButtons(card);
}

void PopupConfirm::Populate(const Options& args) {
    Popup::Populate(args);
    okAction = OptionAt<std::function<void()>>(args, 4);
    cancelAction = OptionAt<std::function<void()>>(args, 5);
    destroys = OptionAt<bool>(args, 6);
}

void PopupConfirm::PopupOK() {
    if (okAction) okAction();
    // An action without listeners ends here: the base isn't called, so the popup stays open unless
    // the action closes it.
    if (!okAction || UIEvents::OnPopupOK.HasListeners()) Popup::PopupOK();
}

void PopupConfirm::PopupCancel() {
    if (cancelAction) cancelAction();
    if (!cancelAction || UIEvents::OnPopupCancel.HasListeners()) Popup::PopupCancel();
}

void PopupConfirm::PopupClose() {
    UIEvents::Trigger_PopupKill(myType);
}

}  // namespace app
