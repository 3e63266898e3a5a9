// The cart as people use it, in the whole application.
#include <gmock/gmock.h>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/catalogue_stock.h"
#include "app/commands/job_manager.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/commerce/budget_manager.h"
#include "app/commerce/buy_cart.h"
#include "app/commerce/stock_control_factory.h"
#include "app/home/rooms/test_rooms.h"
#include "app/profile/test_signed_in.h"
#include "app/projects/project_events.h"

namespace app {
namespace {

using testing::HasSubstr;

class CartPanelTest : public SignedInTest {
protected:
    CartPanelTest() {
        UIEvents::Trigger_PopupKillAll();
        test::Home::Rectangle(0, 0, 6, 4);
        for (const char* id : {"sofa-alba-azul", "silla-ribera-azul", "silla-ribera-azul", "sofa-alba-teja"})
            Place(id);
        WaitFor([this] { return user->CanUse("Carrito: 3"); });
        user->Tap("Carrito: 3");
        application->Seconds(1);
    }
    void Place(const char* id) {
        const engine::Vector3 place{1, 0, 1};
        JobManager::Instance()->AddJob(
            std::make_shared<Object3dInstallationJobCommand>(place, AssetResourceHandler::GetObjectJson(id)));
        application->Frames(2);
    }
    // The retailer has others by now, and the answer to a question about that product comes.
    void ChangePrice(const char* id, const char* price) {
        prices[id] = price;
        application->network.intercept =
            [this](const engine::HttpRequest& request) -> std::optional<engine::HttpAnswer> {
            if (request.url.find("stockprice") == std::string::npos) return std::nullopt;
            engine::Json answer = engine::Json::array();
            for (const auto& [product, euros] : prices) {
                if (request.url.find(product) != std::string::npos)
                    answer.push_back({{"reference", product}, {"price", euros}});
            }
            return TestNetwork::Answer(200, engine::Json{{"products_stock_prices", answer}}.dump());
        };
        StockControlFactory::Instance().GetStockData(*AssetResourceHandler::GetObjectJson(id));
    }
    bool SeesAll(std::initializer_list<const char*> texts) const {
        return std::all_of(texts.begin(), texts.end(), [this](auto* text) { return user->Sees(text); });
    }
    void Tap(const char* name) {
        user->Tap(name);
        application->Frames(2);
    }

    std::map<std::string, std::string> prices{{"sofa-alba-azul", "674.25"}, {"silla-ribera-azul", "89.95"}};
    static constexpr const char* NEWS = "Los precios han cambiado";
};

TEST_F(CartPanelTest, ShowsWhatTheHomeCostsWhileItChanges) {
    EXPECT_TRUE(SeesAll({"674,25€", "899,00€", "Ahorras 224,75€ (25,00%)", "2 uds.", "179,90€"}));
    EXPECT_TRUE(SeesAll({"No disponible", "N/D"}));
    EXPECT_FALSE(user->CanUse("Incluir Sofá Alba 3 plazas, teja"));
    EXPECT_TRUE(SeesAll({"1.078,90€", "-224,75€", "854,15€"}));

    JobManager::Instance()->UndoJob();  // the sofa that can't be had
    application->Frames(4);
    EXPECT_FALSE(user->Sees("No disponible"));
    JobManager::Instance()->UndoJob();  // a chair
    application->Frames(4);
    EXPECT_TRUE(SeesAll({"89,95€", "764,20€"}));
    EXPECT_TRUE(user->CanUse("Carrito: 2"));
}

TEST_F(CartPanelTest, MakesABudgetOfWhatIsWanted) {
    Tap("Incluir Silla Ribera, azul");
    EXPECT_TRUE(user->CanUse("Carrito: 1"));
    Tap("Crear presupuesto");
    user->Type("Nombre del presupuesto", "Mi salón 2º");
    Tap("Aceptar");
    WaitFor([this] { return !application->device.saved.empty(); });
    const engine::PickedFile& file = application->device.saved[0];
    EXPECT_EQ(file.name, "Mi salón 2º.pdf");
    const std::string text(file.content.begin(), file.content.end());
    EXPECT_THAT(text, HasSubstr("(674,25 Eur.)"));
    EXPECT_THAT(text, testing::Not(HasSubstr("Silla")));

    EXPECT_TRUE(user->CanUse("Comprar"));
    Tap("Incluir Sofá Alba 3 plazas, azul");
    EXPECT_FALSE(user->CanUse("Comprar")) << "nothing";
    Tap("Crear presupuesto");
    EXPECT_TRUE(user->Sees("No has elegido nada para el presupuesto"));
    EXPECT_EQ(application->device.saved.size(), 1u);
}

TEST_F(CartPanelTest, NamesWhatNobodyTellsThePriceOf) {
    broken = "mesa-centro-luna-nogal";
    Place("mesa-centro-luna-nogal");
    WaitFor([this] { return user->Sees("Se quedan fuera del total"); });
    EXPECT_TRUE(user->CanUse("Carrito: 4") && user->Sees("854,15€"));
    Tap("Crear presupuesto");
    user->Type("Nombre del presupuesto", "Casa");
    Tap("Aceptar");
    WaitFor([this] { return !application->device.saved.empty(); });
    const engine::Bytes& file = application->device.saved[0].content;
    const std::string text(file.begin(), file.end());
    EXPECT_THAT(text, AllOf(HasSubstr("Mesa"), HasSubstr("N/D"), HasSubstr("(854,15 Eur.)")));

    Tap("Comprar");
    EXPECT_TRUE(user->Sees("no se pueden comprar aquí: Mesa"));
    Tap("Cerrar");
    application->Seconds(1);
    EXPECT_FALSE(user->Sees("Subtotal")) << "the cart doesn't wait behind the purchase";
}

TEST_F(CartPanelTest, NobodyBuysBeforeAllPricesHaveCome) {
    application->network.held = "stockprice";
    Place("mesa-centro-luna-nogal");
    application->Frames(2);
    EXPECT_TRUE(user->Sees("Faltan precios por llegar"));
    EXPECT_FALSE(user->CanUse("Comprar"));
}

TEST_F(CartPanelTest, WhoeverWantsMoreThanThereIsLearnsHowManyAreLeft) {
    Tap("Comprar");
    for (const char* quantity : {"14", "15"}) {
        EXPECT_FALSE(user->Sees("Solo quedan"));
        user->Choose("Cantidad: Sofá Alba 3 plazas, azul", quantity);
        application->Frames(2);
    }
    EXPECT_TRUE(user->Sees("Solo quedan 14"));
}

TEST_F(CartPanelTest, WhoeverIsBuyingSeesWhatThePricesHaveBecomeBeforePaying) {
    Tap("Comprar");
    user->Choose("Cantidad: Silla Ribera, azul", "1");
    EXPECT_TRUE(user->Sees("764,20€"));
    application->network.intercept =
        [](const engine::HttpRequest& request) -> std::optional<engine::HttpAnswer> {
        if (request.url.find("stockprice") == std::string::npos) return std::nullopt;
        return TestNetwork::Answer(
            200, R"({"products_stock_prices":[{"reference":"sofa-alba-azul","price":"700","stock":3}]})");
    };
    application->Seconds(BuyCart::PERIOD);
    WaitFor([this] { return user->Sees("Los precios han cambiado"); });
    Tap("Aceptar");
    EXPECT_TRUE(user->Sees("789,95€")) << "with one chair, as before";
    application->Seconds(BuyCart::PERIOD + 1);
    EXPECT_FALSE(user->Sees("Los precios han cambiado"));
}

TEST_F(CartPanelTest, WhoeverIsBuyingSeesPricesThatComeLate) {
    broken = "mesa-centro-luna-nogal";
    Place("mesa-centro-luna-nogal");
    WaitFor([this] { return user->Sees("Se quedan fuera del total"); });
    Tap("Comprar");
    EXPECT_TRUE(user->Sees("no se pueden comprar aquí: Mesa") && user->Sees("854,15€"));
    broken = "";
    application->Seconds(BuyCart::PERIOD);
    WaitFor([this] { return user->Sees("Los precios han cambiado"); });
    Tap("Aceptar");
    EXPECT_FALSE(user->Sees("no se pueden comprar aquí") || user->Sees("854,15€"));
    EXPECT_TRUE(user->Sees("Mesa de centro Luna")) << "in the list";
}

TEST_F(CartPanelTest, WhoeverIsBuyingHearsOnceOfAllPricesThatComeWithinSeconds) {
    Tap("Comprar");
    application->Seconds(10);
    for (const char* id : {"sofa-alba-azul", "silla-ribera-azul"}) {
        ChangePrice(id, "100");
        application->Seconds(4);
        EXPECT_FALSE(user->Sees(NEWS));
    }
    application->Seconds(2);
    EXPECT_TRUE(user->Sees(NEWS) && user->Sees("300,00€"));
    Tap("Aceptar");
    application->Seconds(20);
    EXPECT_FALSE(user->Sees(NEWS));
}

TEST_F(CartPanelTest, WhoeverIsOccupiedHearsOfOtherPricesAfterwards) {
    const auto change = [this](const char* price) {
        ChangePrice("sofa-alba-azul", price);
        application->Seconds(8);
        EXPECT_FALSE(user->Sees(NEWS)) << price;
    };
    Tap("Comprar");
    Tap("Eliminar producto: Sofá Alba 3 plazas, azul");
    change("700");
    Tap("Cancelar");
    EXPECT_TRUE(user->Sees(NEWS));
    Tap("Aceptar");

    Tap("Continuar");
    FillIn("Ana");
    change("600");
    EXPECT_TRUE(user->CanUse("Código postal"));
    Tap("Continuar");
    WaitFor([this] { return user->Sees(NEWS); });
    Tap("Aceptar");
    Tap("Continuar");
    EXPECT_TRUE(user->Sees("C/ Mayor, 3")) << "what was typed is still there";
    Tap("Continuar");
    WaitFor([this] { return user->CanUse("Pagar 779,90€"); });

    Tap("Pagar 779,90€");
    change("500");
    WaitFor([this] { return user->Sees("No se ha podido iniciar el pago"); });
    application->Seconds(8);
    EXPECT_FALSE(user->Sees(NEWS)) << "one after the other";
    Tap("Volver al pago");
    EXPECT_TRUE(user->Sees(NEWS));
}

// As where each of a shop's servers has prices of its own.
TEST_F(CartPanelTest, PricesThatAreOthersWithEachAnswerLeaveTimeToBuy) {
    int answers = 0, news = 0;
    application->network.intercept =
        [&](const engine::HttpRequest& request) -> std::optional<engine::HttpAnswer> {
        if (request.url.find("stockprice") == std::string::npos) return std::nullopt;
        const engine::Json price{{"reference", "sofa-alba-azul"}, {"price", 600 + ++answers}};
        return TestNetwork::Answer(200, engine::Json{{"products_stock_prices", {price}}}.dump());
    };
    Tap("Comprar");
    for (int second = 0; second < 180; ++second) {
        application->Seconds(1);
        if (!user->Sees(NEWS)) continue;
        ++news;
        Tap("Aceptar");
    }
    EXPECT_EQ(news, 2);
}

TEST_F(CartPanelTest, WhatTheShopTakesThePriceFromIsNotSoldAnyMore) {
    application->network.intercept =
        [](const engine::HttpRequest& request) -> std::optional<engine::HttpAnswer> {
        if (request.url.find("stockprice") == std::string::npos) return std::nullopt;
        return TestNetwork::Answer(200, R"({"products_stock_prices":[
            {"reference":"sofa-alba-azul","price":null,"sale_price":null},
            {"reference":"silla-ribera-azul","price":84.915,"sale_price":84.915}]})");
    };
    application->Seconds(BuyCart::PERIOD);
    WaitFor([this] { return user->Sees("Se quedan fuera del total"); });
    EXPECT_FALSE(user->Sees("674,25€"));
    EXPECT_TRUE(user->Sees("169,84€"));
    Tap("Comprar");
    EXPECT_TRUE(user->Sees("no se pueden comprar aquí: Sofá Alba 3 plazas, azul"));
    EXPECT_TRUE(user->Sees("169,84€"));
}

TEST_F(CartPanelTest, NobodyPaysOtherPricesThanTheShopHasByThen) {
    Tap("Comprar");
    Tap("Continuar");
    FillIn("Ana");
    Tap("Continuar");
    WaitFor([this] { return user->CanUse("Pagar 854,15€"); });
    application->network.intercept =
        [](const engine::HttpRequest& request) -> std::optional<engine::HttpAnswer> {
        if (request.url.find("stockprice") == std::string::npos) return std::nullopt;
        return TestNetwork::Answer(200, R"({"products_stock_prices":[{"reference":"sofa-alba-azul"},
            {"reference":"silla-ribera-azul","price":"89.95"}]})");
    };
    StockControlFactory::Instance().GetStockData(*AssetResourceHandler::GetObjectJson("sofa-alba-azul"));
    application->Seconds(1);
    Tap("Pagar 854,15€");
    EXPECT_TRUE(user->Sees("Los precios han cambiado") && user->Sees("179,90€"));
}

TEST_F(CartPanelTest, OtherQuantitiesThanInTheHomeHoldUntilThatChanges) {
    Tap("Comprar");
    user->Choose("Cantidad: Silla Ribera, azul", "4");
    EXPECT_TRUE(user->Sees("1.034,05€"));
    Tap("Cerrar");
    user->Tap("Carrito: 5");
    application->Seconds(1);
    EXPECT_TRUE(SeesAll({"4 uds.", "359,80€", "1.034,05€"})) << "the cart says what is paid";
    const int32_t buyer = std::exchange(Session::m_userId, 7);
    EXPECT_EQ(CartTotals(BuyCart::Instance().Lines()).total, 854.15)
        << "what somebody else wants is their own business";
    Session::m_userId = buyer;
    Tap("Comprar");
    EXPECT_TRUE(user->Sees("1.034,05€"));
    Tap("Cerrar");
    Place("silla-ribera-azul");
    EXPECT_TRUE(user->CanUse("Carrito: 4")) << "with the three chairs of the home";
    JobManager::Instance()->UndoJob();
    application->Frames(4);
    EXPECT_TRUE(user->CanUse("Carrito: 5"));
    UIEvents::Trigger_ProjectClosed();
    WaitFor([this] { return user->CanUse("Carrito: 3"); });  // as in the next home
}

TEST_F(CartPanelTest, WhatSellsOutDuringThePurchaseLeavesItsList) {
    Tap("Comprar");
    application->network.intercept =
        [](const engine::HttpRequest& request) -> std::optional<engine::HttpAnswer> {
        if (request.url.find("statusflow") == std::string::npos) return std::nullopt;
        return TestNetwork::Answer(200, R"({"products":[{"id":"sofa-alba-azul","add_to_cart":"ADD"},
            {"id":"silla-ribera-azul","add_to_cart":"SOLD_OUT"}]})");
    };
    application->Seconds(BuyCart::PERIOD);
    WaitFor([this] { return user->Sees("Los precios han cambiado"); });
    Tap("Aceptar");
    EXPECT_FALSE(user->CanUse("Eliminar producto: Silla Ribera, azul"));
}

TEST_F(CartPanelTest, WhatARetailerNoLongerSellsIsForgottenWithTheAccount) {
    engine::HttpAnswer answer =
        TestNetwork::Answer(200, R"({"products":[{"id":"sofa-alba-azul","add_to_cart":"NOT_AVAILABLE"}]})");
    application->network.intercept = [&](const engine::HttpRequest& request) {
        const bool asksForStatus = request.url.find("statusflow") != std::string::npos;
        return asksForStatus ? std::optional(answer) : std::nullopt;
    };
    const auto isSold = [this] {
        application->Seconds(1);
        bool isSold = false;
        CatalogueStock::Current()->GetStockStatus(
            "sofa-alba-azul", [&](const auto& status) { isSold = !status; }, "");
        return isSold;
    };
    SignInAsEva();
    EXPECT_FALSE(isSold());
    answer = TestNetwork::Answer(500, "");
    SignIn("demo@zelmora.local", "zelmora-demo");
    EXPECT_TRUE(isSold());
}

TEST_F(CartPanelTest, TheHomeIsPricedWithOneQuestionWhateverIsKnownOfTheStock) {
    for (const bool isStockKnown : {true, false}) {
        int questions = 0;
        application->network.intercept =
            [&](const engine::HttpRequest& request) -> std::optional<engine::HttpAnswer> {
            questions += request.url.find("stockprice") != std::string::npos;
            const bool asksForStock = request.url.find("statusflow") != std::string::npos;
            return asksForStock && !isStockKnown ? std::optional(TestNetwork::Answer(500, "")) : std::nullopt;
        };
        std::optional<double> worth;
        BudgetManager::GETBuyCartItems([&](const auto&, double total) { worth = total; });
        WaitFor([&] { return worth.has_value(); });
        EXPECT_NEAR(worth.value_or(0), 1753.15, 0.001) << "with the sofa that can't be had at present";
        EXPECT_EQ(questions, 1);
    }
}

}  // namespace
}  // namespace app
