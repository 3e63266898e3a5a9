#include "app/profile/purchase_history_section.h"

#include "app/commerce/pdf_budget_manager.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/profile/purchase_asset_data.h"
#include "app/profile/purchase_history_controller.h"
#include "app/profile/user_data_provider.h"
#include "engine/io/culture.h"
#include "engine/io/record_description.h"
#include "engine/time/log.h"

namespace app {

using namespace engine::build;
using engine::Theme;

void PurchaseHistorySection::OnCreated() {
    Piece content = Build(Localized("USR_04", "¿Tienes alguna duda sobre una compra? Escríbenos a"));
    shippingHistoryPurchasesContent = Column(content, "Purchases").FillWidth().Gap(12);
    Load();
}

void PurchaseHistorySection::Load() {
    Wait();
    const engine::Ref<PurchaseHistorySection> self = *this;
    PurchaseHistoryController::DownloadPurchaseHistoryOfCurrentUser()
        .Then([self] {
            if (self) self->Show();
        })
        .Catch([self](const std::string& reason) {
            engine::Log::Error(reason);
            if (self) self->Say(Localized("USR_23", "No se han podido leer tus compras."), true);
        });
}

// A date that can't be read stands as the shop has written it.
static std::string DateOf(const PurchaseAssetData& purchase) {
    const auto date = purchase.Date();
    return date ? engine::WriteDate(*date, "dd/MM/yyyy") : std::string(purchase.date);
}

static void AddPurchase(engine::SceneObject& list, const PurchaseAssetData& purchase) {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece row = isPhone ? Column(list, "Purchase") : Row(list, "Purchase");
    row.FillWidth()
        .Gap(isPhone ? 8.f : 20.f)
        .Padding({20, 16})
        .Box(Theme::Current().white, Theme::Current().Card());
    const auto add = [&](const std::string& caption, const std::string& value) {
        Piece text = Text(row, caption + ": " + value, engine::type::Strong);
        return isPhone ? text : text.Width(130);  // below those of the other purchases
    };
    add(Localized("USR_25", "Pedido"), purchase.transactionId).FillWidth();
    add(Localized("USR_26", "Fecha"), DateOf(purchase));
    add(Localized("USR_27", "Total"), purchase.total + " €");
    const std::string budget = Localized("POP_81", "Descargar presupuesto");
    Piece download = TextButton(row, budget, Theme::Current().Secondary());
    download.Called(budget + " " + purchase.transactionId);
    download.Get<engine::Button>().onClick.Add(
        &list, [items = purchase.purchases] { PDFBudgetManager::BeginPdfCreation(items, true); });
}

void PurchaseHistorySection::Show() {
    const auto& purchases = UserDataProvider::Instance().PurchaseHistory;
    if (purchases.empty()) return Say(Localized("USR_24", "Todavía no has comprado nada."), false);
    for (const auto& purchase : purchases) AddPurchase(*shippingHistoryPurchasesContent, *purchase);
    ShowContent();
}

}  // namespace app
