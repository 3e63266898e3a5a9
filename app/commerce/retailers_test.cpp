// Each retailer's answers, in its own words, and what becomes of them.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <regex>

#include "app/catalogue/records/object_json.h"
#include "app/commerce/local_stock_api.h"
#include "app/commerce/quenda_stock_api.h"
#include "app/commerce/test_retailers.h"

namespace app {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Request bodies are bytes; as text they can be compared with a literal.
std::string TextOf(const engine::Bytes& bytes) {
    return {bytes.begin(), bytes.end()};
}

// Asks real retailer classes over a test network. Tests put answers under a piece of the address
// that is asked for, then compare what the callbacks heard as short texts.
class RetailerAnswersTest : public RetailersTest {
protected:
    RetailerAnswersTest() {
        // Both addresses are the same, so it makes no difference to the tests which of them is
        // used.
        settings.devBaseApiPriceURL = settings.prodBaseApiPriceURL = "https://api.orv.es";
        settings.identityURL = "https://id.orv.es";
        // The id and the secret share "our", so that one search of the log finds either. The "&"
        // in the secret shows whether the form is encoded.
        settings.clientId = "our-id";
        settings.clientSecret = "_our&secret";
        settings.grantType = "client_credentials";
        settings.webSiteURL = "https://orv.es";
        settings.stockURL = "https://tolm.es/products/";
    }

    // "price/now/stock STATUS" of each answer.
    std::vector<std::string> Ask(StockControlApi& retailer, const std::string& brand = {},
                                 const std::string& productId = "sofa 1") {
        // One entry per callback, in the order they came, so a test also notices an answer too
        // many or too few.
        std::vector<std::string> heard;
        retailer.GetStockData(
            productId,
            [&](const StockControlApi::Prices& products, const ProductStockStatus& status) {
                // "none" is an answer without a readable price, "later" one whose list is still
                // empty because the retailer is being asked. PriceOf gives nothing for an empty
                // list, so "later" isn't overwritten.
                std::string text = "none";
                if (products && products->products_stock_prices.empty()) text = "later";
                if (const auto price = PriceOf(products)) {
                    text = WritePrice(price->usual) + "/" + WritePrice(price->now);
                }
                heard.push_back(text + " " + std::string(status.add_to_cart));
            },
            brand);
        // The callback writes to a local vector, so the answers have to arrive within these ten
        // seconds, before the method returns.
        Seconds(10);
        return heard;
    }
    template <class Retailer>
    Retailer Make() {
        Retailer retailer;
        // The settings are taken as they are now: a test that changes them must do so before it
        // calls this.
        retailer.InstallSettings(settings);
        return retailer;
    }

    ControlStockSettings settings;
};

TEST_F(RetailerAnswersTest, OrvantaIsAskedWithATokenForBothPriceAndStatus) {
    auto orvanta = Make<OrvStockApi>();
    EXPECT_THAT(Ask(orvanta), ElementsAre("100,00€/75,00€ ADD"));
    // One request for the token, then one each for price and status, which need that token.
    ASSERT_EQ(network.sent.size(), 3u);
    EXPECT_EQ(network.sent[0].url, "https://id.orv.es/oauth2/token");
    // "&" separates the fields of a form, so the one inside the secret has to arrive as %26.
    EXPECT_EQ(TextOf(network.sent[0].body),
              "client_id=our-id&client_secret=_our%26secret&grant_type=client_credentials");
    EXPECT_EQ(network.sent[1].url,
              "https://api.orv.es:443/services/pallistore-stock-price/v1/pallistore_stockprice_v1"
              "?references=sofa%201");
    EXPECT_EQ(network.sent[2].url,
              "https://api.orv.es:443/products/pallistore/statusflow/v1/1.0.0/statusflow"
              "?references=sofa%201&siteId=orvStore");
    using Header = std::pair<std::string, std::string>;
    // The token request itself is left out, as there is no token yet.
    for (const int i : {1, 2})
        EXPECT_THAT(network.sent[i].headers, ElementsAre(Header("Authorization", "Bearer abc")));
}

// Each row replaces the answer of one service, while the others go on with their usual one. The
// number 84.915 is rounded to 84,92€, but the text "84.915" has three digits after its mark and is
// read as 84915. A sale price of 0 or "agotado" leaves no price at all, although the usual one can
// be read. A status in unknown words still counts as ADD, whereas an error or no product gives
// NONE.
TEST_F(RetailerAnswersTest, OrvantaMayAnswerInAnyOrderInPartOrWithNonsense) {
    const struct {
        const char *service, *answer, *heard;
    } cases[] = {
        {"stockprice", "<html>", "none ADD"},
        {"stockprice", "[]", "none ADD"},
        {"stockprice", R"({"products_stock_prices":{"price":1}})", "none ADD"},
        {"stockprice", R"({"products_stock_prices":[{"price":899.5,"sale_price":null}]})",
         "899,50€/899,50€ ADD"},
        {"stockprice", R"({"products_stock_prices":[{"price":"1","error":"Invalid reference"}]})",
         "none ADD"},
        {"stockprice", R"({"products_stock_prices":[{"price":84.915,"sale_price":84.915}]})",
         "84,92€/84,92€ ADD"},
        {"stockprice", R"({"products_stock_prices":[{"price":"84.915","sale_price":"1.299"}]})",
         "84.915,00€/1.299,00€ ADD"},
        {"stockprice", R"({"products_stock_prices":[{"price":"100","sale_price":0}]})", "none ADD"},
        {"stockprice", R"({"products_stock_prices":[{"price":"100","sale_price":"agotado"}]})", "none ADD"},
        {"stockprice", R"({"products_stock_prices":[{"price":100,"sale_price":75,"stock":"agotado"}]})",
         "100,00€/75,00€ ADD"},
        {"statusflow", "", "100,00€/75,00€ NONE"},
        {"statusflow", R"({"products":[]})", "100,00€/75,00€ NONE"},
        {"statusflow", R"({"products":[{"add_to_cart":"SOLD_OUT"}]})", "100,00€/75,00€ SOLD_OUT"},
        {"statusflow", R"({"products":[{"add_to_cart":"sold_out"}]})", "100,00€/75,00€ ADD"},
        {"statusflow", R"({"products":[{"error":"?","add_to_cart":"ADD"},{"add_to_cart":"SOLD_OUT"}]})",
         "100,00€/75,00€ NONE"},
        {"oauth2", R"({"error":"invalid_client"})", "none NONE"},
        {"oauth2", "no", "none NONE"},
    };
    // One retailer goes through all the rows, so a price or token kept from an earlier row would
    // show up as a wrong answer in a later one.
    auto orvanta = Make<OrvStockApi>();
    for (const auto& one : cases) {
        SCOPED_TRACE(one.answer);
        const auto usual = std::exchange(answers[one.service], one.answer);
        // Turned round for each row, so that neighbouring rows get their answers in opposite
        // orders.
        network.latestFirst = !network.latestFirst;
        EXPECT_THAT(Ask(orvanta), ElementsAre(one.heard));
        // Put back even after a failed expectation, since EXPECT_THAT doesn't leave the loop. The
        // next row relies on it.
        answers[one.service] = usual;
    }
}

TEST_F(RetailerAnswersTest, ItsSecretsStayOutOfTheLog) {
    // With no answers even the token request fails, which is where the id and the secret are sent.
    answers.clear();
    auto orvanta = Make<OrvStockApi>();
    EXPECT_THAT(Ask(orvanta), ElementsAre("none NONE"));
    // Now the token arrives and the requests that carry it fail, so "abc" has its chance to slip
    // into the log.
    answers["oauth2"] = R"({"access_token":"abc","token_type":"Bearer"})";
    EXPECT_THAT(Ask(orvanta), ElementsAre("none NONE"));
    // "ERROR" has to be there: in an empty log the other two searches would prove nothing.
    EXPECT_THAT(log, AllOf(HasSubstr("ERROR"), Not(HasSubstr("our")), Not(HasSubstr("abc"))));
}

TEST_F(RetailerAnswersTest, OrvantaTellsTheStatusOfHundredsInAFewAnswers) {
    std::vector<std::string> ids;
    for (int i = 0; i < 250; ++i) ids.push_back("p" + std::to_string(i));
    // Just one of the joint questions contains p199, so one answer is readable and the others are
    // "never mind". Its statuses must get through in spite of them.
    answers["p199"] =
        R"({"products":[{"id":"p100","add_to_cart":"NOT_AVAILABLE"},{"id":"p101","error":"?"}]})";
    answers["statusflow"] = "never mind";
    std::vector<StockControlApi::Statuses> heard;
    // The retailer is a temporary and gone at the end of this statement, so answers that come
    // later must do without it.
    Make<OrvStockApi>().GetStockStatus(ids, [&](const auto& statuses) { heard.push_back(statuses); });
    Seconds(10);
    using Status = ProductStockStatus::Status;
    // A single call with what could be found out. A product with an error is told as NONE, while
    // those in unreadable answers are missing.
    EXPECT_THAT(heard, ElementsAre(StockControlApi::Statuses{{"p100", Status::NOT_AVAILABLE},
                                                             {"p101", Status::NONE}}));
    // One for the token and three for the 250 ids.
    EXPECT_EQ(network.sent.size(), 4u);
}

TEST_F(RetailerAnswersTest, OrvantaTellsPricesAndStockOfHundredsInAFewAnswers) {
    ObjectJsonList products;
    for (int i = 0; i < 150; ++i) {
        products.push_back(std::make_shared<ObjectJson>());
        products.back()->_id = "p" + std::to_string(i);
    }
    using Offer = std::pair<const char*, const char*>;  // price and status, as the services tell them
    // p3 has everything, p7 is sold out and p9 has a price but no status. The other products get
    // an error from both services.
    const std::map<std::string, Offer> offers{{"p3", {R"("price":"3")", R"("add_to_cart":"ADD")"}},
                                              {"p7", {R"("price":"7")", R"("add_to_cart":"SOLD_OUT")"}},
                                              {"p9", {R"("price":"9")", R"("error":"?")"}}};
    std::string alone;  // a part of the services that answer about one product at a time
    // Plays both services at once by reading the ids from the address. The former handler is kept
    // for other requests, such as that for the token.
    network.respond = [&, usual = network.respond](const engine::HttpRequest& request) {
        // Cuts away what is before and after the ids: "...?references=p0%2Cp1&siteId=x" becomes
        // "p0%2Cp1". An address without "references=" and "&" stays as it is, which the next line
        // uses to recognise it.
        const std::string list = std::regex_replace(request.url, std::regex(".*references=|&.*"), "");
        if (list == request.url) return usual(request);
        const bool isAlone = !alone.empty() && request.url.find(alone) != std::string::npos;
        // %2C is an encoded comma, so the list has more than one id. The service refuses it and
        // the retailer has to ask one by one.
        if (isAlone && list.find("%2C") != std::string::npos) return TestNetwork::Answer(404, "");
        std::string prices, statuses;
        const std::regex reference("p[0-9]+");
        for (std::sregex_iterator one(list.begin(), list.end(), reference), end; one != end; ++one) {
            const auto known = offers.find(one->str());
            const auto [price, status] =
                known == offers.end() ? Offer(R"("error":"?")", R"("error":"?")") : known->second;
            const char* comma = prices.empty() ? "" : ",";
            // fmt writes a doubled brace as a single one: p3 gives {"reference":"p3","price":"3"}.
            prices += fmt::format(R"({}{{"reference":"{}",{}}})", comma, one->str(), price);
            statuses += fmt::format(R"({}{{"id":"{}",{}}})", comma, one->str(), status);
        }
        // Either service gets both lists and takes the one it knows.
        return TestNetwork::Answer(
            200, fmt::format(R"({{"products_stock_prices":[{}],"products":[{}]}})", prices, statuses));
    };
    // Starts with a new retailer and an empty record of requests, so that rounds can be compared
    // with each other.
    const auto ask = [&] {
        std::map<std::string, std::string> heard;
        network.sent.clear();
        Make<OrvStockApi>().GetStockDataOfEach(
            products, [&](const std::string& id, const auto& prices, const auto& status) {
                const auto price = PriceOf(prices);
                heard[id] = (price ? WritePrice(price->now) : "none") + " " + std::string(status.add_to_cart);
            });
        Seconds(10);
        return heard;
    };
    const auto heard = ask();
    // Products with an error are told as well, so nobody waits for them in vain.
    EXPECT_EQ(heard.size(), 150u);
    EXPECT_EQ(heard.at("p3"), "3,00€ ADD");
    EXPECT_EQ(heard.at("p7"), "7,00€ SOLD_OUT");
    EXPECT_EQ(heard.at("p9"), "9,00€ NONE");
    EXPECT_EQ(heard.at("p4"), "none NONE");
    // One for the token and, for each of the two services, two joint questions that share the 150
    // products.
    EXPECT_EQ(network.sent.size(), 5u);

    // "references=" is in the addresses of both services, so in the last round neither takes a
    // list.
    for (const char* service : {"stockprice", "statusflow", "references="}) {
        // The assignment inside the trace is what makes the service refuse lists. Without this
        // line the rounds would be no different from the first.
        SCOPED_TRACE(alone = service);
        // Asking one by one must lead to the same answers as asking jointly.
        EXPECT_EQ(ask(), heard);
        // Counts questions about a single product to the service that does take lists: the refusal
        // of one must not slow down the other.
        const auto needless =
            std::count_if(network.sent.begin(), network.sent.end(), [&](const auto& request) {
                const bool isAboutOne = request.url.find("references=") != std::string::npos &&
                                        request.url.find("%2C") == std::string::npos;
                return isAboutOne && request.url.find(service) == std::string::npos;
            });
        EXPECT_EQ(needless, 0);
    }
}

TEST_F(RetailerAnswersTest, WhatNobodyHasIsAskedForLessAndLess) {
    // The joint answers name only the sofa. The vase is left out rather than reported with an
    // error, which makes the retailer ask for it alone.
    answers["stockprice"] = R"({"products_stock_prices":[{"reference":"sofa","price":"100"}]})";
    answers["statusflow"] = R"({"products":[{"id":"sofa","add_to_cart":"ADD"}]})";
    ObjectJsonList products;
    for (const char* id : {"sofa", "vase"}) {
        products.push_back(std::make_shared<ObjectJson>());
        products.back()->_id = id;
    }
    auto orvanta = Make<OrvStockApi>();
    int told = 0;
    constexpr int MINUTES = 30;
    for (int i = 0; i < MINUTES; ++i) {
        orvanta.GetStockDataOfEach(products, [&](auto&...) { ++told; });
        Seconds(60);
    }
    // Both products are told in every round, also in those in which the vase isn't asked for
    // again.
    EXPECT_EQ(told, 2 * MINUTES);
    // The joint question starts with the sofa, so this finds just those about the vase alone.
    const auto questions = std::count_if(network.sent.begin(), network.sent.end(), [](const auto& request) {
        return request.url.find("references=vase") != std::string::npos;
    });
    EXPECT_GT(questions, 0);
    // Fewer than one a minute, though there are two services to ask.
    EXPECT_LT(questions, MINUTES);

    // From now on the vase can be had. These entries carry no id, as they answer a question about
    // one product.
    answers["references=vase"] =
        R"({"products_stock_prices":[{"price":"20"}],"products":[{"add_to_cart":"ADD"}]})";
    bool isKnown = false;
    // The pause between questions has grown by now, so the news may take some rounds, but no more
    // than ten.
    for (int i = 0; i < 10 && !isKnown; ++i) {
        orvanta.GetStockDataOfEach(products, [&](const std::string& id, const auto& prices, auto&) {
            isKnown |= id == "vase" && PriceOf(prices);
        });
        Seconds(60);
    }
    EXPECT_TRUE(isKnown) << "some minutes after the retailer has it";
}

// The first entry of the list counts: the second one in the first row has a stock of 0 and changes
// nothing. A stock of 0 is still ADD, and so is a missing price as long as the stock is a number.
// With neither readable the status is NONE.
TEST_F(RetailerAnswersTest, TolmTellsEverythingAtOnce) {
    const struct {
        const char *answer, *heard, *link;
    } cases[] = {
        {R"([{"price":{"amount":89.5,"currency":"EUR"},"stock":3,"link":"https://tolm.es/p"},{"stock":0}])",
         "89,50€/89,50€ ADD", "https://tolm.es/p"},
        {R"([{"price":{"amount":1234.565},"stock":0}])", "1.234,57€/1.234,57€ ADD", ""},
        {R"([{"price":{"amount":"1.299"},"stock":1}])", "1.299,00€/1.299,00€ ADD", ""},
        {R"([{"price":{"amount":"agotado"},"stock":1}])", "none ADD", ""},
        {R"([{"price":"agotado","stock":"agotado"}])", "none NONE", ""},
        {R"([{"stock":2}])", "none ADD", ""},
        {"[]", "none NONE", ""},
        {R"({"price":1})", "none NONE", ""},
        {"", "none NONE", ""},
    };
    auto tolm = Make<TolmStockApi>();
    for (const auto& one : cases) {
        SCOPED_TRACE(one.answer);
        // The id is part of the path, so its space has to be encoded.
        answers["tolm.es/products/sofa%201"] = one.answer;
        EXPECT_THAT(Ask(tolm), ElementsAre(one.heard));
        // New for each row: it stays empty when the retailer has no link to tell.
        std::string link;
        tolm.GetLinkUrl(
            "sofa 1", [&](const std::string& address) { link = address; }, "");
        Seconds(1);
        EXPECT_EQ(link, one.link);
    }
}

// A promotion price of "0" gives way to the usual price. A record whose price can't be read still
// means ADD, as the product id alone decides that; without a record it is SOLD_OUT.
TEST_F(RetailerAnswersTest, QuendaSellsWhatItsDesignersHavePriced) {
    const struct {
        const char *answer, *heard;
    } cases[] = {
        {R"([{"productID":"sofa 1","price":"120.00","promotionPrice":"99.90"}])", "120,00€/99,90€ ADD"},
        {R"([{"productID":"sofa 1","price":"120.00","promotionPrice":"0"}])", "120,00€/120,00€ ADD"},
        {R"([{"productID":"sofa 1","price":"ask us"}])", "none ADD"},
        {"[]", "none SOLD_OUT"},
    };
    QuendaStockApi quenda;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.answer);
        answers["assets/search"] = one.answer;
        EXPECT_THAT(Ask(quenda), ElementsAre(one.heard));
    }
}

TEST_F(RetailerAnswersTest, WhereSeveralRetailersSellEachIsAskedOnceForItsOwn) {
    answers["tolm.es/products/chair"] = R"([{"price":{"amount":50},"stock":3}])";
    auto all = Make<LocalStockApi>();
    // The first answer comes while the retailer is being asked, the second is the retailer's own.
    EXPECT_THAT(Ask(all, "ORV"), ElementsAre("later CHECKING_STATUS", "100,00€/75,00€ ADD"));
    // Now there is a single answer, from what was kept, and no request.
    EXPECT_THAT(Ask(all, "ORV"), ElementsAre("100,00€/75,00€ ADD"));
    EXPECT_THAT(Ask(all, "TOLM", "chair"), ElementsAre("later CHECKING_STATUS", "50,00€/50,00€ ADD"));
    // Three for the first brand, with its token, and one for the second.
    EXPECT_EQ(network.sent.size(), 4u);
    // Brands are compared with their case: "orv" belongs to no retailer, so the count of requests
    // stays at 4.
    EXPECT_THAT(Ask(all, "orv", "lamp"), ElementsAre("later CHECKING_STATUS", "none NONE"));
    EXPECT_EQ(network.sent.size(), 4u);
}

TEST_F(RetailerAnswersTest, EverybodyWhoWaitsHearsTheAnswerAndNoFailureIsKept) {
    auto all = Make<LocalStockApi>();
    int answered = 0;
    const auto count = [&](const auto&, const ProductStockStatus& status) {
        // The answers that just say CHECKING_STATUS add nothing, so the sum is that of the final
        // ones.
        answered += status.GetStatus() == ProductStockStatus::Status::ADD;
    };
    all.GetStockData("sofa 1", count, "ORV");
    // Asked while the first question is still open. It has to join that one: two questions would
    // take six requests instead of three.
    all.GetStockData("sofa 1", count, "ORV");
    Seconds(10);
    EXPECT_EQ(answered, 2);
    EXPECT_EQ(network.sent.size(), 3u);

    // With no answers left the bed can't be found out about. Each Ask below starts with "later"
    // again, which shows that the failure before it wasn't kept.
    const auto usual = std::exchange(answers, {});
    EXPECT_THAT(Ask(all, "ORV", "bed"), ElementsAre("later CHECKING_STATUS", "none NONE"));
    answers = usual;
    // Half a failure, with a status but no price, isn't kept either.
    answers.erase("stockprice");
    EXPECT_THAT(Ask(all, "ORV", "bed"), ElementsAre("later CHECKING_STATUS", "none ADD"));
    answers = usual;
    EXPECT_THAT(Ask(all, "ORV", "bed"), ElementsAre("later CHECKING_STATUS", "100,00€/75,00€ ADD"));
}

TEST_F(RetailerAnswersTest, BrandsWithoutARetailerHavePagesWhereTheSettingsSayWhere) {
    std::string link;
    const auto take = [&](const std::string& address) { link = address; };
    ZelmoraStockApi nobody;
    nobody.GetLinkUrl("sofa", take, "Casa Nova");
    // Without settings there is no page, and the callback has left the link empty.
    EXPECT_EQ(link, "");
    settings.stockURL = "https://zelmora.es/galeria/";
    nobody.InstallSettings(settings);
    nobody.GetLinkUrl("sofa", take, "Casa Nova");
    // The page is that of the brand, in small letters with "_" for the space; the product's id
    // isn't part of it. No time has to pass, as the answer comes within the call.
    EXPECT_EQ(link, "https://zelmora.es/galeria/casa_nova");
}

}  // namespace
}  // namespace app
