/*
 * Fills the list step of a purchase with one entry for each line that counts in the budget, a note
 * on the goods without a price, and the button that leads on. The lines themselves stay in the
 * workflow controller; an entry knows its line only by index. A change of quantity or a confirmed
 * deletion goes to the workflow first, and what is shown is then read back from it. The bar with
 * the button comes and goes with the step.
 */
#include "app/purchase/purchase_list_opened_controller.h"

#include "app/catalogue/records/object_json.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/purchase/complete_payment_view.h"
#include "app/purchase/payment_workflow_controller.h"
#include "app/purchase/purchase_item_ui_element.h"
#include "app/ui/popups/ask.h"

namespace app {

using namespace engine::build;
using engine::Theme;

// The workflow is assigned only once Add has returned, so OnCreated, which reads it, has to run
// later than that.
void PurchaseListOpenedController::Make(DropdownItemOpenedView& view, PaymentWorkflowController& workflow) {
    view.Owner().Add<PurchaseListOpenedController>()._paymentWorkflowController = workflow;
}

void PurchaseListOpenedController::OnCreated() {
    const auto& lines = _paymentWorkflowController->Lines();
    for (size_t line = 0; line < lines.size(); ++line) {
        if (lines[line].IncludeInBudget()) AddItem(line);
    }
    AddNamesWithoutPrice();
    nothingLeft = Text(Owner(), Localized("PAY_FORM_16",
                                          "No queda nada en tu lista. Cierra esta página y elige "
                                          "en el carrito qué quieres comprar."))
                      .FillWidth()
                      .Tint(Theme::Current().secondary);
    Piece actions = CompletePaymentView::MakeActions(Owner());
    // The parent of the actions is kept, so that the whole bar disappears with this step and not
    // just its button.
    bar = *actions.Rect().Owner().Parent();
    Piece next = TextButton(actions, Localized("PAY_FORM_17", "Continuar"), Theme::Current().Primary());
    CurrentPlatform() == BuildPlatform::Mobile ? next.Height(48).FillWidth() : next.Size(160, 48);
    continueButton = next;
    // Make puts this controller on the view's own object, which is why Get finds the view here.
    continueButton->onClick.Add(Get<DropdownItemOpenedView>(), &DropdownItemOpenedView::CompleteView);
    ShowWhetherAnythingIsLeft();
}

void PurchaseListOpenedController::OnEnabled() {
    bar->SetActive(true);
}

void PurchaseListOpenedController::OnDisabled() {
    // There is no bar before OnCreated has run, and being disabled that early must do no harm.
    if (bar) bar->SetActive(false);
}

void PurchaseListOpenedController::AddItem(size_t line) {
    auto& workflow = *_paymentWorkflowController;
    const engine::Ref<PurchaseItem_UIElement> item =
        PurchaseItem_UIElement::Make(Owner(), workflow.Lines()[line]);
    item->onQuantity.Add(this, [&workflow, line, item](int quantity) {
        workflow.SetQuantity(line, quantity);
        // Read anew from the workflow, so the entry shows the quantity that was kept there.
        item->Show(workflow.Lines()[line]);
    });
    item->onDelete.Add(this, [this, line, item] { AskToDelete(line, item); });
}

void PurchaseListOpenedController::AddNamesWithoutPrice() {
    std::string names;
    for (const BuyCart_UIElement& line : _paymentWorkflowController->WithoutPrice()) {
        // The separator goes before each name but the first: two names give "A, B".
        if (line.IncludeInBudget()) names += (names.empty() ? "" : ", ") + line.product->GetNameLanguage();
    }
    if (names.empty()) return;
    Text(Row(Owner(), "Without price").FillWidth().Padding({0, 16}),
         Localized("PAY_FORM_29", "Sin precio, no se pueden comprar aquí:") + " " + names + ".")
        .FillWidth()
        .Tint(Theme::Current().secondary);
}

void PurchaseListOpenedController::AskToDelete(size_t line, const engine::Ref<PurchaseItem_UIElement>& item) {
    const std::string name = _paymentWorkflowController->Lines()[line].product->GetNameLanguage();
    Ask(Confirm{.title = Localized("PAY_FORM_07", "Eliminar producto"),
                .message =
                    Localized("PAY_FORM_06", "¿Seguro que quieres eliminar ") + engine::Literal(name) + "?",
                .yes = Localized("REND_14", "Eliminar"),
                .no = Localized("POP_01", "Cancelar"),
                .destroys = true})
        .Then([self = engine::Ref<PurchaseListOpenedController>(*this), line, item](Answer answer) {
            // The page may be gone by the time the question is answered, and then self is empty.
            if (answer != Answer::YES || !self) return;
            self->_paymentWorkflowController->Remove(line);
            // The entry is only hidden. The others keep the index they were made with, so Remove
            // must not shift the lines behind this one.
            item->Owner().SetActive(false);
            self->ShowWhetherAnythingIsLeft();
        });
}

// Has to follow each removal. An empty list counts as nothing left, since any_of is false for it.
void PurchaseListOpenedController::ShowWhetherAnythingIsLeft() {
    const auto& lines = _paymentWorkflowController->Lines();
    const bool isAnything =
        std::any_of(lines.begin(), lines.end(), [](const auto& line) { return line.IncludeInBudget(); });
    nothingLeft->SetActive(!isAnything);
    continueButton->SetInteractable(isAnything);
}

}  // namespace app
