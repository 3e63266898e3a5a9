// What people read of a product's price and stock, as the real local cloud tells it.
#include "app/browser/price_line.h"

#include <gtest/gtest.h>

#include "app/catalogue/records/object_json.h"
#include "app/commerce/stock_control_factory.h"
#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/interface.h"
#include "app/net/api_calls.h"
#include "app/net/connection_control_management.h"
#include "app/net/test_client.h"
#include "app/ui/events/panel_events.h"
#include "app/view/test_view.h"
#include "cloud/test_cloud.h"

namespace app {
namespace {

// Gives each test a local cloud, a signed-in demo account and loaded settings. The order in the
// constructor matters: requests need the address and the queue, and the settings are fetched by a
// private call, which comes after the token.
class PriceLineTest : public testing::Test, public TestView {
protected:
    PriceLineTest() {
        application.network.home = service.address;
        ConnectionControlManagement::Instance().SetRequestQueue(queue);
        MakeInterface();
        WebApi::Instance()->PostCall(ApiAddress("auth/signin"), {},
                                     {{"email", cloud::Options().demoEmail},
                                      {"password", cloud::Options().demoPassword},
                                      {"sessionDuration", "600"}},
                                     [](const engine::OptionalText& answer) {
                                         const auto json = engine::Json::parse(answer);
                                         Session::SetCredentials("", json["signinBody"]["token"], 7, "");
                                     });
        // The answer to the sign-in arrives later, so the application is run until the token is
        // there. The settings below are awaited in the same way.
        EXPECT_TRUE(application.Until([] { return !Session::m_token.empty(); }));
        const auto download = [](const std::string& address, auto onAnswer) {
            WebApi::Instance()->GetPrivateEndpointCall(address, onAnswer);
        };
        bool isReady = false;
        ConfigurationInstaller::Instance().DownloadingAppSettings(download, [&] { isReady = true; });
        EXPECT_TRUE(application.Until([&] { return isReady; }));
    }
    // The session is static and would outlive the test. With an old token left in it, the next
    // wait for a sign-in would end at once.
    ~PriceLineTest() override { Session::CleanCredential(); }

    // Opens the inspector as the catalogue does, with the product as the only argument, so it
    // isn't taken for an object in the room. The time that runs afterwards lets the local cloud
    // answer.
    void Show(const std::string& id) {
        const auto product = std::make_shared<ObjectJson>();
        product->_id = id;
        product->type = "object";
        product->filters.subType = {"objeto"};
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::INSPECTOR, {product});
        application.Seconds(0.8);
    }

    cloud::TestCloud service;
    RequestQueue queue{10, [](RequestQueue::Task task) { engine::Routines::Start(std::move(task)); }};
};

TEST_F(PriceLineTest, SaysWhatAProductCostsAndWhetherItCanBeHad) {
    // The savings follow from the two prices: 899,00 less 25% is 674,25, and 1.499,00 less 15% is
    // 1.274,15. For the plant without a price, the column of the usual price holds the note,
    // because PriceLine writes both into the same label.
    const struct {
        const char *id, *price, *usual, *saving, *stock;
    } cases[] = {
        {"sofa-alba-azul", "674,25€", "899,00€", "25%", "Disponible"},
        {"sofa-duna-arena~7", "1.274,15€", "1.499,00€", "15%", "Últimas"},
        {"sofa-alba-teja", "899,00€", "", "", "temporalmente"},
        {"sofa-brisa-grafito", "549,00€", "", "", "Descatalogado"},
        {"planta-nueva-verde", "N/D", "Precio no disponible", "", ""},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.id);
        Show(one.id);
        for (const char* text : {one.price, one.usual, one.saving, one.stock}) EXPECT_TRUE(user.Sees(text));
    }
}

TEST_F(PriceLineTest, APriceIsInOnePieceOnANarrowPhone) {
    ObjectJson product;
    product._id = "sofa-alba-azul";
    // Builds the line straight into a column of the given width, without the inspector around it.
    // The label found is the price, as AddParts adds that one first; the check of its text makes
    // sure of it.
    const auto priceIn = [&](float width) {
        engine::build::Piece panel = engine::build::Column(engine::Canvas::Make("Panel")).Width(width);
        engine::build::Column(panel).Add<PriceLine>().Build(product);
        application.Seconds(0.8);
        const engine::Label& price = panel.Get<engine::Label>();
        EXPECT_EQ(price.Text(), "674,25€");
        return price.Element().Size().x;
    };
    // Equal widths mean that the narrow panel took nothing from the price. PriceLine moves the
    // stock status out of the line once no free space is left.
    EXPECT_EQ(priceIn(280), priceIn(400));
}

TEST_F(PriceLineTest, LeadsToTheProductInTheShop) {
    Show("planta-nueva-verde");
    user.Tap("Copiar el enlace");
    user.Tap("Ver en la tienda");
    // Both buttons get the same address from ShopLink, so what was opened has to equal what was
    // copied. These are ASSERTs because the first entry is read right after them.
    ASSERT_EQ(application.device.opened, application.device.copied);
    ASSERT_EQ(application.device.opened.size(), 1u);
    const std::string& page = application.device.opened[0];
    EXPECT_TRUE(page.starts_with(application.network.home + "/")) << page;
    EXPECT_NE(page.find("planta-nueva-verde"), std::string::npos) << page;
}

TEST_F(PriceLineTest, WithoutAnAnswerAProductCanStillBePlaced) {
    // An empty HttpAnswer plays a request that failed, while nullopt lets the request go on to the
    // local cloud. Only addresses with "/retailers/" fail here.
    application.network.intercept = [](const engine::HttpRequest& request) {
        return request.url.find("/retailers/") == std::string::npos ? std::nullopt
                                                                    : std::optional(engine::HttpAnswer());
    };
    Show("sofa-alba-azul");
    EXPECT_TRUE(user.Sees("Consultando el precio"));
    EXPECT_TRUE(user.CanUse("Colocar en la habitación"));
    // At first the line is still waiting. After four more seconds the attempts are over and the
    // note has changed, yet the product isn't called discontinued and its button stays usable.
    application.Seconds(4);
    EXPECT_TRUE(user.Sees("Precio no disponible"));
    EXPECT_FALSE(user.Sees("Descatalogado"));
    EXPECT_TRUE(user.CanUse("Colocar en la habitación"));
}

// The cart covers it, and goes on asking.
TEST_F(PriceLineTest, ShowsNoPriceThatTheShopHasTakenBackMeanwhile) {
    Show("sofa-alba-azul");
    EXPECT_TRUE(user.Sees("674,25€"));
    // From here on the stock request is answered with a price of 0, which has to be read as no
    // price at all. Other requests still reach the local cloud.
    application.network.intercept =
        [](const engine::HttpRequest& request) -> std::optional<engine::HttpAnswer> {
        if (request.url.find("stockprice") == std::string::npos) return std::nullopt;
        return TestNetwork::Answer(200, R"({"products_stock_prices":[{"price":0,"sale_price":0}]})");
    };
    ObjectJson product;
    product._id = "sofa-alba-azul";
    // Asks through the shared stock control, as another part of the interface would. The open page
    // listens to the same event for the same id, so it has to replace the price it already shows.
    StockControlFactory::Instance().GetStockData(product);
    application.Seconds(0.8);
    EXPECT_TRUE(user.Sees("Precio no disponible"));
    EXPECT_FALSE(user.Sees("674,25€"));
}

TEST_F(PriceLineTest, ALateAnswerDoesNotReachTheNextProduct) {
    bool isFirst = true;  // the first attempt fails, so that the answer takes seconds
    // The lambda holds isFirst by reference and clears it on the first stock request, so that one
    // fails and later ones, including its repeat, pass through.
    application.network.intercept = [&](const engine::HttpRequest& request) {
        const bool fails = isFirst && request.url.find("stockprice") != std::string::npos;
        if (fails) isFirst = false;
        return fails ? std::optional(engine::HttpAnswer()) : std::nullopt;
    };
    Show("sofa-alba-azul");
    // The second product opens while the first is still waiting for its repeated request. Its own
    // price shows at once, and the four seconds below give the late answer time to arrive and do
    // harm.
    Show("sofa-brisa-azul");
    EXPECT_TRUE(user.Sees("549,00€"));
    application.Seconds(4);
    EXPECT_TRUE(user.Sees("549,00€"));
    EXPECT_FALSE(user.Sees("674,25€"));
}

// Where both marks occur, the last one is the decimal mark: "1.299,50" and "1,299.50" are both
// 1299.5. A single dot before three digits groups thousands, so "84.915 €" is 84915, but a single
// comma there is decimal, so "84,915" is 84.915. A repeated mark has to group by threes:
// "1,234,567" is read, while "1.29.300" and "1,299,50" are refused. "0.999" is refused too, as no
// number is grouped after a lone zero.
TEST(ReadPrice, KnowsTheFormsThatRetailersWrite) {
    const struct {
        const char* text;
        double euros;
    } cases[] = {{"89.5", 89.5},
                 {"89,50", 89.5},
                 {"1299", 1299},
                 {"1.299,50", 1299.5},
                 {"1,299.50", 1299.5},
                 {"1.299", 1299},
                 {"1.234.567,8", 1234567.8},
                 {"1 299,50 €", 1299.5},
                 {"€1,299.00", 1299},
                 {"1.299,00", 1299},
                 {"84.915 €", 84915},
                 {"84,915", 84.915},
                 {"1.284,915", 1284.915},
                 {"1,234,567", 1234567},
                 {"1\u00A0299,5 EUR", 1299.5},
                 {"1'299.50", 1299.5},
                 {"0.50", 0.5},
                 {"12,3x", 0},
                 {"1e3", 0},
                 {"0", 0},
                 {"", 0},
                 {"gratis", 0},
                 {"-5", 0},
                 {"1.2.3", 0},
                 {"0.999", 0},
                 {"1.29.300", 0},
                 {"1,299,50", 0},
                 {"99999999999999999999", 0}};
    // A refused text has no value and is turned into 0 here, so the rows with 0 cover both refusal
    // and a price of nothing. The comparison is exact, without a tolerance.
    for (const auto& [text, euros] : cases) EXPECT_EQ(ReadPrice(text).value_or(0), euros) << text;
}

}  // namespace
}  // namespace app
