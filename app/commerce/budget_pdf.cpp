/*
 * Describes a budget as a JSON document for an A4 PDF and returns it as text. DefinePdf puts
 * together the letter, the picture of the project, the tables of products and the total, and adds
 * a header and footer for every page. Small helpers build the pieces: Write makes plain text, Cell
 * makes table cells, and With lays further properties over a basic look. An unpriced line has a
 * unit price of zero, which the cells, the total and the closing note all have to treat alike.
 */
#include "app/commerce/budget_pdf.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/catalogue/data_provider.h"
#include "app/commerce/culture_utils.h"
#include "app/core/texts/localization_helper.h"
#include "engine/io/base64.h"
#include "engine/io/culture.h"
#include "engine/io/json.h"

namespace app {

using engine::Json;

// Points; an A4 page is 595 wide and 842 high.
static constexpr float SIDE = 50, HEADER = 112, WIDTH = 595 - 2 * SIDE;
static constexpr const char *INK = "#18222F", *SECONDARY = "#465365", *LINE = "#D5D8DC", *LIGHT = "#F5F5F2";

static std::string Amount(double euros) {
    // Separators follow the culture of the user's device, not the language of the texts.
    return engine::WriteNumber(euros, "#,##0.00", engine::Host::Current().device.UserCulture());
}

static Json With(Json look, const Json& more) {
    // Where both have a key, the value in more wins, so callers can override the defaults of Write
    // and Cell.
    look.update(more);
    return look;
}

static Json Write(const std::string& text, const Json& look = Json::object()) {
    return With({{"text", text}}, look);
}

static Json Rule(float thickness, const char* color) {
    // Runs from margin to margin: 595 - 2 * 50 = 495 points.
    const Json line = {{"type", "line"},         {"x1", 0},           {"y1", 0}, {"x2", WIDTH}, {"y2", 0},
                       {"lineWidth", thickness}, {"lineColor", color}};
    return {{"canvas", Json::array({line})}};
}

// --- On every page ---

// As much of a name as stands beside the logo.
static std::string Short(const std::string& name) {
    constexpr int LETTERS = 60;
    int letters = 0;
    for (size_t i = 0; i < name.size(); ++i) {
        // In UTF-8, the bytes after the first of a letter have the form 10xxxxxx. Counting only
        // first bytes makes ñ, which takes two, one letter.
        const bool beginsLetter = (name[i] & 0xC0) != 0x80;
        // Cuts before the first byte of the 61st letter, so no letter is split. A name of exactly
        // 60 stays whole.
        if (beginsLetter && ++letters > LETTERS) return name.substr(0, i) + "…";
    }
    return name;
}

static Json Facts(const PurchaseBudgetData& budget) {
    Json rows = Json::array();
    const auto add = [&rows](const std::string& caption, const std::string& fact) {
        rows.push_back(Json::array({Write(caption, {{"color", SECONDARY}}), Write(fact, {{"bold", true}})}));
    };
    add(Localized("BUD_00", "NOMBRE"), Short(budget.projectName));
    add(Localized("BUD_01", "CÓDIGO"), budget.numericCode);
    add(Localized("BUD_02", "FECHA"), budget.currentDate);
    // The placeholders stay in the text as they are, since the number of pages isn't known before
    // the layout.
    add(Localized("BUD_03", "PÁG. Nº"), "{page} " + Localized("BUD_04", "de") + " {pages}");
    return {{"width", "auto"},
            {"table", {{"widths", {"auto", "auto"}}, {"body", rows}}},
            {"layout", "noBorders"},
            {"fontSize", 8.5}};
}

static Json Header(const PurchaseBudgetData& budget) {
    // Without a logo, an empty text takes up the free width in its place and keeps the facts at
    // the right.
    Json logo = Write("", {{"width", "*"}});
    if (!budget.base64ImageLogo.empty()) {
        // The logo arrives as base64 already, unlike the project's picture, which DefinePdf has to
        // encode.
        logo = {
            {"image", "data:image/png;base64," + budget.base64ImageLogo}, {"fit", {150, 32}}, {"width", "*"}};
    }
    return {{"margin", {SIDE, 28, SIDE, 0}},
            {"stack",
             {{{"columns", Json::array({logo, Facts(budget)})}, {"margin", {0, 0, 0, 8}}}, Rule(1.5, INK)}}};
}

static Json Footer(const BudgetConditions& conditions) {
    Json lines =
        Json::array({Rule(0.5, LINE), Write(Localized("BUD_05", "CONDICIONES"),
                                            {{"bold", true}, {"fontSize", 8}, {"margin", {0, 6, 0, 3}}})});
    for (const auto& condition : conditions.footerCondition) {
        lines.push_back(
            {{"columns", Json::array({Write("-", {{"width", 8}}), Write(condition, {{"width", "*"}})})},
             {"margin", {0, 0, 0, 1.5}}});
    }
    lines.push_back(
        Write(conditions.footerText, {{"fontSize", 7}, {"alignment", "center"}, {"margin", {0, 6, 0, 0}}}));
    return {{"margin", {SIDE, 0}}, {"fontSize", 7.5}, {"color", SECONDARY}, {"stack", lines}};
}

// A footer makes no room for itself. Its lines hold at least so many letters.
static float HeightOf(const BudgetConditions& conditions) {
    constexpr size_t LETTERS = 120;
    const auto linesOf = [](const std::string& text) {
        // Whole division, then one more for the rest: 260 / 120 + 1 makes 3 lines. It counts
        // bytes, so accented letters count twice, which can only make the estimate higher.
        return static_cast<float>(text.size() / LETTERS + 1);
    };
    float height = 46 + 9 * linesOf(conditions.footerText);
    // Each condition adds its lines and the 1.5 points that Footer leaves below it. One of 3 lines
    // takes 9 * 3 + 1.5 = 28.5 points. A change to the sizes or margins in Footer has to be
    // matched here.
    for (const auto& condition : conditions.footerCondition) height += 9 * linesOf(condition) + 1.5f;
    return height;
}

// --- The products ---

static Json Cell(const std::string& text, const Json& look) {
    // Only the last of the four borders is drawn, which leaves a line below each row.
    return With({{"text", text},
                 {"border", {false, false, false, true}},
                 {"borderColor", {LINE, LINE, LINE, LINE}},
                 {"margin", {0, 4, 0, 3}}},
                look);
}

// A word that is longer than its column would lie over the next one. Lines also end after a hyphen.
static Json Words(const std::string& text) {
    constexpr size_t LONGEST = 24;
    size_t length = 0, longest = 0;
    // The count starts again at each space or hyphen, and longest keeps its peak. "mesa-auxiliar"
    // gives 8 and wraps as usual, while a reference of 30 letters in one piece may be broken
    // anywhere.
    for (const char c : text) longest = std::max(longest, length = c == ' ' || c == '-' ? 0 : length + 1);
    return Cell(text, longest > LONGEST ? Json{{"wordBreak", "break-all"}} : Json::object());
}

static std::string NoPrice() {
    return Localized("CAR_14", "N/D");
}

static Json Money(double euros) {
    // Zero means that no price is known, so the cell says so rather than showing 0,00 €.
    return Cell(euros == 0 ? NoPrice() : Amount(euros) + " €", {{"alignment", "right"}, {"noWrap", true}});
}

static Json Titles() {
    const Json look = {{"bold", true}, {"fontSize", 8}, {"color", SECONDARY}},
               right = With(look, {{"alignment", "right"}});
    // Five cells, in the same order as those of RowOf and the widths in Table.
    return Json::array(
        {Cell(Localized("BUD_06", "UDS."), look), Cell(Localized("BUD_07", "PROVEEDOR  -  REFERENCIA"), look),
         Cell(Localized("BUD_08", "DESCRIPCIÓN"), look), Cell(Localized("BUD_09", "PVP UNITARIO"), right),
         Cell(Localized("BUD_10", "PVP TOTAL"), right)});
}

static Json RowOf(const BuyCartItemsToBudget& line) {
    MoneySum total;
    // The sum goes through MoneySum: two at 12.50 make 25.00. Without a unit price it stays zero,
    // so both money cells of the row show that the price is missing.
    total.Add(line.unitPrice, line.quantity);
    return Json::array(
        {Cell(fmt::format("{:02}", line.quantity), Json::object()),
         Words(DataProvider::Instance().GetBrandCompleteName(line.brand) + "  -  " + line.reference),
         Words(line.description), Money(line.unitPrice), Money(total.Euros())});
}

static Json Table(const std::vector<BuyCartItemsToBudget>& lines, size_t first) {
    Json rows = Json::array({Titles()});
    // The last table may be shorter, so it stops at the end of the list.
    for (size_t i = first; i < std::min(lines.size(), first + PurchaseBudgetData::ITEMS_PER_PAGE); ++i)
        rows.push_back(RowOf(lines[i]));
    const Json table = {{"headerRows", 1},
                        {"keepWithHeaderRows", 1},
                        {"dontBreakRows", true},
                        {"widths", {28, "*", "*", 66, 66}},
                        {"body", rows}};
    // Each table begins a new page, which keeps the products apart from the letter and the
    // picture. It repeats its titles if it runs over to another page.
    return {{"pageBreak", "before"}, {"fontSize", 9}, {"table", table}};
}

static Json Total(const std::vector<BuyCartItemsToBudget>& lines) {
    const Json row = Json::array(
        {Write(Localized("BUD_11", "IMPORTE TOTAL (IMPUESTOS INCLUIDOS) "),
               {{"fontSize", 10}, {"margin", {10, 9, 0, 8}}}),
         Write(Amount(BuyCartItemsToBudget::Total(lines)) + " Eur.",
               {{"fontSize", 15}, {"alignment", "right"}, {"noWrap", true}, {"margin", {0, 5, 10, 5}}})});
    // Kept in one piece, so a page never ends between the caption and the amount.
    return {{"table", {{"widths", {"*", "auto"}}, {"body", Json::array({row})}}},
            {"layout", "noBorders"},
            {"fillColor", LIGHT},
            {"bold", true},
            {"margin", {0, 18, 0, 0}},
            {"unbreakable", true}};
}

// --- All together ---

std::string DefinePdf(const PurchaseBudgetData& budget) {
    Json content = Json::array({Write(budget.conditions.initialText,
                                      {{"fontSize", 11}, {"lineHeight", 1.2}, {"margin", {0, 10, 0, 24}}})});
    // The picture is optional: without one, the letter is followed directly by the tables.
    if (!budget.projectImage.empty())
        content.push_back(
            {{"image", "data:image/jpeg;base64," + engine::ToBase64(budget.projectImage)}, {"width", WIDTH}});
    // Steps by whole pages. An empty list gives no table, but the total still follows.
    for (size_t first = 0; first < budget.purchaseList.size(); first += PurchaseBudgetData::ITEMS_PER_PAGE)
        content.push_back(Table(budget.purchaseList, first));
    content.push_back(Total(budget.purchaseList));
    // The same test for zero as in Money, so the note explains the mark wherever a unit price
    // shows it.
    const auto lacksPrice = [](const BuyCartItemsToBudget& line) { return line.unitPrice == 0; };
    if (std::any_of(budget.purchaseList.begin(), budget.purchaseList.end(), lacksPrice))
        content.push_back(
            Write(NoPrice() + Localized("BUD_12", ": sin precio. No se incluye en el importe total."),
                  {{"fontSize", 8}, {"color", SECONDARY}, {"margin", {10, 6, 0, 0}}}));
    // The margins keep the content clear of header and footer. The upper one is fixed, while the
    // lower one is worked out from the conditions, whose length differs between editions.
    return engine::ToText({{"pageSize", "A4"},
                           {"pageMargins", {SIDE, HEADER, SIDE, HeightOf(budget.conditions)}},
                           {"defaultStyle", {{"color", INK}}},
                           {"header", Header(budget)},
                           {"footer", Footer(budget.conditions)},
                           {"content", content}});
}

}  // namespace app
