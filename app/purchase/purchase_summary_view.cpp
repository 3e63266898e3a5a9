/*
 * Shows the amounts of an order on a card. Make lays out the rows with empty amounts and keeps a
 * reference to each amount's label; UpdatePurchaseSummary then fills them all from one CartTotals,
 * so they agree with each other. It has to be called again whenever the lines change, as the view
 * keeps none of them.
 */
#include "app/purchase/purchase_summary_view.h"

#include "app/catalogue/product_stock_price.h"
#include "app/commerce/buy_cart_ui_element.h"
#include "app/core/style/edition_color.h"
#include "app/core/texts/localization_helper.h"

namespace app {

using namespace engine::build;
using engine::Theme;

// Returns the label of the amount, not the row, so that the caller can change its text later. The
// name takes the spare width and pushes the amount to the far side.
static Piece AddAmount(engine::SceneObject& card, const std::string& name, engine::Color color,
                       engine::TextStyle style = engine::type::Body) {
    Piece row = Row(card, name).FillWidth().Gap(12);
    Text(row, name, style).FillWidth().Tint(color);
    return Text(row, "", style).Tint(color);
}

PurchaseSummaryView& PurchaseSummaryView::Make(engine::SceneObject& place) {
    const Theme& theme = Theme::Current();
    Piece card = Column(place, "Summary").FillWidth().Padding(20).Gap(12).Box(theme.light, {14});
    auto& view = card.Add<PurchaseSummaryView>();
    Text(card, Localized("PAY_FORM_08", "Resumen"), engine::type::PanelTitle);
    view.subTotal = AddAmount(card, Localized("CAR_01", "Subtotal"), theme.ink);
    view.promotions = AddAmount(card, Localized("CAR_02", "Descuentos"),
                                EditionColor(ApplicationColor::CorporativeColor), engine::type::Strong);
    view.totalNoIVA = AddAmount(card, Localized("PAY_FORM_11", "Total sin IVA"), theme.ink);
    view.iva = AddAmount(card, Localized("PAY_FORM_12", "IVA (21 %)"), theme.ink);
    Divider(card);
    view.total = AddAmount(card, Localized("CAR_03", "Total"), theme.ink, engine::type::Total);
    view.total->SetAnnounced(true);
    return view;
}

void PurchaseSummaryView::UpdatePurchaseSummary(const std::vector<BuyCart_UIElement>& lines) {
    const CartTotals totals(lines);
    subTotal->SetText(WritePrice(totals.subTotal));
    promotions->SetText(WritePrice(totals.promotions));
    // The total already contains the tax, so it is taken off here: 124.00 less 21.52 leaves
    // 102.48.
    totalNoIVA->SetText(WritePrice(totals.total - totals.iva));
    iva->SetText(WritePrice(totals.iva));
    total->SetText(WritePrice(totals.total));
}

}  // namespace app
