/*
 * Builds one row of the purchase list and keeps its figures up to date. Make() creates the parts
 * that stay the same, then calls Show() for those that follow from the quantity: stock, prices and
 * saving. The row doesn't change the order itself: a chosen quantity or a press on delete is only
 * raised as an event, and the figures stay as they are until Show() is called with the changed
 * line.
 */
#include "app/purchase/purchase_item_ui_element.h"

#include "app/catalogue/product_stock_price.h"
#include "app/catalogue/records/object_json.h"
#include "app/commerce/buy_cart_ui_element.h"
#include "app/commerce/component_product_stock_status.h"
#include "app/commerce/culture_utils.h"
#include "app/core/settings/view_settings.h"
#include "app/core/style/edition_color.h"
#include "app/core/texts/localization_helper.h"
#include "app/purchase/product_picture.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static constexpr int MOST = 40;

PurchaseItem_UIElement& PurchaseItem_UIElement::Make(engine::SceneObject& list,
                                                     const BuyCart_UIElement& line) {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece row = Row(list, "Product").FillWidth().Gap(isPhone ? 12.f : 16.f).Padding({0, 16});
    row.Align(Align::TopLeft).Edge(Align::Bottom);
    auto& item = row.Add<PurchaseItem_UIElement>();
    AddProductPicture(row, line.product, 76);
    Piece texts = Column(row, "Texts").FillWidth().Gap(2);
    item.AddTexts(texts, line);
    Piece controls = isPhone ? Row(texts, "Controls").Padding({0, 0, 8, 0}) : Row(row, "Controls");
    item.AddControls(controls, line);
    item.AddPrices(Column(row, "Prices"));
    // Comes last, since it writes to the labels and the stock status made above.
    item.Show(line);
    return item;
}

void PurchaseItem_UIElement::AddTexts(Piece column, const BuyCart_UIElement& line) {
    const ObjectJson& product = *line.product;
    Text(column, product.GetNameLanguage(), {15, 20, 700}).FillWidth();
    Text(column, product.filters.brandProvider_id, engine::type::Small)
        .FillWidth()
        .Tint(Theme::Current().secondary);
    _stockStatus = Row(column, "Stock").Add<ComponentProductStockStatus>().InOneLine();
    _saveData = Text(column, "", {13, 18, 700}).Tint(EditionColor(ApplicationColor::CorporativeColor));
}

void PurchaseItem_UIElement::AddControls(Piece row, const BuyCart_UIElement& line) {
    row.Gap(4);
    std::vector<std::string> quantityOptions;
    // A line that already has more than MOST gets a longer list, or its quantity couldn't be
    // selected: 55 gives options 1 to 55, while 3 gives 1 to 40.
    for (int i = 1; i <= std::max(MOST, line.quantity); ++i) quantityOptions.push_back(std::to_string(i));
    const std::string name = ": " + line.product->GetNameLanguage();
    Piece choice = Choice(row, "", quantityOptions).Called(Localized("PAY_FORM_14", "Cantidad") + name);
    choice.Rect().SetSizing(engine::Sizing::Own, engine::Sizing::Own);
    auto& quantity = choice.Width(80).Get<engine::Dropdown>();
    // Options count from 0 and quantities from 1, so 3 is option 2, and the handler adds the 1
    // back. It is attached afterwards, so this first value isn't reported as a choice.
    quantity.SetValue(line.quantity - 1);
    quantity.onChange.Add(this, [this](int option) { onQuantity.Raise(option + 1); });
    IconButton(row, "trash", Localized("PAY_FORM_07", "Eliminar producto") + name)
        .Get<engine::Button>()
        .onClick.Add(this, [this] { onDelete.Raise(); });
}

void PurchaseItem_UIElement::AddPrices(Piece column) {
    column.Align(Align::TopRight);
    if (CurrentPlatform() != BuildPlatform::Mobile) column.Width(110);
    _currentPrice = Text(column, "", {16, 22, 700});
    _price = Text(column, "").Tint(Theme::Current().secondary);
}

void PurchaseItem_UIElement::Show(const BuyCart_UIElement& line) {
    _stockStatus->Show(ProductStockStatus::Of(line.m_itemStatus), line.stock, line.quantity);
    // Totals of this line alone: at a subtotal of 200 and a total of 160, 160 is shown in bold and
    // 200 struck through beneath it.
    const CartTotals totals({line});
    const std::string saving = CultureUtils::WriteSaving(totals.subTotal, totals.total);
    _currentPrice->SetText(WritePrice(totals.total));
    _price->SetMarkup("<s>" + WritePrice(totals.subTotal) + "</s>");
    // Without a saving the struck price would only repeat the current one, so it is hidden
    // together with the saving label.
    _price->Owner().SetActive(!saving.empty());
    _saveData->SetText(Localized("CAR_04", "Ahorras") + " " + saving);
    _saveData->Owner().SetActive(!saving.empty());
}

}  // namespace app
