#include <gmock/gmock.h>

#include <ctime>
#include <future>

#include "cloud/cloud_test.h"
#include "cloud/database.h"

namespace cloud {
namespace {

using testing::HasSubstr;
using testing::Not;

constexpr const char* STATUS =
    "/retailers/orvanta:443/products/pallistore/statusflow/v1/1.0.0/statusflow?references=sofa-duna,sofa-x";

TEST_F(CloudTest, OnlyWhoHasSignedInGetsTheRetailersKeysAndWithThemItsAnswers) {
    httplib::Client visitor("127.0.0.1", port);
    EXPECT_THAT(visitor.Get("/api/appConfig/appSetting")->body, Not(HasSubstr("clientSecret")));

    Json stock;
    const Json settings = Json::parse(client->Get("/api/appConfig/appSetting")->body);
    for (const Json& section : settings.at("Sections"))
        stock.update(section.value("controlStock", Json::object()));
    const auto token = [&](const std::string& secret) {
        return visitor.Post(stock.at("identityURL").get<std::string>() + "/oauth2/token",
                            httplib::Params{{"client_id", stock.at("clientId")},
                                            {"client_secret", secret},
                                            {"grant_type", stock.at("grantType")}});
    };
    EXPECT_EQ(token("_guessed")->status, 401);
    const Json given = Json::parse(token(stock.at("clientSecret"))->body);

    const std::string authorization = "Bearer " + given.at("access_token").get<std::string>();
    for (const std::string& wrong :
         {std::string(), std::string("Bearer "), "x" + authorization, authorization + "0"}) {
        EXPECT_EQ(visitor.Get(STATUS, {{"Authorization", wrong}})->status, 401) << wrong;
    }
    EXPECT_EQ(Json::parse(visitor.Get(STATUS, {{"Authorization", authorization}})->body).at("products"),
              Json::parse(R"([{"id": "sofa-duna", "add_to_cart": "ADD"},
                              {"id": "sofa-x", "error": "Invalid reference"}])"));
}

TEST_F(CloudTest, EveryShopSellsWhatWasPublishedForThePriceThatWasTyped) {
    const std::string product = "/retailers/tolm/api/es/es/products/silla-giro-grafito";
    std::string page;
    const auto publish = [&](const std::string& price, const std::string& sale = "") {
        const auto made = client->Post("/api/assets", httplib::Params{{"name", "fileFormData"},
                                                                      {"type", "fileFormData"},
                                                                      {"productID", "silla-giro-grafito"},
                                                                      {"price", price},
                                                                      {"promotionPrice", sale}});
        const Json offer = Json::parse(client->Get(product)->body).at(0);
        page = client->Get("/retailers/orvanta/hogar/search/?s=silla-giro-grafito")->body;
        client->Delete(AddressOf(Json::parse(made->body)));
        return offer.at("price").at("amount");
    };
    EXPECT_EQ(publish("nothing"), 119.2) << "that of the chair that it is a version of";
    EXPECT_EQ(publish("129.9"), 129.9);
    EXPECT_THAT(page, HasSubstr("129,90€"));
    EXPECT_EQ(publish("129.9", "99.5"), 99.5);
    EXPECT_EQ(publish("1.899", "1.299,50"), 1299.5) << "as people write it";
}

// Each has looked before, and found nothing.
TEST_F(CloudTest, OfPagesThatPublishAProductAtOnceOneWins) {
    const httplib::Headers token{{"token", TokenOf(options.demoEmail, options.demoPassword)}};
    const auto publish = [&](int page) {
        const httplib::Params form{{"name", "fileFormData"},
                                   {"type", "fileFormData"},
                                   {"productID", "banco-ana"},
                                   {"price", page % 2 == 0 ? "129.50" : "99.00"}};
        const auto answer = httplib::Client("127.0.0.1", port)
                                .Post("/api/assets?creation=" + std::to_string(page), token, form);
        return answer->status == 200 ? Json::parse(answer->body).at("_id") : Json(answer->status);
    };
    std::vector<std::future<Json>> answers;
    for (int page = 0; page < 8; ++page) answers.push_back(std::async(std::launch::async, publish, page));
    for (const auto& answer : answers) answer.wait();
    const Json stored = Search("assets", R"([{"where": ["productID","==","banco-ana"]}])");
    ASSERT_EQ(stored.size(), 1u);
    const int winner = stored[0].at("price") == "129.50" ? 0 : 1;
    for (int page = 0; page < 8; ++page)
        EXPECT_EQ(answers[page].get(), page % 2 == winner ? stored[0].at("_id") : Json(409)) << page;
}

TEST_F(CloudTest, WhoeverOwnsTheCatalogueNowChangesThePricesThatAnotherOnePublished) {
    const httplib::Params form{
        {"name", "fileFormData"}, {"type", "fileFormData"}, {"productID", "banco-ana"}, {"price", "129.50"}};
    const std::string address = AddressOf(Json::parse(client->Post("/api/assets", form)->body));
    const std::string former = TokenOf(options.demoEmail, options.demoPassword);
    options.demoEmail = "tienda@zelmora.local";
    options.demoPassword = "correcthorse";
    Restart();
    const auto change = [&] {
        return client->Patch(address, "price=99.00", "application/x-www-form-urlencoded")->status;
    };
    client->set_default_headers({{"token", former}});
    EXPECT_EQ(change(), 403);
    EXPECT_EQ(client->Delete(address)->status, 403);
    SignIn(options.demoEmail, options.demoPassword);
    EXPECT_EQ(change(), 200);
    EXPECT_THAT(client->Get("/retailers/tolm/api/es/es/products/banco-ana")->body, HasSubstr("99.0"));
    EXPECT_EQ(client->Delete(address)->status, 200);
}

TEST_F(CloudTest, AProductIsCheckedAsFastHoweverManyThereAre) {
    const auto secondsToFind = [&](const char* collection, const char* field) {
        const std::string clauses = std::string(R"([{"where": [")") + field + R"(","==","banco-7"]}])";
        const std::clock_t start = std::clock();  // of this process alone, however busy the machine is
        for (int i = 0; i < 20; ++i) EXPECT_EQ(Search(collection, clauses).size(), 1u);
        return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    };
    Database database(options.data / "cloud.db");
    const std::string numbers =
        "WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 5000) ";
    database.Change(
        numbers +
        "INSERT INTO catalogue (collection, id, is_demo, record) SELECT 'objects', 'banco-' || n, 0, "
        "json_object('type', 'object', 'low', json_object('model3D_id', 'banco-' || n)) FROM numbers");
    database.Change(
        numbers +
            "INSERT INTO assets (id, author, record) SELECT 'banco-' || n, accounts.id, json_object('type', "
            "'fileFormData', 'productID', 'banco-' || n) FROM numbers JOIN accounts ON email = ?",
        {options.demoEmail});
    EXPECT_LT(secondsToFind("objects", "low.model3D_id"), 0.5);
    EXPECT_LT(secondsToFind("assets", "productID"), 0.5);
}

TEST_F(CloudTest, OnlyVersionsOfDemoProductsCostWhatAnotherOneDoes) {
    for (const char* id : {"banco-ana", "silla-giro"}) {
        client->Post(
            "/api/assets",
            httplib::Params{
                {"name", "fileFormData"}, {"type", "fileFormData"}, {"productID", id}, {"price", "129.50"}});
    }
    for (const auto& [id, price] : {std::pair("banco-ana", "129.5"),
                                    {"banco-ana-xl", ""},
                                    {"silla-giro", "129.5"},
                                    {"silla-giro-grafito", "119.2"},
                                    {"silla-giro-grafito~2", "119.2"},
                                    {"silla-giro-ana", ""}}) {
        const Json found =
            Json::parse(client->Get(std::string("/retailers/tolm/api/es/es/products/") + id)->body);
        EXPECT_EQ(found.empty() ? "" : found[0].at("price").at("amount").dump(), price) << id;
    }
}

TEST_F(CloudTest, TheShopsPageNamesProductsInTheVisitorsLanguage) {
    const std::string page = "/retailers/orvanta/hogar/search/?s=sofa-alba-azul";
    EXPECT_THAT(client->Get(page, {{"Accept-Language", "es"}})->body, HasSubstr("Sofá Alba 3 plazas, azul"));
    EXPECT_THAT(client->Get(page, {{"Accept-Language", "en"}})->body, HasSubstr("Alba 3-seater sofa, blue"));
}

TEST_F(CloudTest, EverybodyFindsThePriceFilesAndOnlyTheOwnerWritesThem) {
    Register("ana@zelmora.local", "correcthorse");
    SignIn("ana@zelmora.local", "correcthorse");
    const auto files = [&](const std::string& productId) {
        return Search("assets", R"([{"where": ["productID","==",")" + productId + R"("]}])");
    };
    Restart();
    SignIn("ana@zelmora.local", "correcthorse");
    ASSERT_EQ(files("sofa-alba-azul").size(), 1u) << "also after another start";
    EXPECT_EQ(files("sofa-alba-azul")[0].at("price"), "899.00");
    EXPECT_EQ(files("sofa-alba-azul")[0].at("promotionPrice"), "674.25");
    EXPECT_TRUE(files("sofa-alba-teja").empty()) << "sold out";
    EXPECT_EQ(client->Post("/api/assets", httplib::Params{{"name", "x"}, {"type", "fileFormData"}})->status,
              403);
}

}  // namespace
}  // namespace cloud
