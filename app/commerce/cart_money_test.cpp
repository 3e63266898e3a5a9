#include "app/catalogue/product_stock_price.h"
#include "app/catalogue/records/object_json.h"
#include "app/commerce/buy_cart_items_to_budget.h"
#include "app/commerce/buy_cart_ui_element.h"
#include "app/commerce/culture_utils.h"
#include "engine/io/record_json.h"
#include "gtest/gtest.h"

namespace app {
namespace {

using Status = ProductStockStatus::Status;

StockControlApi::Prices Answer(const char* price, const char* salePrice) {
    return ProductsStockPriceCollection{{{.price = price, .sale_price = salePrice, .stock = 3}}};
}

BuyCart_UIElement Line(int quantity, const StockControlApi::Prices& prices, Status status = Status::ADD) {
    BuyCart_UIElement line{.product = std::make_shared<ObjectJson>(), .quantity = quantity};
    ProductStockStatus stock;
    stock.SetStatus(status);
    line.GetPricesCompleted(prices, stock);
    return line;
}

TEST(CultureUtils, FindsTheTaxInAPriceToTheCent) {
    for (const auto& [price, tax] :
         {std::pair{121.0, 21.0}, {160.0, 27.77}, {6053.40, 1050.59}, {0.03, 0.01}, {0.02, 0.0}, {0.0, 0.0}})
        EXPECT_EQ(CultureUtils::CalculateVAT(price), tax) << price;
}

TEST(CultureUtils, WritesWhatOneSaves) {
    EXPECT_EQ(CultureUtils::WriteSaving(100, 87.5), "12,50€ (12,50%)");
    EXPECT_EQ(CultureUtils::WriteSaving(1500, 1000), "500,00€ (33,33%)");
    EXPECT_EQ(CultureUtils::WriteSaving(59.9, 59.9), "");
}

TEST(CartTotals, CountOnlyWhatIsWantedAndCanBeHad) {
    std::vector<BuyCart_UIElement> lines{Line(2, Answer("100", "80")),
                                         Line(1, Answer("0.1", "0.1")),
                                         Line(1, Answer("50", "50"), Status::SOLD_OUT),
                                         Line(1, Answer("0", "0"), Status::NONE),
                                         Line(3, {}),
                                         Line(1, Answer("30", "30"))};
    lines.back().isWanted = false;
    const CartTotals totals(lines);
    EXPECT_EQ(WritePrice(totals.subTotal), "200,10€");
    EXPECT_EQ(WritePrice(totals.promotions), "-40,00€");
    EXPECT_EQ(WritePrice(totals.total), "160,10€");
    EXPECT_EQ(totals.selectedObjectsQuantity, 6) << "what has no price yet is still wanted";
    EXPECT_EQ(BuyCartItemsToBudget::Convert_UIElements(lines).size(), 3u);
}

TEST(CartTotals, AreRightToTheCentOverHundredsOfLines) {
    const std::vector<BuyCart_UIElement> lines(700, Line(3, Answer("1299,99", "1199.99")));
    const CartTotals totals(lines);
    EXPECT_EQ(WritePrice(totals.total), "2.519.979,00€");
    EXPECT_EQ(WritePrice(totals.promotions), "-210.000,00€");
}

TEST(BuyCart_UIElement, CantBeHadAnyMoreAlsoWhenNoPriceComesWithThat) {
    for (const Status status : {Status::SOLD_OUT, Status::NOT_AVAILABLE}) {
        BuyCart_UIElement line = Line(1, Answer("100", "80"));
        ProductStockStatus stock;
        stock.SetStatus(status);
        line.GetPricesCompleted({}, stock);
        EXPECT_FALSE(line.IncludeInBudget());
    }
}

TEST(BuyCartItemsToBudget, AreStoredUnderTheirNames) {
    const auto read = engine::ReadJson<std::vector<BuyCartItemsToBudget>>(
        R"([{"reference":"sofa","quantity":2,"description":"Sofá","unitPrice":674.25,"brand":"ORV"}])");
    ASSERT_TRUE(read) << read.error;
    EXPECT_EQ(read->at(0).unitPrice, 674.25);
    EXPECT_EQ(engine::WriteJson(read->at(0)),
              R"({"reference":"sofa","quantity":2,"description":"Sofá","unitPrice":674.25,)"
              R"("category":null,"brand":"ORV"})");
}

}  // namespace
}  // namespace app
