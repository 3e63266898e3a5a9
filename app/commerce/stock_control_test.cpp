// Whom an edition asks, and what happens when nobody answers.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "app/catalogue/data_provider.h"
#include "app/commerce/retailer_stock.h"
#include "app/commerce/stock_control_factory.h"
#include "app/commerce/test_retailers.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class StockControlTest : public RetailersTest {
protected:
    StockControlTest() {
        front.onStock.Add(&listener, [this](const std::string& productId) {
            const auto& [products, status] = front.StockOf(productId);
            heard.push_back((products ? "price " : "none ") + std::string(status.add_to_cart));
        });
    }
    static std::shared_ptr<ObjectJson> Product(const std::string& id, const std::string& word = "objeto") {
        const auto product = std::make_shared<ObjectJson>();
        product->_id = id;
        product->filters.subType = {word};
        return product;
    }
    std::vector<std::string> Asked() const {
        std::vector<std::string> urls;
        for (const auto& request : network.sent) urls.push_back(request.url);
        return urls;
    }

    StockControlFactory& front = StockControlFactory::Instance();
    std::vector<std::string> heard;
};

struct Edition {
    ClientIdType edition;
    int32_t userId;
    const char* asked;  // nobody when empty
};
class EditionTest : public StockControlTest, public testing::WithParamInterface<Edition> {};

TEST_P(EditionTest, AsksItsOwnRetailerUnlessTheUserWorksWithoutIt) {
    Start(GetParam().edition, GetParam().userId);
    front.GetStockData(*Product("sofa"));
    Seconds(0.1);
    const auto asked = Asked();
    EXPECT_THAT(asked.empty() ? "" : asked[0], HasSubstr(GetParam().asked));
    EXPECT_EQ(asked.empty(), std::string(GetParam().asked).empty());
}
INSTANTIATE_TEST_SUITE_P(
    All, EditionTest,
    testing::Values(Edition{ClientIdType::None, 42, ""}, Edition{ClientIdType::Orv, 42, "oauth2"},
                    Edition{ClientIdType::Orv, 7, ""}, Edition{ClientIdType::Tolm, 42, "tolm.es"},
                    Edition{ClientIdType::Tolm, 7, ""}, Edition{ClientIdType::Trelm, 42, ""},
                    Edition{ClientIdType::Quenda, 7, "assets/search"}));

TEST_F(StockControlTest, PropsAndBuildingPartsHaveNoRetailer) {
    Start();
    front.GetStockData(*Product("vase", "atrezo"));
    const auto door = Product("door", "puerta");
    door->type = "constructiveObject";
    front.GetStockData(*door);
    EXPECT_THAT(heard, ElementsAre("none NONE", "none NONE"));
    EXPECT_THAT(Asked(), IsEmpty());
}

TEST_F(StockControlTest, ARetailerThatNeverAnswersDoesntKeepAnybodyWaiting) {
    Start();
    network.held.insert("https://orv.es/oauth2/token");
    std::vector<std::string> prices;
    front.GetStockData(*Product("sofa"));
    front.GetPrice(*Product("sofa"), &ProductStockPrice::sale_price,
                   [&](const std::string& price) { prices.push_back(price); });
    Seconds(StockControlFactory::PATIENCE - 1);
    EXPECT_THAT(heard, IsEmpty());
    Seconds(2);
    EXPECT_THAT(heard, ElementsAre("none NONE"));
    network.held.clear();
    Seconds(1);
    EXPECT_THAT(heard, ElementsAre("none NONE", "price ADD"));
    EXPECT_THAT(prices, ElementsAre("N/D"));  // of what has been reported, nothing is taken back
}

TEST_F(StockControlTest, ARetailerThatAnswersSlowlyIsWaitedForAsLongAsItGoesOn) {
    Start(ClientIdType::Tolm);
    answers["tolm.es"] = R"([{"price":{"amount":50},"stock":3}])";
    const ObjectJsonList products{Product("sofa"), Product("lamp"), Product("bed")};
    for (const auto& product : products) network.held.insert("https://tolm.es/" + product->_id);
    const engine::Promise<> answered = front.GetStockDataOfEach(products);
    std::vector<std::string> expected;
    for (const auto& product : products) {
        Seconds(StockControlFactory::PATIENCE - 1);
        EXPECT_EQ(heard, expected);
        EXPECT_TRUE(answered.IsPending());
        network.held.erase("https://tolm.es/" + product->_id);
        Seconds(0.5);
        expected.push_back("price ADD");
    }
    EXPECT_EQ(heard, expected);
    EXPECT_FALSE(answered.IsPending());
}

TEST_F(StockControlTest, AKnownPriceStays) {
    Start();
    front.GetStockData(*Product("sofa"));
    Seconds(StockControlFactory::PATIENCE + 1);
    EXPECT_THAT(heard, ElementsAre("price ADD"));
}

TEST_F(StockControlTest, ThatSomethingIsBeingAskedForIsNoAnswer) {
    Start(ClientIdType::Murvale);
    answers["tolm.es"] = R"([{"price":{"amount":50},"stock":3}])";
    const auto sofa = Product("sofa");
    sofa->brand = "TOLM";
    front.GetStockData(*sofa);
    EXPECT_THAT(heard, IsEmpty());
    Seconds(0.1);
    EXPECT_THAT(heard, ElementsAre("price ADD"));
}

TEST_F(StockControlTest, OfPriceAndStatusEachCountsAsItWasLastTold) {
    Start();
    const auto priced = [](const char* price) {
        return R"({"products_stock_prices":[{"reference":"sofa")" + std::string(price) + "}]}";
    };
    const struct {
        std::string price, status;  // answers; no connection where they are empty
        const char* known;
    } steps[] = {
        {priced(R"(,"price":"100","sale_price":"80")"), R"({"products":[{"add_to_cart":"ADD"}]})", "80 ADD"},
        {"", "", "80 ADD"},
        {"", R"({"products":[{"add_to_cart":"SOLD_OUT"}]})", "80 SOLD_OUT"},
        {priced(R"(,"price":0,"sale_price":0)"), "", "0 SOLD_OUT"},
        {priced(R"(,"price":"70")"), R"({"products":[{"add_to_cart":"ADD"}]})", "70 ADD"},
        {priced(""), "", "0 ADD"},
        {priced(R"(,"price":"70")"), R"({"products":[{"error":"?"}]})", "70 NONE"},
        {priced(R"(,"price":null,"sale_price":"agotado")"), "", "0 NONE"},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.price + " " + step.status);
        answers = {{"oauth2", answers["oauth2"]}};
        if (!step.price.empty()) answers["stockprice"] = step.price;
        if (!step.status.empty()) answers["statusflow"] = step.status;
        front.GetStockData(*Product("sofa"));
        Seconds(StockControlFactory::PATIENCE);
        const auto& [products, status] = front.StockOf("sofa");
        const auto price = PriceOf(products);
        EXPECT_EQ(fmt::format("{} {}", price ? price->now : 0, std::string(status.add_to_cart)), step.known);
    }
}

// On the same page.
TEST_F(StockControlTest, WhoSignsInNextIsntAskedForByTheRetailerOfTheOneBefore) {
    Start();
    front.GetStockData(*Product("sofa"));
    Seconds(0.1);
    network.sent.clear();
    Session::SetCredentials("eva@example.org", "other token", 7, "");
    front.GetStockData(*Product("sofa"));
    Seconds(0.1);
    EXPECT_THAT(Asked(), IsEmpty()) << "she works without it";
    EXPECT_THAT(heard, ElementsAre("price ADD", "none NONE"));
}

TEST_F(StockControlTest, ProductsAreReportedWithWhatTheyCostNowOrUsually) {
    Start();
    std::vector<std::string> prices;
    const auto report = [&](const std::string& price) { prices.push_back(price); };
    front.GetPrice(*Product("sofa"), &ProductStockPrice::sale_price, report);
    front.GetPrice(*Product("sofa"), &ProductStockPrice::price, report);
    front.GetPrice(*Product("vase", "atrezo"), &ProductStockPrice::sale_price, report);
    Seconds(StockControlFactory::PATIENCE + 1);
    EXPECT_THAT(prices, ElementsAre("N/D", "75", "100"));
}

TEST_F(StockControlTest, OnlyWebAddressesLeadToAShop) {
    Start(ClientIdType::Tolm);
    const std::pair<const char*, bool> cases[] = {
        {"https://tolm.es/p", true},  {"HTTP://tolm.es", true}, {"javascript:alert(1)", false},
        {"/api/users/logout", false}, {"//tolm.es", false},     {"ftp://tolm.es", false}};
    for (const auto& [link, leads] : cases) {
        SCOPED_TRACE(link);
        answers["tolm.es"] = R"([{"link":")" + std::string(link) + R"("}])";
        bool isLeading = false;
        front.GetLinkUrl(*Product("sofa"), [&](const std::string&) { isLeading = true; });
        Seconds(0.1);
        EXPECT_EQ(isLeading, leads);
    }
}

TEST_F(StockControlTest, TheCatalogueLearnsOnceForAllItsProductsWhatIsNoLongerSold) {
    Start();
    answers["statusflow"] = R"({"products":[{"id":"old","add_to_cart":"NOT_AVAILABLE"},
        {"id":"gone","add_to_cart":"SOLD_OUT"},{"id":"odd","error":"?"}]})";
    auto& products = DataProvider::Instance().allObjectsData->objects;
    products = {Product("old"), Product("gone"), Product("vase", "atrezo"), Product("odd"), Product("new")};
    RetailerStock& stock = engine::Scene::Make<RetailerStock>();
    const auto available = [&] {
        std::string ids;
        for (const auto& one : products) {
            stock.ValidateObjectStatus(one, [&](const auto& product) {
                if (product->isAvailable) ids += product->_id + " ";
            });
        }
        return ids;
    };
    EXPECT_EQ(available(), "old gone vase odd new ") << "nothing waits for the retailer";
    Seconds(0.2);
    EXPECT_EQ(available(), "gone vase odd new ");
    EXPECT_THAT(Asked(), ElementsAre(HasSubstr("token"), HasSubstr("references=old%2Cgone%2Codd%2Cnew&")));

    answers.clear();  // the retailer is out of reach
    Seconds(RetailerStock::PERIOD + 10);
    EXPECT_GT(network.sent.size(), 2u);
    EXPECT_EQ(available(), "gone vase odd new ");

    // Answers about some of them: the others stay as they were.
    answers["oauth2"] = R"({"access_token":"abc","token_type":"Bearer"})";
    answers["statusflow"] = R"({"products":[{"id":"new","add_to_cart":"NOT_AVAILABLE"}]})";
    Seconds(RetailerStock::PERIOD + 10);
    EXPECT_EQ(available(), "gone vase odd ");
    answers["statusflow"] = R"({"products":[{"id":"old","add_to_cart":"ADD"}]})";
    Seconds(RetailerStock::PERIOD + 10);
    EXPECT_EQ(available(), "old gone vase odd ");
}

}  // namespace
}  // namespace app
