/*
 * Turns the result of a payment into a popup. After a success its three actions close the popup
 * and the payment page, and two of them go on to the budget or the profile. After a failure the
 * text depends on whether the payment had begun and on which page is open.
 */
#include "app/purchase/payment_outcome.h"

#include "app/commerce/pdf_budget_manager.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/popups/ask.h"

namespace app {

void PaymentOutcome::TellSuccess(const std::vector<BuyCartItemsToBudget>& bought) {
    using Action = std::function<void()>;
    const auto leave = [] {
        UIEvents::Trigger_PopupKill(PopupType::PAYMENT_SUCCESSFUL_ALERT);
        CompletePanelManager::Instance()->ClosePanel(CompletePanelType::Payment);
    };
    // Holds its own copy of the lines, since it may run after TellSuccess() has returned.
    const Action downloadBudget = [bought, leave] {
        leave();
        PDFBudgetManager::BeginPdfCreation(bought, false);
    };
    const Action showProfile = [leave] {
        leave();
        CompletePanelManager::Instance()->OpenPanel(CompletePanelType::UserProfile, false);
    };
    UIEvents::Trigger_PopupOpen(PopupType::PAYMENT_SUCCESSFUL_ALERT, "", "",
                                {downloadBudget, showProfile, Action(leave)});
}

void PaymentOutcome::TellFailure(bool hadBegun) {
    ClientSettings client;
    ConfigurationInstaller::Instance().InstallSettings(client);
    const std::string& address = client.topPanelSettings.helpContactEmail;
    std::string message =
        Localized("POP_58",
                  "No se te ha cobrado nada y tu pedido sigue aquí. Vuelve a intentarlo más tarde o "
                  "descarga el presupuesto.");
    // Shops without a contact address get the message without this paragraph.
    if (!address.empty())
        message += "\n\n" + Localized("PAY_FORM_25", "Si sigue fallando, escríbenos a") + " " + address;
    // People may be elsewhere by now, or no page may be open, which gives null; only at the
    // payment does the button speak of going back to it.
    const CompleteView* page = CompletePanelManager::Instance()->GetCurrentPanel();
    const bool isAtPayment = page && page->completePanelType == CompletePanelType::Payment;
    Tell({.title = hadBegun ? Localized("PAY_FORM_28", "El pago no se ha completado")
                            : Localized("POP_57", "No se ha podido iniciar el pago"),
          .message = message,
          .button = isAtPayment ? Localized("POP_59", "Volver al pago") : ""});
}

}  // namespace app
