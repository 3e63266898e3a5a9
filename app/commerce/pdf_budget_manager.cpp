/*
 * Makes a budget as a PDF from the items of a purchase. BeginPdfCreation asks for a name and
 * starts the Create routine, which gathers the data, takes a picture of the home if wanted, has
 * the device make the PDF and saves it under that name. Hints tell when the work begins and when
 * the file is ready; a failure is told in a notice instead.
 */
#include "app/commerce/pdf_budget_manager.h"

#include <algorithm>

#include "app/commerce/budget_pdf.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/trimmed.h"
#include "app/home/current_project.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/popups/ask.h"
#include "app/view/home_picture.h"
#include "engine/io/culture.h"

namespace app {

using Items = std::vector<BuyCartItemsToBudget>;

static constexpr const char *IN_THE_MAKING = "CAR_13", *READY = "POP_07";  // hints
static constexpr float HINT_SECONDS = 4;

// As people have called it: browsers replace what no file may be called.
static std::string FileNameOf(const std::string& name) {
    // A name of blanks alone counts as none and gives "Sin Nombre.pdf" or its translation.
    const std::string given = Trimmed(name);
    return (given.empty() ? Localized("BUD_14", "Sin Nombre") : given) + ".pdf";
}

static void Hint(const char* text) {
    HintPopupController& hints = *HintPopupController::Instance();
    // The hint about the work in progress goes first, so that READY takes its place instead of
    // joining it.
    hints.CloseHintPopup(IN_THE_MAKING);
    hints.SetHintPopupLocationTextForALimitedTime(text, HINT_SECONDS);
}

static PurchaseBudgetData GetBudgetData(const std::string& name, const Items& items, bool omitScreenshot) {
    const auto& edition = ConfigurationInstaller::Instance();
    const auto style = edition.InstallSettings<ApplicationStyle>();
    const auto& project = CurrentProject::Instance();
    PurchaseBudgetData budget;
    budget.projectName = name;
    budget.currentDate = engine::WriteDate(engine::LocalTime(), "dd/MM/yyyy");
    budget.purchaseList = items;
    budget.conditions = BudgetConditions::Of(*style, edition.IsMurvale());
    budget.base64ImageLogo = style->budgetCartPDFLogo;
    if (omitScreenshot) return budget;  // of a past purchase, which may be of another project
    // A project that isn't saved in the backend leaves the code unset.
    if (project.IsSceneSavedInBackend()) budget.numericCode = project.GetProjectId();
    return budget;
}

// Name and items are taken by value, since the routine goes on while the picture is taken and the
// caller's own may be gone by then.
static engine::Routine Create(std::string name, Items items, bool omitScreenshot) {
    Hint(IN_THE_MAKING);
    PurchaseBudgetData budget = GetBudgetData(name, items, omitScreenshot);
    // The picture has to be complete before DefinePdf reads the budget below. Without it
    // projectImage stays as it was created.
    if (!omitScreenshot) co_await TakeHomePictureInParts(1280, 768, budget.projectImage);
    engine::Device& device = engine::Host::Current().device;
    // The name is copied into the callback, which may run after this routine and its variables
    // have ended.
    const auto give = [&device, name](const engine::Bytes& pdf) {
        // Empty bytes mean that no PDF could be made, so nothing is saved and READY isn't shown.
        if (pdf.empty()) {
            Tell(Notice{.title = Localized("POP_04", "No se ha podido crear el presupuesto"),
                        .message = Localized("POP_05", "Vuelve a intentarlo en un momento.")});
            return;
        }
        device.SaveFile({FileNameOf(name), pdf});
        Hint(READY);
    };
    device.MakePdf(DefinePdf(budget), give);
}

void PDFBudgetManager::BeginPdfCreation(const Items& items, bool omitScreenshot) {
    Ask(TextQuestion{.title = Localized("POP_25", "Crear presupuesto"),
                     .message = Localized("POP_26", "Nombre del presupuesto"),
                     .placeholder = Localized("POP_27", "Nombre del presupuesto")})
        .Then([items, omitScreenshot](const std::optional<std::string>& name) {
            // No name at all starts nothing. An empty one does, and FileNameOf finds a replacement
            // for it.
            if (name) engine::Routines::Start(Create(*name, items, omitScreenshot));
        });
}

}  // namespace app
