#include "app/commerce/pdf_budget_manager.h"

#include <algorithm>

#include "app/commerce/budget_pdf.h"
#include "app/core/texts/localization_helper.h"
#include "app/projects/home_picture.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/popups/ask.h"
#include "engine/io/culture.h"

namespace app {

static constexpr auto Localized = &LocalizationHelper::TextOr;

static std::string FileNameOf(std::string name) {
    const auto stays = [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == ':' ||
               c == ',';
    };
    std::erase_if(name, [&](char c) { return !stays(c); });
    return (name.empty() ? "Sin Nombre" : name) + ".pdf";
}

static void Create(const std::string& name, const std::vector<BuyCartItemsToBudget>& items,
                   bool omitScreenshot) {
    const auto& project = SaveAndLoadManager::Instance();
    PurchaseBudgetData budget{.projectName = name,
                              .numericCode = project.IsSceneSavedInBackend() ? project.GetProjectId() : "",
                              .currentDate = engine::WriteDate(engine::LocalTime(), "dd/MM/yyyy"),
                              .purchaseList = items};
    if (!omitScreenshot) budget.projectImage = TakeHomePicture(1280, 768);

    engine::Device& device = engine::Host::Current().device;
    device.MakePdf(DefinePdf(budget), [&device, name](const engine::Bytes& pdf) {
        if (!pdf.empty()) return device.SaveFile({FileNameOf(name), pdf});
        Tell(Notice{.title = Localized("POP_04", "Error al generar el presupuesto"),
                    .message = Localized("POP_05", "No se ha podido generar el presupuesto")});
    });
}

void PDFBudgetManager::BeginPdfCreation(const std::vector<BuyCartItemsToBudget>& items, bool omitScreenshot) {
    Ask(TextQuestion{.title = Localized("POP_25", "Crear Presupuesto"),
                     .message = Localized("POP_26", "Nombre del Presupuesto"),
                     .placeholder = Localized("POP_27", "Nombre Presupuesto")})
        .Then([items, omitScreenshot](const std::optional<std::string>& name) {
            if (name) Create(*name, items, omitScreenshot);
        });
}

}  // namespace app
