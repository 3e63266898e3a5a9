// The way from the cart's lines to the payment, in the whole application.
#include <gmock/gmock.h>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/commerce/buy_cart_ui_element.h"
#include "app/profile/test_signed_in.h"
#include "app/purchase/global_payment_platform.h"
#include "app/ui/pages/complete_panel_manager.h"

namespace app {
namespace {

using engine::Promise;

// A shop's provider, whose answers the test gives.
class TestProvider final : public PaymentServiceProvider {
public:
    Promise<std::string> token;
    Promise<> chosen, sent, paid;
    std::string asked;

    Promise<std::string> GetClientToken() override { return token; }
    Promise<> LaunchDropIn(const std::string& amount, const std::string& clientToken) override {
        asked = amount + " " + clientToken;
        return chosen;
    }
    Promise<> SendPaymentMethod() override { return sent; }
    Promise<> CreateTransaction(const std::vector<BuyCartItemsToBudget>&) override { return paid; }
};

class PurchaseTest : public SignedInTest {
protected:
    using Lines = std::vector<BuyCart_UIElement>;

    static BuyCart_UIElement Line(const char* id, int quantity, double normal, double current) {
        BuyCart_UIElement line;
        line.product = AssetResourceHandler::GetObjectJson(id);
        line.quantity = quantity;
        line.normalPrice = normal;
        line.currentPrice = current;
        line.m_itemStatus = ProductStockStatus::Status::ADD;
        return line;
    }
    void Open(const Lines& lines) {
        UIEvents::Trigger_PopupKillAll();
        CompletePanelManager::Instance()->OpenPanel(CompletePanelType::Payment, true);
        CompletePanelManager::Instance()->GetCurrentPanel()->Populate({lines});
        WaitFor([this] { return user->CanUse("Continuar"); });
        application->Seconds(1);  // what is stored has been read
    }
    void Press(const char* button) {
        user->Tap(button);
        application->Frames(2);  // the page takes its new shape
    }
    // From the list to the payment, for the first time.
    void GoToPayment() {
        Press("Continuar");
        FillIn("Ana");
        Press("Continuar");
        WaitFor([this] { return user->Sees("Pagar "); });
        application->Frames(2);
    }
};

TEST_F(PurchaseTest, LeadsThroughTheListAndTheAddressToThePaymentAndBack) {
    Lines lines{Line("sofa-alba-azul", 3, 10, 8), Line("butaca-lino-azul", 1, 100, 100)};
    lines.push_back(Line("silla-ribera-azul", 1, 50, 50));
    lines.back().isWanted = false;
    Open(lines);
    EXPECT_TRUE(user->Sees("30,00€") && user->Sees("24,00€") && user->Sees("6,00€ (20,00%)"));
    EXPECT_TRUE(user->Sees("130,00€") && user->Sees("-6,00€") && user->Sees("124,00€") &&
                user->Sees("26,04€") && user->Sees("150,04€"));
    EXPECT_FALSE(user->Sees("Silla Ribera")) << "the cart leaves it out";
    user->Choose("Cantidad: Sofá Alba 3 plazas, azul", "5");
    EXPECT_TRUE(user->Sees("50,00€") && user->Sees("40,00€") && user->Sees("10,00€ (20,00%)"));
    EXPECT_TRUE(user->Sees("169,40€"));

    Press("Continuar");
    user->Type("Teléfono", "seis");
    Press("Continuar");
    EXPECT_TRUE(user->Sees("Rellena este campo"));
    EXPECT_FALSE(user->Sees("Pagar "));
    FillIn("Ana");
    Press("Continuar");
    WaitFor([this] { return user->CanUse("Pagar 169,40€"); });
    application->Frames(2);
    EXPECT_TRUE(user->Sees("C/ Mayor, 3\n28013, Madrid"));

    user->PlaceOf("Editar");
    EXPECT_TRUE(user->Sees("x5"));

    Press("Editar");  // the list
    EXPECT_FALSE(user->Sees("Pagar "));
    Press("Eliminar producto: Sofá Alba 3 plazas, azul");
    Press("Eliminar");
    EXPECT_TRUE(user->Sees("121,00€"));
    Press("Continuar");
    EXPECT_TRUE(user->CanUse("Pagar 121,00€")) << "the address is still there";

    Press("Editar");
    Press("Eliminar producto: Butaca Lino");
    Press("Eliminar");
    EXPECT_TRUE(user->Sees("0,00€") && user->Sees("No queda nada"));
    EXPECT_FALSE(user->CanUse("Continuar"));
}

TEST_F(PurchaseTest, SaysThatNothingWasChargedWhenThePaymentCanNotBegin) {
    Open({Line("sofa-alba-azul", 2, 100, 80)});
    GoToPayment();
    Press("Pagar 193,60€");
    EXPECT_TRUE(user->Sees("Conectando"));
    EXPECT_FALSE(user->CanUse("Pagar 193,60€"));
    application->Seconds(GlobalPaymentPlatform::PATIENCE + 0.1);
    EXPECT_TRUE(user->Sees("No se ha podido iniciar el pago") && user->Sees("No se te ha cobrado nada"));
    Press("Volver al pago");
    EXPECT_TRUE(user->CanUse("Pagar 193,60€") && user->CanUse("Descargar presupuesto"));

    // Nobody hears of it who has left meanwhile.
    Press("Pagar 193,60€");
    Press("Cerrar");
    application->Seconds(GlobalPaymentPlatform::PATIENCE + 0.1);
    EXPECT_FALSE(user->Sees("No se ha podido iniciar el pago"));
}

TEST_F(PurchaseTest, PaysOnlyWhereTheShopsProviderSaysSo) {
    const auto provider = std::make_shared<TestProvider>();
    GlobalPaymentPlatform::Instance().IntegrateWith(provider);
    Open({Line("sofa-alba-azul", 2, 100, 80)});
    GoToPayment();
    Press("Pagar 193,60€");
    provider->token.Resolve("token");
    EXPECT_EQ(provider->asked, "193.60 token");
    application->Seconds(GlobalPaymentPlatform::PATIENCE * 2);  // people look for their card
    provider->chosen.Resolve();
    provider->sent.Resolve();
    application->Frames(2);
    EXPECT_FALSE(user->Sees("¡Compra realizada!"));
    provider->paid.Resolve();
    application->Frames(2);
    EXPECT_TRUE(user->Sees("¡Compra realizada!"));
    Press("Ver mis compras");
    WaitFor([this] { return user->Sees("Hola, Ana"); });
}

TEST_F(PurchaseTest, PaysForTheOrderAsItStandsWhenTheProviderIsReady) {
    const auto provider = std::make_shared<TestProvider>();
    GlobalPaymentPlatform::Instance().IntegrateWith(provider);
    Open({Line("sofa-alba-azul", 2, 100, 80)});
    GoToPayment();
    Press("Pagar 193,60€");
    Press("Editar");
    user->Choose("Cantidad: Sofá Alba 3 plazas, azul", "1");
    Press("Continuar");
    EXPECT_TRUE(user->Sees("Pagar 96,80€"));
    provider->token.Resolve("token");
    EXPECT_EQ(provider->asked, "96.80 token");
    provider->chosen.Reject("They have no card at hand");
}

TEST_F(PurchaseTest, KeepsTheAddressOfOneFromTheNextOnTheSameDevice) {
    Lines lines{Line("sofa-alba-azul", 1, 100, 80)};
    Open(lines);
    user->Choose("Cantidad: Sofá Alba 3 plazas, azul", "2");
    GoToPayment();
    Press("Cerrar");
    Open(lines);
    EXPECT_TRUE(user->Sees("C/ Mayor, 3")) << "known from the last time";
    Press("Continuar");
    EXPECT_TRUE(user->CanUse("Pagar 193,60€")) << "two, as before";
    Press("Cerrar");

    SignInAsEva();
    Open(lines);
    EXPECT_TRUE(user->Sees("96,80€")) << "how many she wants is her own business";
    Press("Continuar");
    WaitFor([this] { return user->CanUse("Nombre"); });
    EXPECT_FALSE(user->Sees("Ana") || user->Sees("C/ Mayor, 3") || user->Sees("demo@") ||
                 user->Sees("Pagar "));
}

}  // namespace
}  // namespace app
