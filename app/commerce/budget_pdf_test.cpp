/*
 * Checks the budget's document by parsing what DefinePdf returns as JSON and reading the bodies of
 * its tables, or by looking for words in the raw text. TablesOf makes a budget that has nothing
 * but its lines, and TextsOf turns a row of cells into texts to compare. The products are in all
 * tables but the last, which holds the total. The tests that write a document first make a
 * headless application, and one changes its language and culture.
 */
#include "app/commerce/budget_pdf.h"

#include <gmock/gmock.h>

#include "app/core/style/application_style.h"
#include "app/core/texts/location_controller.h"
#include "engine/io/culture.h"
#include "engine/io/json.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::Json;
using testing::ElementsAre;

std::vector<std::string> TextsOf(const Json& row) {
    std::vector<std::string> texts;
    for (const Json& cell : row) texts.push_back(cell.at("text"));
    return texts;
}

// What follows the letter: the tables, each on a page of its own, and the total.
std::vector<Json> TablesOf(std::vector<BuyCartItemsToBudget> lines) {
    const PurchaseBudgetData budget{.purchaseList = std::move(lines)};
    const Json document = Json::parse(DefinePdf(budget));
    std::vector<Json> tables;
    for (const Json& part : document.at("content")) {
        if (part.contains("table")) tables.push_back(part.at("table").at("body"));
    }
    return tables;
}

TEST(BudgetPdf, HasEighteenProductsOnAPage) {
    const headless::Application application;
    // Around the limit of 18: 18 lines still fit on one page and 19 open a second one with a
    // single row, while 200 make eleven full pages, or 198 lines, and one of 2.
    for (const auto& [lines, rows] :
         std::map<size_t, std::vector<size_t>>{{0, {}},
                                               {1, {1}},
                                               {18, {18}},
                                               {19, {18, 1}},
                                               {200, {18, 18, 18, 18, 18, 18, 18, 18, 18, 18, 18, 2}}}) {
        std::vector<size_t> found;
        const auto tables = TablesOf(std::vector<BuyCartItemsToBudget>(lines));
        // Stops before the last table, which is the total, and takes one off each size for the row
        // of headings. Written as i + 1 < size, it also holds when there are no tables, where size
        // - 1 would wrap around.
        for (size_t i = 0; i + 1 < tables.size(); ++i) found.push_back(tables[i].size() - 1);
        EXPECT_EQ(found, rows) << lines;
    }
}

// 7 × 1674.25 is 11719.75 and 123 × 0.1 is 12.30, which together make 11732.05. A quantity below
// ten gets a leading zero.
TEST(BudgetPdf, SaysWhatEachProductAndAllOfThemCost) {
    const headless::Application application;
    const auto tables = TablesOf(
        {{.reference = "4018812",
          .quantity = 7,
          .description = "Sofá",
          .unitPrice = 1674.25,
          .brand = "Norte"},
         {.reference = "1", .quantity = 123, .description = "Silla", .unitPrice = 0.1, .brand = "Norte"}});
    EXPECT_THAT(TextsOf(tables[0][1]),
                ElementsAre("07", "Norte  -  4018812", "Sofá", "1.674,25 €", "11.719,75 €"));
    EXPECT_THAT(TextsOf(tables[0][2]), ElementsAre("123", "Norte  -  1", "Silla", "0,10 €", "12,30 €"));
    EXPECT_THAT(TextsOf(tables[1][0]), ElementsAre("IMPORTE TOTAL (IMPUESTOS INCLUIDOS) ", "11.732,05 Eur."));
}

TEST(BudgetPdf, SpeaksTheLanguageOfItsReader) {
    headless::Application application;
    LocationController& texts = *LocationController::Current();
    texts.m_currentLocale = SystemLanguage::English;
    texts.ProcessKnownLocations();
    // The culture sets how numbers are written, apart from the language of the texts: 1.674,25
    // becomes 1,674.25, and the euro stays.
    application.device.culture = engine::INVARIANT;
    ApplicationStyle style;
    style.budgetPDFFooterText = "BUD_13";
    const PurchaseBudgetData budget{
        .purchaseList = {{.reference = "1", .description = "Sofa", .unitPrice = 1674.25}},
        .conditions = BudgetConditions::Of(style, false)};
    const std::string document = DefinePdf(budget);
    for (const char* words : {"Dear customer", "UNIT PRICE", "1,674.25 €", "TOTAL AMOUNT",
                              "{page} of {pages}", "valid for fifteen days", "Approximate quote"})
        EXPECT_THAT(document, testing::HasSubstr(words));
}

TEST(BudgetConditions, AreThoseOfTheRetailer) {
    ApplicationStyle style;
    const auto count = [&](bool isMurvale) {
        return BudgetConditions::Of(style, isMurvale).footerCondition.size();
    };
    EXPECT_EQ(count(false), 4u);
    EXPECT_EQ(count(true), 5u);
    // The flag adds two conditions for the other retailers, from 4 to 6, and none for Murvale,
    // which keeps its 5.
    style.orvBudgetPDFText = true;
    EXPECT_EQ(count(false), 6u);
    EXPECT_EQ(count(true), 5u);
}

}  // namespace
}  // namespace app
