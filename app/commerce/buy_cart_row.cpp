/*
 * Shows one line of the cart: a box to include it, a picture, texts and prices. MakeTemplate
 * builds the parts and HeightOf works out how tall a line will be before any row shows it, so a
 * change to the layout of one needs the same change in the other. Both HeightOf and Show take
 * their words from the same functions above. Show may run many times on one row, for the same
 * product or another, and renews pictures and stock status only when they differ.
 */
#include "app/commerce/buy_cart_row.h"

#include <algorithm>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/data_provider.h"
#include "app/catalogue/product_stock_price.h"
#include "app/catalogue/records/object_json.h"
#include "app/commerce/buy_cart.h"
#include "app/commerce/component_product_stock_status.h"
#include "app/commerce/culture_utils.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/view_settings.h"
#include "app/core/style/edition_color.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/panels/panel.h"
#include "app/ui/widgets/remote_picture.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;
using Status = ProductStockStatus::Status;

static constexpr ViewSettings<float> PICTURE{.Tablet = 76, .Mobile = 60, .Desktop = 76};
static constexpr ViewSettings<float> BRAND{.Tablet = 22, .Mobile = 16, .Desktop = 22};
static constexpr float CHECK = 44, CHECK_INSET = 10, GAP = 4, ENDS = 14, LINE = 18;
static constexpr engine::TextStyle NAME = engine::type::Strong, DETAILS = engine::type::Small,
                                   SAVING{12.5f, LINE, 700}, PRICE{15, 20, 700};

// --- Its texts ---

static std::string DetailsOf(const BuyCart_UIElement& line) {
    // Two pieces of a product with the id 123 and the collection Nube give "2 uds. · Nube · Ref.
    // 123" in Spanish. A single piece has no count, and the brand's name is only there for
    // Murvale.
    std::string text =
        line.quantity > 1 ? std::to_string(line.quantity) + " " + Localized("CAR_06", "uds.") + " · " : "";
    if (ConfigurationInstaller::Instance().IsMurvale())
        text += DataProvider::Instance().GetBrandCompleteName(line.product->brand) + " · ";
    const std::string& collection = line.product->filters.brandProvider_id;
    if (!collection.empty()) text += collection + " · ";
    return text + Localized("CAR_07", "Ref.") + " " + line.product->_id;
}

static std::string SavingOf(const BuyCart_UIElement& line) {
    const std::string saving = CultureUtils::WriteSaving(line.normalPrice, line.currentPrice);
    // An empty text here makes Show hide the label and HeightOf leave out its height.
    if (saving.empty() || line.isLocked) return {};
    return Localized("CAR_04", "Ahorras") + " " + saving +
           (line.quantity > 1 ? " " + Localized("CAR_05", "por unidad") : "");
}

static std::string PriceOfAll(double unitPrice, int quantity) {
    MoneySum sum;
    sum.Add(unitPrice, quantity);
    return WritePrice(sum.Euros());
}

static std::string CurrentPriceOf(const BuyCart_UIElement& line) {
    // The order matters: while the shop is being asked, the dots hide even a price of 0, which
    // would otherwise read as not available. Only a line that is neither locked nor without a
    // price gets an amount, for all its pieces: 87.5 for each of two makes 175.
    if (line.m_itemStatus == Status::CHECKING_STATUS) return "…";
    if (line.isLocked || line.currentPrice == 0) return Localized("CAR_14", "N/D");
    return PriceOfAll(line.currentPrice, line.quantity);
}

// --- Its parts ---

engine::SceneObject& BuyCartRow::MakeTemplate(engine::SceneObject& parent) {
    const Theme& theme = Theme::Current();
    const float margin = Panel::MARGIN.GetSettingByCurrentPlatform();
    const float size = PICTURE.GetSettingByCurrentPlatform();
    Piece place = Column(parent, "Line").Hidden().Padding({margin, 0});
    auto& made = place.Add<BuyCartRow>();
    Piece row = Row(place).Fill().Gap(GAP).Padding({0, 0, ENDS, ENDS}).Align(Align::TopLeft);
    row.Edge(Align::Bottom);

    // The box is larger than it looks, so it reaches into the margin.
    Piece check = Column(row, "Check").Size(CHECK - CHECK_INSET, size).Align(Align::Right);
    made.includeInBudget = Checkbox(check, "").Width(CHECK).Align(Align::Center);
    Piece picture = Element(row, "Picture").Size(size, size).Box(theme.light, {8});
    Piece thumbnail = Element(picture, "Thumbnail").Stretch(4).Box(theme.white);
    thumbnail.Get<engine::Image>().SetKeepsAspect(true);
    made.m_thumbnail = RemotePicture::Make(thumbnail);
    const float brand = BRAND.GetSettingByCurrentPlatform();
    made.m_brandIcon = PictureOf(picture, nullptr, brand, brand).Pin(Align::TopRight, {-4, -4});

    Piece texts = Column(row, "Texts").FillWidth().Padding({CHECK_INSET, 0});
    made.m_tittle = Text(texts, "", NAME).FillWidth();
    made.details = Text(texts, "", DETAILS).Tint(theme.secondary).FillWidth();
    // The details never wrap, and HeightOf counts on that by adding a single line for them.
    made.details->SetOverflow(engine::Overflow::Ellipsis);
    made._stockStatus = Row(texts, "Stock").Add<ComponentProductStockStatus>().InOneLine();
    made.saving = Text(texts, "", SAVING).Tint(EditionColor(ApplicationColor::CorporativeColor)).FillWidth();

    Piece prices = Column(row, "Prices").Align(Align::TopRight);
    made.m_currentPrice = Text(prices, "", PRICE);
    made.m_price = Text(prices, "", DETAILS).Tint(theme.secondary);
    return place;
}

// As far as texts take several lines.
float BuyCartRow::HeightOf(const BuyCart_UIElement& line, float width) {
    engine::Display& display = engine::Host::Current().display;
    const float size = PICTURE.GetSettingByCurrentPlatform();
    const float price = display.MeasureText(CurrentPriceOf(line), PRICE, 0).x;
    // What is left for the texts once everything beside them is taken off: both margins, the 34 of
    // the check column, the picture, three gaps between four pieces, the texts' padding on both
    // sides and the price. On a desktop that is 34 + 76 + 12 + 20 = 142, besides margins and
    // price. The price is rounded up so that the texts aren't measured wider than they will be.
    const float rest = width - 2 * Panel::MARGIN.GetSettingByCurrentPlatform() - (CHECK - CHECK_INSET) -
                       size - 3 * GAP - 2 * CHECK_INSET - std::ceil(price);
    const auto heightOf = [&](const std::string& text, const engine::TextStyle& style) {
        // An empty text takes no room, though measuring it could still give the height of a line.
        return text.empty() ? 0 : display.MeasureText(text, style, rest).y;
    };
    const float texts = heightOf(line.product->GetNameLanguage(), NAME) + DETAILS.lineHeight +
                        ComponentProductStockStatus::HeightOf(line.m_itemStatus) +
                        heightOf(SavingOf(line), SAVING);
    // The picture sets the least height, with 14 above and below: 76 + 28 = 104 on a desktop or
    // tablet, 60 + 28 = 88 on a mobile.
    return std::max(size, texts) + 2 * ENDS;
}

void BuyCartRow::OnCreated() {
    // Reads productId when the box changes, not now, because the row may show another product by
    // then.
    includeInBudget->onChange.Add(this,
                                  [this](bool isOn) { BuyCart::Instance().SetWanted(productId, isOn); });
}

// --- What it shows ---

void BuyCartRow::Show(const BuyCart_UIElement& line) {
    const std::string name = line.product->GetNameLanguage();
    // Prices and quantities change far more often than the product, so the pictures are asked for
    // only when the row gets another one.
    if (productId != line.product->_id) {
        productId = line.product->_id;
        // Holds the product itself, not the line, which may be gone by the time the picture is
        // fetched.
        m_thumbnail->Show([product = line.product](auto onReady) {
            AssetResourceHandler::GetThumbnail(*product, onReady);
        });
        ShowBrandIcon(line.product->brand);
    }
    const Theme& theme = Theme::Current();
    const engine::Color ink = line.isLocked ? theme.secondary : theme.ink;
    m_tittle->SetText(name).SetColor(ink);
    m_currentPrice->SetColor(ink);
    details->SetText(DetailsOf(line));
    saving->SetText(SavingOf(line)).Owner().SetActive(!saving->Text().empty());
    ShowPrice(line);
    // The box was made without a text, so its name has to say which product it includes.
    includeInBudget->SetName(Localized("CAR_12", "Incluir") + " " + name);
    includeInBudget->SetInteractable(!line.isLocked);
    // Not the same as isWanted: a line that can't be had shows an empty box even if people want
    // it.
    includeInBudget->SetOn(line.IncludeInBudget());
}

void BuyCartRow::ShowBrandIcon(const std::string& brand) {
    const auto icon = DataProvider::Instance().GetBrandIcon(brand);
    // Without an icon the whole object is switched off, so that no empty square covers the
    // picture's corner.
    m_brandIcon->SetSprite(icon).Owner().SetActive(icon != nullptr);
}

void BuyCartRow::ShowPrice(const BuyCart_UIElement& line) {
    const std::string now = CurrentPriceOf(line), usual = PriceOfAll(line.normalPrice, line.quantity);
    // Two pieces at 80 that usually cost 100 show 160 and, crossed out, 200. A locked line has no
    // price to compare, so nothing is crossed out.
    const bool isReduced = !line.isLocked && line.normalPrice > line.currentPrice;
    m_currentPrice->SetText(now);
    m_price->SetMarkup("<s>" + usual + "</s>").Owner().SetActive(isReduced);
    // Everything above is set on each call, since a price can change while the status, stock and
    // quantity stay as they were. shownQuantity starts at 0, so the first line with any pieces
    // gets past this.
    if (shownStatus == line.m_itemStatus && shownStock == line.stock && shownQuantity == line.quantity)
        return;
    shownStatus = line.m_itemStatus;
    shownStock = line.stock;
    shownQuantity = line.quantity;
    _stockStatus->Show(ProductStockStatus::Of(line.m_itemStatus), line.stock, line.quantity);
}

}  // namespace app
