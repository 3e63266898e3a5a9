#include "app/commerce/component_buy_cart.h"

#include <algorithm>

#include "app/catalogue/product_stock_price.h"
#include "app/commerce/buy_cart.h"
#include "app/commerce/buy_cart_items_to_budget.h"
#include "app/commerce/buy_cart_row.h"
#include "app/commerce/pdf_budget_manager.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/edition_color.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/panels/panel.h"
#include "app/ui/popups/ask.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;
using Status = ProductStockStatus::Status;

void ComponentBuyCart::Build() {
    const Theme& theme = Theme::Current();
    Piece(Owner()).Fill();
    rows = Rows(Owner(), BuyCartRow::MakeTemplate(Owner()), 0);
    rows->SetRowHeight(
        [this](int i) { return BuyCartRow::HeightOf(lines[static_cast<size_t>(i)], shownWidth); });
    rows->onFill.Add(this, [this](int i, engine::SceneObject& row) {
        row.Get<BuyCartRow>()->Show(lines[static_cast<size_t>(i)]);
    });
    Piece empty = Column(rows->Owner(), "Nothing").OutsideGroup().Stretch().Align(Align::Center).Padding(32);
    Text(empty,
         Localized("CAR_10", "Tu carrito está vacío. Aquí aparecen los muebles que colocas en tu casa."))
        .Tint(theme.secondary)
        .Align(Align::Center);
    nothing = empty;
    AddTotals();

    BuyCart::Instance().onChanged.Add(this, [this] { isOutdated = true; });
    StartRoutine(FollowPrices());
}

void ComponentBuyCart::AddTotals() {
    const Theme& theme = Theme::Current();
    const float margin = Panel::MARGIN.GetSettingByCurrentPlatform();
    Piece totals = Column(Owner(), "Totals").FillWidth().Gap(6).Padding({margin, 14}).Edge(Align::Top);
    below = totals;
    // Side by side, and beside the buttons, where there is little height.
    isLow = IsLowPhone();
    Piece sums = isLow ? Row(totals.Padding({margin, 8}), "Sums").FillWidth().Gap(16) : totals;
    const auto add = [&](const std::string& caption, engine::TextStyle style, engine::Color color) {
        if (isLow) {
            Piece block = Column(sums, caption);
            Text(block, caption, engine::type::Small).Tint(color);
            return Text(block, "", style).Tint(color);
        }
        Piece line = Row(sums, caption).FillWidth();
        Text(line, caption, style).Tint(color).FillWidth();
        return Text(line, "", style).Tint(color);
    };
    subTotal = add(Localized("CAR_01", "Subtotal"), engine::type::Body, theme.ink);
    promotions = add(Localized("CAR_02", "Descuentos"), engine::type::Strong,
                     EditionColor(ApplicationColor::CorporativeColor));
    total = add(Localized("CAR_03", "Total"), engine::type::Total, theme.ink);
    note = Text(totals, "", engine::type::Small).Tint(theme.secondary).FillWidth();
    note->SetAnnounced(true);

    if (isLow) Space(sums);
    Piece buttons = Row(sums, "Buttons").Gap(10);
    AddButtons(buttons);
    if (isLow) return;
    buttons.FillWidth().Padding({0, 0, 6, 0});
    if (paymentButton) Piece(paymentButton->Owner()).FillWidth();
}

void ComponentBuyCart::AddButtons(Piece buttons) {
    const Theme& theme = Theme::Current();
    ZelmoraGlobalSettings switches;
    ConfigurationInstaller::Instance().InstallSettings(switches);
    const bool sells = switches.paymentPlatform;
    Piece budget = TextButton(buttons, Localized("POP_25", "Crear presupuesto"),
                              sells ? theme.Secondary() : theme.Primary(), "file-text");
    budgetButton = budget;
    budgetButton->onClick.Add(this, &ComponentBuyCart::GenerateBudget);
    if (!sells) {
        budget.FillWidth();
        return;
    }
    paymentButton = TextButton(buttons, Localized("CAR_11", "Comprar"), theme.Primary());
    paymentButton->onClick.Add(this, &ComponentBuyCart::OpenPaymentView);
}

// --- What it shows ---

engine::Routine ComponentBuyCart::FollowPrices() {
    BuyCart::Instance().AskForPrices();
    for (;;) {
        co_await engine::RealSeconds(BuyCart::PERIOD);
        BuyCart::Instance().RefreshPrices();
    }
}

// Once a frame, however many prices arrive; names take other lines in a window of another width. A phone may
// be turned round at any time.
void ComponentBuyCart::OnAfterFrame() {
    if (isLow != IsLowPhone()) {
        engine::Scene::Destroy(below.Get());
        AddTotals();
        isOutdated = true;
    }
    const float width = rows->Get<engine::RectTransform>()->Size().x;
    if (!isOutdated && width == shownWidth) return;
    isOutdated = false;
    shownWidth = width;
    Refresh();
}

void ComponentBuyCart::Refresh() {
    lines = BuyCart::Instance().Lines();
    rows->Show(static_cast<int>(lines.size()), false);
    nothing->SetActive(lines.empty());
    ShowTotals();
}

void ComponentBuyCart::ShowTotals() {
    const CartTotals totals(lines);
    subTotal->SetText(WritePrice(totals.subTotal));
    promotions->SetText(WritePrice(totals.promotions));
    total->SetText(WritePrice(totals.total));

    const auto isThereAny = [this](const auto& which) {
        return std::any_of(lines.begin(), lines.end(), which);
    };
    const bool isWaiting = isThereAny([](const auto& line) {
        return line.IncludeInBudget() && line.m_itemStatus == Status::CHECKING_STATUS;
    });
    const bool lacksPrice =
        isThereAny([](const auto& line) { return line.IncludeInBudget() && line.currentPrice == 0; });
    std::string notes;
    if (isWaiting) {
        notes = Localized("CAR_08", "Faltan precios por llegar: el total todavía puede cambiar.");
    } else if (lacksPrice) {
        notes = Localized("CAR_09", "Hay productos sin precio. Se quedan fuera del total.");
    }
    if (BuyCart::Instance().LeavesOutAny()) {
        if (!notes.empty()) notes += "\n";
        notes += Localized("CAR_15",
                           "Lo que está fuera de las habitaciones no entra en el carrito ni en el "
                           "presupuesto.");
    }
    note->SetText(notes).Owner().SetActive(!notes.empty());
    budgetButton->SetInteractable(!isWaiting);
    if (paymentButton) paymentButton->SetInteractable(!isWaiting && totals.total > 0);
}

// --- What comes next ---

void ComponentBuyCart::GenerateBudget() {
    const auto items = BuyCartItemsToBudget::Convert_UIElements(lines);
    if (!items.empty()) return PDFBudgetManager::BeginPdfCreation(items, false);
    Tell(Notice{.title = Localized("POP_15", "Atención"),
                .message = Localized("POP_16", "No has elegido nada para el presupuesto")});
}

void ComponentBuyCart::OpenPaymentView() {
    CompletePanelManager::Instance()->OpenPanel(CompletePanelType::Payment, true, {lines});
}

}  // namespace app
