/*
 * Keeps the order of the payment page and leads it through three steps, the last of which opens
 * only once the others are complete. Changes to quantities go to the order, the cart and the
 * summary together. Alongside, one routine refreshes the shop's prices and another waits for a
 * calm moment to compare them with the order; if they differ, the page is opened anew from the
 * cart. The same comparison comes before a payment is launched.
 */
#include "app/purchase/payment_workflow_controller.h"

#include <algorithm>

#include "app/catalogue/product_stock_price.h"
#include "app/catalogue/records/object_json.h"
#include "app/commerce/buy_cart.h"
#include "app/commerce/pdf_budget_manager.h"
#include "app/core/texts/localization_helper.h"
#include "app/profile/user_data_section.h"
#include "app/purchase/carousel_controller_ui_element.h"
#include "app/purchase/delivery_completed_view_logic.h"
#include "app/purchase/global_payment_platform.h"
#include "app/purchase/payment_method_selector.h"
#include "app/purchase/purchase_list_opened_controller.h"
#include "app/purchase/purchase_summary_view.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/popups/ask.h"
#include "app/ui/popups/popup_manager.h"
#include "engine/time/clock.h"

namespace app {

// --- The steps ---

void PaymentWorkflowController::Initialise(CustomDropDownView& steps, PurchaseSummaryView& summary,
                                           const std::vector<BuyCart_UIElement>& cartUIElements) {
    // Lines with a price of 0 or less go to withoutPrice: they stay out of the total, but in the
    // budget. Both lists are appended to, so a second call would double the order.
    const auto hasPrice = [](const BuyCart_UIElement& line) { return line.currentPrice > 0; };
    std::partition_copy(cartUIElements.begin(), cartUIElements.end(), std::back_inserter(_cartUIElements),
                        std::back_inserter(withoutPrice), hasPrice);
    _customDropDownView = steps;
    _purchaseSummaryView = summary;
    summary.UpdatePurchaseSummary(_cartUIElements);
    AddSteps();
    steps.InitialiseComponents();
    // AddSteps() has to come first, as it sets paymentMethods.
    paymentMethods->CloseItem();
    // Works both ways: when the steps are reported incomplete again, the payment closes.
    steps._onDropdownCompletion = [this](bool isComplete) {
        isComplete ? paymentMethods->OpenItem() : paymentMethods->CloseItem();
    };
    steps.ActivateNextItem();
    BuyCart::Instance().onChanged.Add(this, &PaymentWorkflowController::CompareSoon);
    // The end of a payment sets the wait anew, so the message about its outcome has time to appear
    // before one about prices.
    GlobalPaymentPlatform::Instance().onBusyChanged.Add(this, &PaymentWorkflowController::CompareSoon);
    StartRoutine(AskForPrices());
    StartRoutine(ShowPricesOnceCalm());
}

// Nobody's purchase depends on what the shop keeps for the next one.
static void TellThatPurchaseGoesOn(bool isToBeKept) {
    const std::string title = isToBeKept ? Localized("USR_21", "No se han podido guardar tus datos")
                                         : Localized("PAY_FORM_32", "No se han podido borrar tus datos"),
                      outcome = isToBeKept
                                    ? Localized("PAY_FORM_33",
                                                "Valen para esta compra, pero la tienda no los conserva "
                                                "para otras.")
                                    : Localized("PAY_FORM_34",
                                                "Tu compra sigue adelante, pero puede que la tienda "
                                                "conserve los de antes."),
                      advice = Localized("PAY_FORM_35",
                                         "Para intentarlo otra vez, edita los datos de entrega y continúa.");
    Tell({.title = title, .message = outcome + " " + advice});
}

static void MakeDeliveryForm(DropdownItemOpenedView& view) {
    auto& data = UserDataSection::Make(view.Owner(), Localized("PAY_FORM_17", "Continuar"));
    data.ServePurchase();
    data.onAccepted.Add(&view, &DropdownItemOpenedView::CompleteView);
    data.onNotStored.Add(&view, [&view](bool isToBeKept) {
        view.CompleteView();
        TellThatPurchaseGoesOn(isToBeKept);
    });
}

void PaymentWorkflowController::AddSteps() {
    auto& purchaseCart = _customDropDownView->AddStep(Localized("PAY_FORM_04", "Lista de la compra"));
    purchaseCart.openBody = [this](auto& view) { PurchaseListOpenedController::Make(view, *this); };
    purchaseCart.completedBody = [this](auto& view) { CarouselController_UIElement::Make(view, *this); };
    auto& deliveryData = _customDropDownView->AddStep(Localized("PAY_FORM_23", "Datos de entrega"));
    deliveryData.openBody = &MakeDeliveryForm;
    deliveryData.completedBody = &DeliveryCompletedViewLogic::Make;
    // The newest header is the delivery step's only until the payment step is added below.
    // IsOccupied() reads it.
    addressStep = _customDropDownView->Headers().back();
    paymentMethods = _customDropDownView->AddStep(Localized("PAY_FORM_24", "Método de pago"));
    paymentMethods->completedBody = [this](auto& view) { PaymentMethodSelector::Make(view.Owner(), *this); };
}

// --- The prices ---

bool PaymentWorkflowController::HavePricesChanged() const {
    const auto offers = BuyCart::Instance().Lines();
    const auto hasChanged = [&](const BuyCart_UIElement& line) {
        const auto offer = std::find_if(offers.begin(), offers.end(),
                                        [&](const auto& one) { return one.product == line.product; });
        // A product the cart no longer holds, or a line that stays out of the budget, can't make
        // the page begin anew.
        if (offer == offers.end() || !line.IncludeInBudget()) return false;
        // A locked offer counts as 0. A line shown at 80 has changed when its offer is locked (80
        // against 0) or costs 75; a line shown at 0 has changed once its offer reads 25, but not
        // while that offer is locked.
        return line.currentPrice != (offer->isLocked ? 0 : offer->currentPrice);
    };
    return std::any_of(_cartUIElements.begin(), _cartUIElements.end(), hasChanged) ||
           std::any_of(withoutPrice.begin(), withoutPrice.end(), hasChanged);  // theirs may come late
}

// People see the list anew before they go on: what they pay is what they have been shown.
static void BeginAnew(double totalBefore) {
    const auto& pages = CompletePanelManager::Instance();
    pages->OpenPanel(CompletePanelType::Payment, true, {BuyCart::Instance().Lines()});
    // Read from the page just opened, so OpenPanel() must have filled it by the time it returns.
    // totalBefore is passed as a number because the old page may be gone by now.
    const double total = pages->GetCurrentPanel()->Get<PaymentWorkflowController>()->PurchaseTotal();
    Tell({.title = Localized("PAY_FORM_30", "Los precios han cambiado"),
          .message = Localized("PAY_FORM_31",
                               "La tienda ha cambiado precios o existencias mientras preparabas tu compra. "
                               "Revisa la lista antes de pagar.") +
                     "\n\n" + Localized("CAR_03", "Total") + ": <s>" + WritePrice(totalBefore) + "</s> " +
                     WritePrice(total)});
}

// True tells the caller to stop: Pay() then launches no payment, and the waiting routine ends.
bool PaymentWorkflowController::ShowChangedPrices() const {
    if (!HavePricesChanged()) return false;
    BeginAnew(PurchaseTotal());
    return true;
}

// The cart asked a moment ago, or this page before it began anew: where each answer has others, a question at
// once would have it begin anew for ever.
engine::Routine PaymentWorkflowController::AskForPrices() {
    for (;;) {
        co_await engine::RealSeconds(BuyCart::PERIOD);
        co_await BuyCart::Instance().RefreshPrices();
    }
}

// Prices come one after the other, and people hear of them once. What became of a payment comes first.
void PaymentWorkflowController::CompareSoon() {
    constexpr double CALM = 5;  // seconds without another one
    // Each call moves the time on: changes at seconds 0 and 3 lead to one comparison at 8, not at
    // 5.
    comparison = engine::Frame::RealTime() + CALM;
}

// While people pay, what was shown when they began counts. Whoever types an address or is asked something
// learns of other prices afterwards.
bool PaymentWorkflowController::IsOccupied() const {
    return GlobalPaymentPlatform::Instance().IsBusy() || PopupManager::isAnyPopupOpened ||
           addressStep->GetState() == DropDownHeaderView::State::Open;
}

engine::Routine PaymentWorkflowController::ShowPricesOnceCalm() {
    do {
        // An overdue comparison isn't lost while people are occupied: it waits until they are
        // done.
        co_await engine::Until(
            [this] { return comparison && engine::Frame::RealTime() >= *comparison && !IsOccupied(); });
        // Cleared before comparing, so that the loop waits for a further change instead of coming
        // round at once.
        comparison.reset();
    } while (!ShowChangedPrices());
}

// --- The order ---

void PaymentWorkflowController::SetQuantity(size_t line, int quantity) {
    // The index must be a valid one into Lines(), not into WithoutPrice().
    _cartUIElements[line].quantity = quantity;
    BuyCart::Instance().SetQuantity(_cartUIElements[line].product->_id, quantity);
    _purchaseSummaryView->UpdatePurchaseSummary(_cartUIElements);
}

void PaymentWorkflowController::Remove(size_t line) {
    // The line is marked, not erased, so the indices of the other lines stay valid.
    _cartUIElements[line].isWanted = false;
    BuyCart::Instance().SetWanted(_cartUIElements[line].product->_id, false);
    _purchaseSummaryView->UpdatePurchaseSummary(_cartUIElements);
}

void PaymentWorkflowController::DownloadBudget() {
    // Works on a copy: adding the lines without a price to the order itself would bring them into
    // Lines() and the payment.
    auto lines = _cartUIElements;
    lines.insert(lines.end(), withoutPrice.begin(), withoutPrice.end());
    PDFBudgetManager::BeginPdfCreation(BuyCartItemsToBudget::Convert_UIElements(lines), false);
}

}  // namespace app
