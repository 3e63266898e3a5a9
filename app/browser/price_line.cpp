/*
 * Shows a product's price, its usual price, the saving and the stock in one line. Build adds the
 * labels, listens to the shared stock control and then asks it for the product. Until an answer
 * comes, a waiting note stands where the price will be. GetPricesCompleted then fills in every
 * part and tells the inspector whether the product may still be placed.
 */
#include "app/browser/price_line.h"

#include "app/catalogue/records/object_json.h"
#include "app/commerce/component_product_stock_status.h"
#include "app/commerce/stock_control_factory.h"
#include "app/core/style/edition_color.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/browser_events.h"

namespace app {

using namespace engine::build;
using engine::Theme;

void PriceLine::AddParts() {
    const Theme& theme = Theme::Current();
    Piece(Owner()).FillWidth();
    Piece line = Row(Owner()).FillWidth().Gap(8).Align(engine::Align::Left);
    price = Text(line, "", engine::type::Price).Hidden();
    note = Text(line, Localized("INF_36", "Consultando el precio…")).Tint(theme.secondary);
    Piece chip = Row(line, "Saving")
                     .Padding({7, 2})
                     .Box(EditionColor(ApplicationColor::CorporativeAltColor), {6})
                     .Hidden();
    saving = Text(chip, "", {13, 18, 700}).Tint(EditionColor(ApplicationColor::CorporativeColor));
    rest = Space(line).Rect();
    stockStatus = Row(line, "Stock").Add<ComponentProductStockStatus>();
}

void PriceLine::Build() {
    AddParts();
    GetPricesCompleted({}, ProductStockStatus::Of(ProductStockStatus::Status::NONE));
}

void PriceLine::Build(const ObjectJson& product) {
    AddParts();
    auto& shop = StockControlFactory::Instance();
    // The event reports every product's answer, so others are sorted out by id. The id is copied
    // because the product may be gone by the time an answer comes.
    shop.onStock.Add(this, [this, &shop, id = std::string(product._id)](const std::string& productId) {
        if (productId == id) GetPricesCompleted(shop.StockOf(id).products, shop.StockOf(id).status);
    });
    // Asked after subscribing, so that an answer given at once isn't missed.
    shop.GetStockData(product);
}

void PriceLine::GetPricesCompleted(const std::optional<ProductsStockPriceCollection>& products,
                                   const ProductStockStatus& status) {
    const auto cost = PriceOf(products);
    price->SetText(cost ? WritePrice(cost->now) : Localized("CAR_14", "N/D"));
    price->Owner().SetActive(true);
    // With 674.25 now and 899.00 usually, the note shows the old price struck through and the chip
    // says 25%. A saving that comes to 0% keeps the old price but hides the chip.
    const bool isReduced = cost && cost->now < cost->usual;
    const int percent = isReduced ? cost->Saving() : 0;
    if (!cost) {
        note->SetText(Localized("INF_37", "Precio no disponible"));
    } else if (isReduced) {
        note->SetMarkup("<s>" + WritePrice(cost->usual) + "</s>");
        saving->SetText(std::to_string(percent) + "%");
    }
    note->Owner().SetActive(!cost || isReduced);
    saving->Owner().Parent()->SetActive(percent > 0);
    // A cost stands for a non-empty list of prices, so the first entry is read only when there is
    // one.
    stockStatus->Show(status, cost ? products->products_stock_prices[0].stock : 0);
    // On a narrow phone the price would be broken in two.
    if (rest->Size().x <= 0) stockStatus->Owner().SetParent(&Owner());
    // A missing price doesn't count as gone for good: when the shop doesn't answer, the product
    // can still be placed.
    const bool isGoneForGood = cost && status.GetStatus() == ProductStockStatus::Status::NOT_AVAILABLE;
    UIEvents::Trigger_ChangeButtonInspectorStatus(!isGoneForGood);
}

}  // namespace app
