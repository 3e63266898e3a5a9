/*
 * A popup with fixed texts and two buttons that run what the opener has passed. Build() makes the
 * parts and Populate() chooses the texts by myType and keeps the actions. Cancelling takes a way
 * round: PopupClose() only raises the common cancel event, and OnCanceled() hears it, so a cancel
 * from elsewhere ends the popup in the same way.
 */
#include "app/ui/popups/multiple_button_alert_popup.h"

#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"

namespace app {

namespace {

struct Wording {
    std::string title, message, left, right;
};

// Any kind not named here gets the texts of the uploaded product, so a new kind needs a branch of
// its own.
Wording WordingOf(PopupType type) {
    if (type == PopupType::PAYMENT_SUCCESSFUL_ALERT) {
        return {Localized("POP_60", "¡Compra realizada!"),
                Localized("POP_61", "Gracias por tu compra. Te hemos enviado un e-mail con los detalles."),
                Localized("POP_81", "Descargar presupuesto"), Localized("POP_63", "Ver mis compras")};
    }
    if (type == PopupType::MODELER_OVERWRITE_ALERT) {
        return {Localized("POP_73", "Ya hay un objeto con este identificador"),
                Localized("POP_79", "Si continúas, estos archivos sustituirán a los que ya tiene.") + " " +
                    Localized("UPL_48",
                              "También cambiarán los proyectos que ya lo usan, y no se puede deshacer."),
                Localized("POP_01", "Cancelar"), Localized("POP_80", "Sustituir")};
    }
    return {Localized("POP_82", "Producto subido"), Localized("POP_83", "Ya está en el catálogo."),
            Localized("POP_56", "Cerrar"), Localized("POP_84", "Subir otro")};
}

}  // namespace

void MultipleButtonAlertPopup::Build() {
    Piece card = MakeCard();
    AddContent(card);
    if (myType != PopupType::MODELER_OVERWRITE_ALERT) AddCross(card);
    AddButtons(card);
    UIEvents::OnPopupCancel.Add(this, &MultipleButtonAlertPopup::OnCanceled);
}

void MultipleButtonAlertPopup::Populate(const Options& args) {
    const Wording wording = WordingOf(myType);
    // The base reads the OK label before the cancel label, hence right before left.
    Popup::Populate({wording.title, wording.message, wording.right, wording.left});
    left = OptionAt<Action>(args, 2);
    right = OptionAt<Action>(args, 3);
    popupCanceled = OptionAt<Action>(args, 4);
}

void MultipleButtonAlertPopup::UnSubscribe() {
    UIEvents::OnPopupCancel.Remove(this, &MultipleButtonAlertPopup::OnCanceled);
}

// Runs the action and no more: closing is left to it, and without one the button does nothing.
void MultipleButtonAlertPopup::PopupOK() {
    if (right) right();
}

void MultipleButtonAlertPopup::PopupCancel() {
    if (left) left();
}

void MultipleButtonAlertPopup::PopupClose() {
    UIEvents::Trigger_PopupCancel();
}

// What is there already is only replaced by those who mean it.
engine::Control* MultipleButtonAlertPopup::First() const {
    return myType == PopupType::MODELER_OVERWRITE_ALERT ? cancelButton.Get() : Popup::First();
}

// The action runs while the popup is still open. The listener is removed before all popups are
// closed.
void MultipleButtonAlertPopup::OnCanceled() {
    if (popupCanceled) popupCanceled();
    UnSubscribe();
    UIEvents::Trigger_PopupKillAll();
}

}  // namespace app
