/*
 * An alert with two buttons, whose texts depend on its type and whose actions come with the
 * options. The buttons run their own action. The cross only raises the cancel event, and the
 * listener to it runs the third action and closes all popups.
 */
#include "app/ui/multiple_button_alert_popup.h"

#include "app/core/localization_helper.h"
#include "app/core/ui_events.h"

namespace app {

namespace {

struct Texts {
    std::string title, message, left, right;
};

Texts TextsOf(PopupType type) {
    const auto text = &LocalizationHelper::TextOr;
    if (type == PopupType::PAYMENT_SUCCESSFUL_ALERT) {
        return {text("POP_60", "¡Compra realizada!"),
                text("POP_61", "Gracias por tu compra. Te hemos enviado un email con los detalles."),
                text("POP_81", "Descargar presupuesto"), text("POP_63", "Ver mis compras")};
    }
    if (type == PopupType::MODELER_OVERWRITE_ALERT) {
        return {text("POP_73", "El identificador del objeto ya existe"),
                text("POP_79", "Si continúas, estos ficheros sustituyen a los que ya tiene."),
                text("POP_01", "Cancelar"), text("POP_80", "Sustituir")};
    }
    // Every type not named above gets these texts.
    return {text("POP_82", "Producto subido"), text("POP_83", "Ya está en el catálogo."),
            text("POP_56", "Cerrar"), text("POP_84", "Subir otro")};
}

}  // namespace

void MultipleButtonAlertPopup::Build() {
    Piece card = MakeCard();
    AddContent(card);
    // Without a cross, the question about overwriting is left to the two buttons.
    if (myType != PopupType::MODELER_OVERWRITE_ALERT) AddCross(card);
    AddButtons(card);
    UIEvents::OnPopupCancel.Add(this, &MultipleButtonAlertPopup::OnCanceled);
}

void MultipleButtonAlertPopup::Populate(const Options& args) {
    const Texts texts = TextsOf(myType);
    // The right text goes before the left one, matching PopupOK, which runs the right action.
    Popup::Populate({texts.title, texts.message, texts.right, texts.left});
    left = OptionAt<Action>(args, 2);
    right = OptionAt<Action>(args, 3);
    popupCanceled = OptionAt<Action>(args, 4);
}

void MultipleButtonAlertPopup::UnSubscribe() {
    UIEvents::OnPopupCancel.Remove(this, &MultipleButtonAlertPopup::OnCanceled);
}

void MultipleButtonAlertPopup::PopupOK() {
    if (right) right();
}

void MultipleButtonAlertPopup::PopupCancel() {
    if (left) left();
}

void MultipleButtonAlertPopup::PopupClose() {
    UIEvents::Trigger_PopupCancel();
}

// Stops listening before the popups are closed, so that another cancel event raised meanwhile
// can't run the action twice.
void MultipleButtonAlertPopup::OnCanceled() {
    if (popupCanceled) popupCanceled();
    UnSubscribe();
    UIEvents::Trigger_PopupKillAll();
}

}  // namespace app
