/*
 * Builds the payment step and carries a press of its pay button through to the outcome. Pay()
 * hands the platform two callbacks: one supplies the amount and lines when the provider is ready,
 * the other reports the result. They share a record of what was ordered, which also shows whether
 * the payment got beyond its preparation. Meanwhile the button is locked and a waiting row shows,
 * driven by the platform's busy event.
 */
#include "app/purchase/payment_method_selector.h"

#include "app/catalogue/product_stock_price.h"
#include "app/core/session.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/purchase/global_payment_platform.h"
#include "app/purchase/payment_outcome.h"
#include "app/purchase/payment_workflow_controller.h"
#include "app/ui/loading.h"
#include "app/ui/popups/popup_manager.h"
#include "app/ui/widgets/spinner.h"

namespace app {

using namespace engine::build;
using engine::Theme;

void PaymentMethodSelector::Make(engine::SceneObject& place, PaymentWorkflowController& workflow) {
    const Theme& theme = Theme::Current();
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece column = Column(place, "Payment").FillWidth().Gap(16);
    auto& selector = column.Add<PaymentMethodSelector>();
    selector._paymentWorkflowController = workflow;
    Text(column, Localized("PAY_FORM_20",
                           "Pagas con tarjeta en la página del servicio de pago. Sus datos no "
                           "pasan por aquí."))
        .FillWidth()
        .Tint(theme.secondary);
    Piece buttons = (isPhone ? Column(column, "Buttons") : Row(column, "Buttons")).FillWidth().Gap(12);
    Piece pay = TextButton(buttons, Localized("PAY_FORM_21", "Pagar"), theme.Primary()).Height(48);
    Piece budget =
        TextButton(buttons, Localized("POP_81", "Descargar presupuesto"), theme.Secondary()).Height(48);
    if (isPhone) {
        pay.FillWidth();
        budget.FillWidth();
    }
    selector._paymentButton = pay;
    selector.amount = pay;
    selector._paymentButton->onClick.Add(&selector, &PaymentMethodSelector::Pay);
    budget.Get<engine::Button>().onClick.Add(&workflow, &PaymentWorkflowController::DownloadBudget);

    Piece waiting = Row(column, "Waiting").Gap(10).Hidden();
    AddSpinner(waiting);
    Text(waiting, Localized("PAY_FORM_22", "Conectando con el servicio de pago…"))
        .Get<engine::Label>()
        .SetAnnounced(true);
    selector.waiting = waiting;
    GlobalPaymentPlatform::Instance().onBusyChanged.Add(&selector, &PaymentMethodSelector::ShowWaiting);
    // A payment may still be under way from an earlier visit, and then no event would come to lock
    // the button.
    selector.ShowWaiting();
}

void PaymentMethodSelector::OnEnabled() {
    amount->SetText(Localized("PAY_FORM_21", "Pagar") + " " +
                    WritePrice(_paymentWorkflowController->PurchaseTotal()));
}

// Whoever had to sign in anew hears of it in their home, before they could pay twice.
static engine::Routine TellPayer(int32_t payer, std::function<void()> tell) {
    // Holds the message back until the user who paid is signed in, no loading screen covers the
    // page and no popup is open.
    co_await engine::Until([payer] {
        return Session::m_userId == payer && !Loading::isCovering && !PopupManager::isAnyPopupOpened;
    });
    tell();
}

void PaymentMethodSelector::Pay() {
    // The page has begun anew with other prices, and people must see those before they pay.
    if (_paymentWorkflowController->ShowChangedPrices()) return;
    const engine::Ref<PaymentMethodSelector> self = *this;
    // Stays empty until the platform asks for the order. Being shared, it outlives this component,
    // so the result can be told after the page is gone.
    const auto begun = std::make_shared<std::optional<PaymentData>>();
    const auto order = [self, begun]() -> std::optional<PaymentData> {
        // The step was closed or left while the provider was getting ready; the platform ends the
        // payment as not paid.
        if (!self || !self->IsActive()) return std::nullopt;
        const auto& workflow = *self->_paymentWorkflowController;
        return *begun = PaymentData{workflow.PurchaseTotal(),
                                    BuyCartItemsToBudget::Convert_UIElements(workflow.Lines())};
    };
    const auto tell = [self, begun, payer = Session::m_userId](bool isPaid) {
        // Whoever has gone back to change the order isn't waiting for a payment that never began.
        const bool isAwaited = *begun || (self && self->IsActive());
        if (!isAwaited) return;
        engine::Routines::Start(TellPayer(payer, [isPaid, begun] {
            // Success implies that the order was handed over, so begun has a value here; a failure
            // may come without one.
            isPaid ? PaymentOutcome::TellSuccess((*begun)->elements)
                   : PaymentOutcome::TellFailure(begun->has_value());
        }));
    };
    GlobalPaymentPlatform::Instance().LaunchPaymentOptionsView(order, tell);
}

void PaymentMethodSelector::ShowWaiting() {
    const bool isWaiting = GlobalPaymentPlatform::Instance().IsBusy();
    _paymentButton->SetInteractable(!isWaiting);
    waiting->SetActive(isWaiting);
}

}  // namespace app
