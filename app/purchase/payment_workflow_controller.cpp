#include "app/purchase/payment_workflow_controller.h"

#include "app/catalogue/records/object_json.h"
#include "app/commerce/buy_cart.h"
#include "app/commerce/pdf_budget_manager.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/profile/user_data_section.h"
#include "app/purchase/carousel_controller_ui_element.h"
#include "app/purchase/chosen_quantities.h"
#include "app/purchase/delivery_completed_view_logic.h"
#include "app/purchase/payment_method_selector.h"
#include "app/purchase/purchase_list_opened_controller.h"
#include "app/purchase/purchase_summary_view.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/popups/ask.h"

namespace app {

static constexpr auto Localized = &LocalizationHelper::TextOr;

// --- The steps ---

void PaymentWorkflowController::Initialise(CustomDropDownView& steps, PurchaseSummaryView& summary,
                                           std::vector<BuyCart_UIElement> cartUIElements) {
    _cartUIElements = std::move(cartUIElements);
    for (BuyCart_UIElement& line : _cartUIElements) {
        inHome.push_back(line.quantity);
        line.quantity = ChosenQuantities::Instance().Of(line);
    }
    _customDropDownView = steps;
    _purchaseSummaryView = summary;
    summary.UpdatePurchaseSummary(_cartUIElements);
    AddSteps();
    steps.InitialiseComponents();
    paymentMethods->CloseItem();
    steps._onDropdownCompletion = [this](bool isComplete) {
        isComplete ? paymentMethods->OpenItem() : paymentMethods->CloseItem();
    };
    steps.ActivateNextItem();
}

static void MakeDeliveryForm(DropdownItemOpenedView& view) {
    auto& data = UserDataSection::Make(view.Owner(), Localized("PAY_FORM_17", "Continuar"));
    data.form->AskForConsent();
    data.onStored.Add(&view, &DropdownItemOpenedView::CompleteView);
}

void PaymentWorkflowController::AddSteps() {
    auto& purchaseCart = _customDropDownView->AddStep(Localized("PAY_FORM_04", "Lista de compra"));
    purchaseCart.openBody = [this](auto& view) { PurchaseListOpenedController::Make(view, *this); };
    purchaseCart.completedBody = [this](auto& view) { CarouselController_UIElement::Make(view, *this); };
    auto& deliveryData = _customDropDownView->AddStep(Localized("PAY_FORM_23", "Datos de entrega"));
    deliveryData.openBody = &MakeDeliveryForm;
    deliveryData.completedBody = &DeliveryCompletedViewLogic::Make;
    paymentMethods = _customDropDownView->AddStep(Localized("PAY_FORM_24", "Método de pago"));
    paymentMethods->completedBody = [this](auto& view) { PaymentMethodSelector::Make(view.Owner(), *this); };
}

// --- The order ---

void PaymentWorkflowController::SetQuantity(size_t line, int quantity) {
    _cartUIElements[line].quantity = quantity;
    ChosenQuantities::Instance().Keep(_cartUIElements[line], inHome[line]);
    _purchaseSummaryView->UpdatePurchaseSummary(_cartUIElements);
}

void PaymentWorkflowController::Remove(size_t line) {
    _cartUIElements[line].isWanted = false;
    BuyCart::Instance().SetWanted(_cartUIElements[line].product->_id, false);
    _purchaseSummaryView->UpdatePurchaseSummary(_cartUIElements);
}

double PaymentWorkflowController::PurchaseTotal() const {
    return _purchaseSummaryView->PurchaseTotal();
}

void PaymentWorkflowController::DownloadBudget() {
    PDFBudgetManager::BeginPdfCreation(BuyCartItemsToBudget::Convert_UIElements(_cartUIElements), false);
}

// --- What has become of the payment ---

void PaymentWorkflowController::OnPaymentResultReceived(bool isPaid) {
    isPaid ? TellSuccess() : TellFailure();
}

void PaymentWorkflowController::TellSuccess() {
    using Action = std::function<void()>;
    const auto leave = [] {
        UIEvents::Trigger_PopupKillAll();
        CompletePanelManager::Instance()->ClosePanel(CompletePanelType::Payment);
    };
    const Action downloadBudget = [items = BuyCartItemsToBudget::Convert_UIElements(_cartUIElements), leave] {
        leave();
        PDFBudgetManager::BeginPdfCreation(items, false);
    };
    const Action showProfile = [leave] {
        leave();
        CompletePanelManager::Instance()->OpenPanel(CompletePanelType::UserProfile, false);
    };
    UIEvents::Trigger_PopupOpen(PopupType::PAYMENT_SUCCESSFUL_ALERT, "", "",
                                {downloadBudget, showProfile, Action(leave)});
}

void PaymentWorkflowController::TellFailure() {
    ClientSettings client;
    ConfigurationInstaller::Instance().InstallSettings(client);
    const std::string& address = client.topPanelSettings.helpContactEmail;
    std::string message =
        Localized("POP_58",
                  "No se te ha cobrado nada y tu pedido sigue aquí. Vuelve a intentarlo más tarde o "
                  "descarga el presupuesto.");
    if (!address.empty())
        message += "\n\n" + Localized("PAY_FORM_25", "Si sigue fallando, escríbenos a") + " " + address;
    Tell({.title = Localized("POP_57", "No se ha podido iniciar el pago"),
          .message = message,
          .button = Localized("POP_59", "Volver al pago")});
}

}  // namespace app
