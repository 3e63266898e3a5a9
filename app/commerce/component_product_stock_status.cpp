/*
 * Turns a stock status into an icon, a word and sometimes a second text, all in one colour. Show
 * is the way in for a retailer's answer: it picks the case from the status and the units, then
 * either hands it to SetProductStockStatus, which rebuilds the children and makes the object
 * visible, or switches the object off. InOneLine only sets a flag that the next rebuild reads, so
 * it has to be called before a status is set.
 */
#include "app/commerce/component_product_stock_status.h"

#include "app/core/style/edition_color.h"
#include "app/core/texts/localization_helper.h"
#include "engine/ui/build.h"

namespace app {

using namespace engine::build;

// HeightOf answers with the line height of this style, so a change here also changes the room that
// is kept for the word.
static constexpr engine::TextStyle WORD{13, 18, 700};

void ComponentProductStockStatus::OnCreated() {
    Piece(Owner()).Gap(5).Hidden();
}

ComponentProductStockStatus& ComponentProductStockStatus::InOneLine() {
    isOneLine = true;
    return *this;
}

void ComponentProductStockStatus::SetProductStockStatus(StockStatus status, int left) {
    struct Look {
        const char* icon;
        ApplicationColor color;
        std::string word, description;
    };
    // The value of StockStatus is the index, so the rows must keep the order of the enum: TooFew
    // is 2 and finds "warning". A new status needs its row at the same place.
    const Look looks[] = {
        {"check-circle", ApplicationColor::StockColor, Localized("STOCK_01", "Disponible"), ""},
        {"check-circle", ApplicationColor::StockColor, Localized("STOCK_05", "Últimas"),
         Localized("STOCK_06", "unidades")},
        {"warning", ApplicationColor::NoStockColor,
         Localized("STOCK_07", "Solo quedan") + " " + std::to_string(left), ""},
        {"clock", ApplicationColor::NoStockColor, Localized("STOCK_02", "No disponible"),
         Localized("STOCK_03", "temporalmente")},
        {"x-circle", ApplicationColor::ErrorColor, Localized("STOCK_04", "Descatalogado"), ""},
    };
    const Look& look = looks[static_cast<size_t>(status)];
    const engine::Color color = EditionColor(look.color);

    // Each call builds everything anew; without this a second status would stand next to the
    // first.
    for (engine::SceneObject* old : Owner().Children()) engine::Scene::Destroy(old);
    Symbol(Owner(), look.icon, 17).Tint(color).Get<engine::Icon>().SetSolid(true);
    Piece words = isOneLine ? Row(Owner(), "Words").Gap(4) : Column(Owner(), "Words");
    Text(words, look.word, WORD).Tint(color);
    if (!look.description.empty()) {
        Piece description = Text(words, look.description, engine::type::Small).Tint(color);
        // On narrow phones it reaches below the price.
        if (isOneLine) description.Get<engine::Label>().SetOverflow(engine::Overflow::Show);
    }
    Owner().SetActive(true);
}

using Status = ProductStockStatus::Status;

static bool AreLast(int left) {
    // 0 units means that the number isn't known, so it doesn't count as the last ones: 1 to 5 do,
    // 0 and 6 don't.
    return left > 0 && left <= ComponentProductStockStatus::LAST_UNITS;
}

float ComponentProductStockStatus::HeightOf(Status status) {
    // Show hides the component for these two, so no room is needed.
    return status == Status::NONE || status == Status::CHECKING_STATUS ? 0 : WORD.lineHeight;
}

void ComponentProductStockStatus::Show(const ProductStockStatus& status, int left, int wanted) {
    switch (status.GetStatus()) {
        case Status::ADD:
            // Only a known number can be too small. With 3 left, 4 wanted gives TooFew and 3
            // wanted gives LastUnits; with 0 left, any wanted number gives Available.
            if (left > 0 && wanted > left) return SetProductStockStatus(StockStatus::TooFew, left);
            return SetProductStockStatus(AreLast(left) ? StockStatus::LastUnits : StockStatus::Available);
        case Status::SOLD_OUT:
            return SetProductStockStatus(StockStatus::Unavailable);
        case Status::NOT_AVAILABLE:
            return SetProductStockStatus(StockStatus::Discontinued);
        default:
            Owner().SetActive(false);
    }
}

}  // namespace app
