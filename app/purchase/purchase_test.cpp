// The way from the cart's lines to the payment, in the whole application.
#include <gmock/gmock.h>

#include <fstream>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/commerce/buy_cart_ui_element.h"
#include "app/profile/delivery_asset_data.h"
#include "app/profile/own_records.h"
#include "app/profile/test_signed_in.h"
#include "app/projects/project_events.h"
#include "app/purchase/global_payment_platform.h"
#include "app/purchase/purchase_summary_view.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/widgets/custom_drop_down_view.h"
#include "engine/ui/interface.h"

namespace app {
namespace {

using engine::Promise;

// A shop's provider, whose answers the test gives.
class TestProvider final : public PaymentServiceProvider {
public:
    // The code under test gets copies that share their state with these, so a test can settle a
    // step long after it was asked for.
    Promise<std::string> token;
    Promise<> chosen, sent, paid;
    // What the provider was last asked, for tests to compare: the merchant account, and the amount
    // with the token, as in "160.00 token".
    std::string account, asked;

    Promise<std::string> GetClientToken(const std::string& merchantAccountId) override {
        account = merchantAccountId;
        return token;
    }
    Promise<> LaunchDropIn(const std::string& amount, const std::string& clientToken) override {
        asked = amount + " " + clientToken;
        return chosen;
    }
    Promise<> SendPaymentMethod() override { return sent; }
    Promise<> CreateTransaction(const std::vector<BuyCartItemsToBudget>&) override { return paid; }
};

// The settings here are the application's own, without the provider that PurchaseTest writes into
// them. The token is ready beforehand, so a platform that did ask would get its answer at once.
TEST(GlobalPaymentPlatformTest, AsksNoProviderWhereTheSettingsHaveNone) {
    headless::Application application;
    const auto provider = std::make_shared<TestProvider>();
    provider->account = "not asked";
    provider->token.Resolve("token");
    GlobalPaymentPlatform::Instance().IntegrateWith(provider);
    // Empty until the platform answers, which tells "no answer yet" from "not paid".
    std::optional<bool> isPaid;
    GlobalPaymentPlatform::Instance().LaunchPaymentOptionsView([] { return std::optional(PaymentData{}); },
                                                               [&](bool answer) { isPaid = answer; });
    // Runs just past the time limit, so that a late answer would be noticed too.
    application.Seconds(GlobalPaymentPlatform::PATIENCE + 0.1);
    EXPECT_EQ(isPaid, false);
    EXPECT_EQ(provider->account, "not asked");
}

// Signs in with settings that name a payment provider, and offers the steps that the tests share.
class PurchaseTest : public SignedInTest {
protected:
    PurchaseTest() : SignedInTest(SettingsWithProvider()) {}

    static std::string SettingsWithProvider() {
        std::ifstream file(ZELMORA_SOURCES "/content/settings/appSetting.json");
        auto settings = engine::Json::parse(file);
        for (auto& section : settings["Sections"]) {
            // Only sections that already have a payment service are changed; the rest stays as in
            // the settings file that the application ships.
            if (!section.contains("paymentServiceType")) continue;
            section["paymentServiceType"] = 1;
            section["merchantAccountId"] = "shop";
        }
        return settings.dump();
    }

    using Lines = std::vector<BuyCart_UIElement>;
    static constexpr const char* CONSENT = "La tienda puede conservar estos datos para otras compras";

    // Takes the prices for one piece. The product comes from the catalogue, so the id must exist
    // there.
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
        // Popups left from signing in or from an earlier purchase would lie over the page.
        UIEvents::Trigger_PopupKillAll();
        CompletePanelManager::Instance()->OpenPanel(CompletePanelType::Payment, true, {lines});
        WaitFor([this] { return user->CanUse("Continuar"); });
        application->Seconds(1);  // what is stored has been read
    }
    void Press(const char* button) {
        user->Tap(button);
        application->Frames(2);  // the page takes its new shape
    }
    // By the second button of its name.
    void EditAddress() {
        auto buttons = engine::Scene::FindAll<engine::Button>();
        // The order counts here: the last of these buttons belongs to the address, while
        // Press("Editar") leads back to the list.
        std::erase_if(buttons, [](const engine::Button* one) { return one->Name() != "Editar"; });
        buttons.back()->Click();
        application->Frames(2);
    }
    bool IsAddressStored() {
        const auto records = GetOwnRecords<DeliveryAssetData>();
        // The records are loaded asynchronously, so Get has to wait until they are settled.
        WaitFor([&] { return !records.IsPending(); });
        return !records.Get().empty();
    }
    // From the list to the payment, for the first time.
    void GoToPayment(bool isAddressKept = false) {
        Press("Continuar");
        FillIn("Ana");
        // A tap toggles the consent, which is off at first.
        if (isAddressKept) user->Tap(CONSENT);
        Press("Continuar");
        WaitFor([this] { return user->Sees("Pagar "); });
        application->Frames(2);
    }
    // For two sofas. The provider hasn't answered yet.
    std::shared_ptr<TestProvider> BeginToPay(bool isAddressKept = false) {
        auto provider = std::make_shared<TestProvider>();
        GlobalPaymentPlatform::Instance().IntegrateWith(provider);
        Open({Line("sofa-alba-azul", 2, 100, 80)});
        GoToPayment(isAddressKept);
        // Two pieces at the current price of 80, not at the normal price of 100.
        Press("Pagar 160,00€");
        return provider;
    }
};

// One walk through all the steps: a quantity is changed, the address is refused and then accepted,
// and the list is emptied from the payment step.
TEST_F(PurchaseTest, LeadsThroughTheListAndTheAddressToThePaymentAndBack) {
    Lines lines{Line("sofa-alba-azul", 3, 10, 8), Line("butaca-lino-azul", 1, 100, 100)};
    lines.push_back(Line("silla-ribera-azul", 1, 50, 50));
    // Still among the lines, but it must count neither in the list nor in the totals.
    lines.back().isWanted = false;
    Open(lines);
    // Three at 10 are 30, three at 8 are 24, and the 6 saved are 20 % of 30.
    EXPECT_TRUE(user->Sees("30,00€") && user->Sees("24,00€") && user->Sees("6,00€ (20,00%)"));
    // The subtotal is 30 + 100 at normal prices, the total 24 + 100 at current ones. Without 21 %
    // tax, 124 / 1.21 gives 102.48, which leaves 21.52 of tax.
    EXPECT_TRUE(user->Sees("130,00€") && user->Sees("-6,00€") && user->Sees("102,48€") &&
                user->Sees("21,52€") && user->Sees("124,00€"))
        << "the tax is in the prices that people have seen";
    EXPECT_FALSE(user->Sees("Silla Ribera")) << "the cart leaves it out";
    user->Choose("Cantidad: Sofá Alba 3 plazas, azul", "5");
    EXPECT_TRUE(user->Sees("50,00€") && user->Sees("40,00€") && user->Sees("10,00€ (20,00%)"));
    // Five at 8 are 40, and the armchair adds 100.
    EXPECT_TRUE(user->Sees("140,00€"));

    Press("Continuar");
    user->Type("Teléfono", "seis");
    Press("Continuar");
    // A word is no phone number and the other fields are empty, so the form stays open and shows
    // what is wanted.
    EXPECT_TRUE(user->Sees("Rellena este campo") && user->Sees("Elige una opción"));
    EXPECT_FALSE(user->Sees("Pagar "));
    FillIn("Ana");
    Press("Continuar");
    WaitFor([this] { return user->CanUse("Pagar 140,00€"); });
    application->Frames(2);
    EXPECT_TRUE(user->Sees("C/ Mayor, 3\n28013, Madrid"));

    user->PlaceOf("Editar");
    EXPECT_TRUE(user->Sees("x5"));

    Press("Editar");  // the list
    EXPECT_FALSE(user->Sees("Pagar "));
    // Cancelling must leave the total as it was; only the second question is confirmed.
    Press("Eliminar producto: Sofá Alba 3 plazas, azul");
    Press("Cancelar");
    EXPECT_TRUE(user->Sees("140,00€"));
    Press("Eliminar producto: Sofá Alba 3 plazas, azul");
    Press("Eliminar");
    // Only the armchair at 100 is left: 100 / 1.21 is 82.64, and the tax is 17.36.
    EXPECT_TRUE(user->Sees("82,64€") && user->Sees("17,36€"));
    Press("Continuar");
    EXPECT_TRUE(user->CanUse("Pagar 100,00€")) << "the address is still there";

    Press("Editar");
    Press("Eliminar producto: Butaca Lino");
    Press("Eliminar");
    EXPECT_TRUE(user->Sees("0,00€") && user->Sees("No queda nada"));
    EXPECT_FALSE(user->CanUse("Continuar"));
}

// Three attempts that don't get as far as the payment form: no provider appears in time, the
// provider's token is of no use, and the page is closed while it waits.
TEST_F(PurchaseTest, SaysThatNothingWasChargedWhenThePaymentCanNotBegin) {
    Open({Line("sofa-alba-azul", 2, 100, 80)});
    GoToPayment();
    Press("Pagar 160,00€");
    EXPECT_TRUE(user->Sees("Conectando"));
    EXPECT_FALSE(user->CanUse("Pagar 160,00€"));
    // No provider has been integrated, so the attempt ends only when the platform's patience runs
    // out.
    application->Seconds(GlobalPaymentPlatform::PATIENCE + 0.1);
    EXPECT_TRUE(user->Sees("No se ha podido iniciar el pago") && user->Sees("No se te ha cobrado nada"));
    Press("Volver al pago");
    EXPECT_TRUE(user->CanUse("Pagar 160,00€") && user->CanUse("Descargar presupuesto"));

    const auto refusing = std::make_shared<TestProvider>();
    refusing->token.Resolve("");
    GlobalPaymentPlatform::Instance().IntegrateWith(refusing);
    Press("Pagar 160,00€");
    EXPECT_TRUE(user->Sees("No se ha podido iniciar el pago"));
    EXPECT_EQ(refusing->asked, "");
    Press("Volver al pago");
    // The refusing provider would answer at once. Without one the next attempt waits for the whole
    // time limit, which leaves time to close the page.
    GlobalPaymentPlatform::Instance().IntegrateWith(nullptr);

    // Nobody hears of it who has left meanwhile.
    Press("Pagar 160,00€");
    Press("Cerrar");
    application->Seconds(GlobalPaymentPlatform::PATIENCE + 0.1);
    EXPECT_FALSE(user->Sees("No se ha podido iniciar el pago"));
}

TEST_F(PurchaseTest, PaysOnlyWhereTheShopsProviderSaysSo) {
    const auto provider = BeginToPay(true);
    provider->token.Resolve("token");
    // The provider gets the amount with a point and two decimals, unlike the "160,00€" on the
    // button.
    EXPECT_EQ(provider->asked, "160.00 token");
    EXPECT_EQ(provider->account, "shop");
    // The time limit applies to getting started, not to people choosing how to pay: twice its
    // length passes and the payment still goes on.
    application->Seconds(GlobalPaymentPlatform::PATIENCE * 2);  // people look for their card
    provider->chosen.Resolve();
    provider->sent.Resolve();
    application->Frames(2);
    // A payment method that was chosen and sent isn't a payment yet; only CreateTransaction
    // settles that.
    EXPECT_FALSE(user->Sees("¡Compra realizada!"));
    provider->paid.Resolve();
    application->Frames(2);
    EXPECT_TRUE(user->Sees("¡Compra realizada!"));
    Press("Ver mis compras");
    WaitFor([this] { return user->Sees("Hola, Ana"); });
}

// Runs once with a payment that succeeds and once with one that is refused. Either way the outcome
// has to appear although the page was closed long before.
TEST_F(PurchaseTest, TellsWhatBecameOfAPaymentAlsoToWhoeverHasClosedItsPage) {
    const Lines lines{Line("sofa-alba-azul", 2, 100, 80)};
    for (const bool isPaid : {true, false}) {
        const auto provider = std::make_shared<TestProvider>();
        GlobalPaymentPlatform::Instance().IntegrateWith(provider);
        Open(lines);
        // The first pass stores the address, so in the second the list leads straight to the
        // payment.
        isPaid ? GoToPayment(true) : Press("Continuar");
        Press("Pagar 160,00€");
        provider->token.Resolve("token");
        Press("Cerrar");
        Open(lines);
        Press("Continuar");
        // The button is there but can't be used while the earlier payment is still open, even on a
        // page opened anew.
        EXPECT_TRUE(user->Sees("Pagar 160,00€") && !user->CanUse("Pagar 160,00€")) << "nobody pays twice";
        Press("Cerrar");
        provider->chosen.Resolve();
        provider->sent.Resolve();
        isPaid ? provider->paid.Resolve() : provider->paid.Reject("The card was refused");
        application->Seconds(0.2);
        EXPECT_TRUE(user->Sees(isPaid ? "¡Compra realizada!" : "El pago no se ha completado"));
        // Closes the message, so that it isn't in the way of the next pass.
        user->PressKey("Escape");
        application->Frames(2);
    }
}

// The payment belongs to the one who began it. The provider finishes it only after somebody else
// has signed in, and its outcome must not be shown to them.
TEST_F(PurchaseTest, WhoeverSignsInMeanwhileHearsNothingOfThePayment) {
    const auto provider = BeginToPay();
    provider->token.Resolve("token");
    Press("Cerrar");
    SignInAsEva();
    provider->chosen.Resolve();
    provider->sent.Resolve();
    provider->paid.Resolve();
    application->Seconds(0.2);
    EXPECT_FALSE(user->Sees("¡Compra realizada!"));
}

// Here the same person signs in again, so the news is held back during the login and told
// afterwards.
TEST_F(PurchaseTest, WhoHasToSignInAnewMeanwhileHearsThenThatItIsPaid) {
    struct TestVisit : engine::Visit {
        bool asks = false;
        // Takes the place of the current visit for this test only and has to be there before the
        // payment begins; the destructor withdraws it.
        TestVisit() { current = this; }
        ~TestVisit() override { current = nullptr; }
        void AskBeforeLeaving(bool asksNow) override { asks = asksNow; }
    } visit;
    const auto provider = BeginToPay();
    // As long as no token has come nothing can have been paid, so leaving the page needs no
    // question.
    EXPECT_FALSE(visit.asks);
    provider->token.Resolve("token");
    application->Frames(2);
    EXPECT_TRUE(visit.asks) << "a closed page couldn't tell what became of the payment";
    Session::CleanCredential();
    UIEvents::Trigger_PopupKillAll();
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {"Entrar"});
    provider->chosen.Resolve();
    provider->sent.Resolve();
    provider->paid.Resolve();
    application->Seconds(0.2);
    // The payment is settled, so leaving needs no question any more, but nobody is signed in who
    // could be told.
    EXPECT_FALSE(visit.asks || user->Sees("¡Compra realizada!"));
    user->Type("E-mail", "demo@zelmora.local");
    user->Type("Contraseña", "zelmora-demo");
    user->Tap("Entrar");
    WaitForProjects();
    user->Tap("Empezar");
    WaitFor([this] { return user->Sees("¡Compra realizada!"); });
}

// First an address without consent, which lasts for the visit but isn't stored; then consent is
// given and taken back.
TEST_F(PurchaseTest, StoresAnAddressOnlyAsLongAsItsOwnerAgrees) {
    const Lines lines{Line("sofa-alba-azul", 2, 100, 80)};
    Open(lines);
    GoToPayment();
    EXPECT_TRUE(user->Sees("C/ Mayor, 3"));
    EXPECT_FALSE(IsAddressStored());

    Press("Cerrar");
    Open(lines);
    Press("Continuar");
    EXPECT_TRUE(user->Sees("C/ Mayor, 3")) << "nobody has to type it twice in a visit";
    for (const bool agrees : {true, false}) {
        // Each tap toggles the consent: it is on in the first pass and off in the second, which
        // has to delete what the first one stored.
        user->Tap(CONSENT);
        Press("Continuar");
        WaitFor([this] { return user->CanUse("Pagar 160,00€"); });
        EXPECT_EQ(IsAddressStored(), agrees);
        EditAddress();
    }
}

// The first pass fails to store the address, the second to delete it. Neither may stop the
// purchase, and both succeed at the second try.
TEST_F(PurchaseTest, GoesOnWhenTheAddressCanNotBeKept) {
    Open({Line("sofa-alba-azul", 2, 100, 80)});
    Press("Continuar");
    FillIn("Ana");
    user->Tap(CONSENT);
    for (const char* problem : {"No se han podido guardar tus datos", "No se han podido borrar tus datos"}) {
        // Requests to this path fail until it is reset.
        broken = "/api/assets";
        Press("Continuar");
        WaitFor([&] { return user->Sees(problem); });
        UIEvents::Trigger_PopupKillAll();
        application->Frames(2);
        EXPECT_TRUE(user->Sees("C/ Mayor, 3") && user->CanUse("Pagar 160,00€"));
        EditAddress();
        EXPECT_FALSE(user->Sees("No se han podido")) << "they know";
        broken = "";
        Press("Continuar");  // once more
        WaitFor([this] { return user->CanUse("Pagar 160,00€"); });
        EditAddress();
        // Turns the consent off for the second pass, where going on means deleting the address.
        user->Tap(CONSENT);
    }
}

// Covers two people: one with nothing stored, and one whose stored address can't be read.
TEST_F(PurchaseTest, WhoseAddressCantBeReadTypesItAnew) {
    const Lines lines{Line("sofa-alba-azul", 2, 100, 80)};
    const auto typeAnew = [&] {
        // Only reading the delivery data fails, and it stays so after the lambda has returned,
        // until the test resets it.
        broken = "typeFilter=deliveryData";
        Open(lines);
        Press("Continuar");
        WaitFor([this] { return user->Sees("No se han podido leer tus datos"); });
        EXPECT_FALSE(user->Sees("C/ Mayor, 3"));
        FillIn("Eva");
    };
    Open(lines);
    GoToPayment(true);
    SignInAsEva();
    typeAnew();
    Press("Continuar");
    // What can't be read can't be ruled out either, so even someone who has stored nothing is
    // warned that older data may remain.
    WaitFor([this] { return user->Sees("puede que la tienda conserve los de antes"); });
    UIEvents::Trigger_PopupKillAll();
    EXPECT_TRUE(user->CanUse("Pagar 160,00€"));

    SignIn("demo@zelmora.local", "zelmora-demo");
    typeAnew();
    // The service works again before the address is confirmed, so the old one, stored with consent
    // at the start, can be deleted.
    broken = "";
    Press("Continuar");
    WaitFor([this] { return user->CanUse("Pagar 160,00€"); });
    EXPECT_FALSE(IsAddressStored()) << "nobody has agreed to that this time";
}

// The correction is typed but not confirmed before the page is closed. On return, the purchase
// must stop at the address instead of using the stored one.
TEST_F(PurchaseTest, NothingIsSentToAnAddressThatIsBeingCorrected) {
    const Lines lines{Line("sofa-alba-azul", 2, 100, 80)};
    Open(lines);
    GoToPayment(true);
    EditAddress();
    user->Type("Ciudad", "Toledo");
    Press("Cerrar");
    Open(lines);
    Press("Continuar");
    EXPECT_TRUE(user->Sees("Toledo"));
    EXPECT_FALSE(user->Sees("Pagar ")) << "the one before it is still stored";
}

// Follows a profile through three states: typed but not saved, saved and then changed, and changed
// with a failed attempt to save.
TEST_F(PurchaseTest, WhatIsOnlyTypedInTheProfileIsNoAddressToDeliverTo) {
    const Lines lines{Line("sofa-alba-azul", 2, 100, 80)};
    const auto openProfile = [this] {
        UIEvents::Trigger_HamburgerButtonClick(HamburgerItemAction::Profile);
        WaitFor([this] { return user->CanUse("Nombre"); });
        application->Frames(2);
    };
    UIEvents::Trigger_PopupKillAll();
    openProfile();
    FillIn("Ana");
    Press("Cerrar");
    Open(lines);
    Press("Continuar");
    // What was typed fills the form in advance, but it has to be confirmed there before the
    // payment appears.
    EXPECT_TRUE(user->Sees("C/ Mayor, 3"));
    EXPECT_FALSE(user->Sees("Pagar "));
    user->PlaceOf("Continuar");
    EXPECT_TRUE(user->Sees("Estos datos no están guardados"));
    Press("Cerrar");

    openProfile();
    user->Tap("Guardar");
    WaitFor([this] { return user->Sees("Guardado"); });
    user->Type("Ciudad", "Toledo");
    Press("Cerrar");
    Open(lines);
    Press("Continuar");
    // The saved address still holds, as the new city was typed without saving.
    EXPECT_TRUE(user->CanUse("Pagar 160,00€") && user->Sees("28013, Madrid"));
    Press("Cerrar");

    openProfile();
    EXPECT_TRUE(user->Sees("Toledo")) << "nothing that was typed is lost";
    broken = "/api/assets";
    user->Tap("Guardar");
    WaitFor([this] { return user->Sees("No se han podido guardar tus datos"); });
    broken = "";
    Press("Cerrar");
    Open(lines);
    Press("Continuar");
    // Trying to save counts even if it fails: the new city now comes before the stored one, and
    // has to be confirmed in the purchase.
    EXPECT_TRUE(user->Sees("Toledo")) << "they wanted it to hold";
    EXPECT_FALSE(user->Sees("Pagar "));
}

TEST_F(PurchaseTest, LeadsTheKeyboardFromStepToStep) {
    // Nothing may be selected at all, so the pointer is checked before its name is read.
    const auto focus = [] {
        return engine::Interface::Selected() ? engine::Interface::Selected()->Name() : "";
    };
    Open({Line("sofa-alba-azul", 2, 100, 80)});
    EXPECT_EQ(focus(), "Lista de la compra");
    Press("Continuar");
    EXPECT_EQ(focus(), "Datos de entrega");
    FillIn("Ana");
    Press("Continuar");
    EXPECT_EQ(focus(), "Método de pago");
    Press("Editar");
    EXPECT_EQ(focus(), "Lista de la compra");
}

TEST_F(PurchaseTest, LeavesTheListItsWidthWhenATabletIsTurnedRound) {
    const auto turn = [this](engine::Vector2 screen) {
        application->display.shape = {screen, {0, 0, screen.x, screen.y}, 1};
        application->Frames(2);
    };
    turn({1180, 820});
    Open({Line("sofa-alba-azul", 1, 10, 10)});
    const auto placeOf = [](engine::Component& part) {
        return part.Get<engine::RectTransform>()->OnScreen();
    };
    // Wide comes twice, so that turning back is tested as well as turning away.
    for (const bool isWide : {true, false, true}) {
        turn(isWide ? engine::Vector2{1180, 820} : engine::Vector2{820, 1180});
        const engine::Rect steps = placeOf(*engine::Scene::Find<CustomDropDownView>());
        const engine::Rect summary = placeOf(*engine::Scene::Find<PurchaseSummaryView>());
        // Comparing with isWide checks both ways: the summary stands beside the steps on a wide
        // screen, and must not on a narrow one.
        EXPECT_EQ(summary.Left() >= steps.Right(), isWide);
        EXPECT_EQ(summary.Top() <= steps.Bottom(), !isWide);
    }
}

TEST_F(PurchaseTest, NamesWhatHasNoPriceAndLeavesItOut) {
    // The second line has no price, so the total is that of the two sofas, 2 × 80.
    Open({Line("sofa-alba-azul", 2, 100, 80), Line("butaca-lino-azul", 1, 0, 0)});
    EXPECT_TRUE(user->Sees("no se pueden comprar aquí: Butaca Lino") && user->Sees("160,00€"));
    // It is only named in the note and gets no entry of its own, hence no button to delete it.
    EXPECT_FALSE(user->CanUse("Eliminar producto: Butaca Lino"));
}

TEST_F(PurchaseTest, PaysForTheOrderAsItStandsWhenTheProviderIsReady) {
    const auto provider = BeginToPay();
    Press("Editar");
    // The order shrinks to one sofa after paying has begun but before the token arrives. The
    // amount is taken at that later moment, so 80.00 is asked for and not 160.00.
    user->Choose("Cantidad: Sofá Alba 3 plazas, azul", "1");
    Press("Continuar");
    EXPECT_TRUE(user->Sees("Pagar 80,00€"));
    provider->token.Resolve("token");
    EXPECT_EQ(provider->asked, "80.00 token");
    // Ends the payment that has begun, so that it isn't left open.
    provider->chosen.Reject("They have no card at hand");
}

// Going back to the list withdraws the attempt: a token that arrives then must neither open the
// payment form nor bring up a message.
TEST_F(PurchaseTest, WhoeverHasGoneBackToTheListNeitherPaysNorHearsOfIt) {
    const auto provider = BeginToPay();
    Press("Editar");
    provider->token.Resolve("token");
    application->Frames(2);
    EXPECT_EQ(provider->asked, "");
    EXPECT_FALSE(user->Sees("No se ha podido iniciar el pago"));
}

TEST_F(PurchaseTest, KeepsTheAddressOfOneFromTheNextOnTheSameDevice) {
    Lines lines{Line("sofa-alba-azul", 1, 100, 80)};
    Open(lines);
    GoToPayment(true);
    Press("Cerrar");
    Open(lines);
    EXPECT_TRUE(user->Sees("C/ Mayor, 3")) << "known from the last time";
    Press("Continuar");
    // A stored address skips its step, so one "Continuar" is enough.
    EXPECT_TRUE(user->CanUse("Pagar 80,00€"));
    Press("Cerrar");

    SignInAsEva();
    Open(lines);
    Press("Continuar");
    // The form must be ready before its emptiness means anything; otherwise the checks below could
    // pass on a page that is still loading.
    WaitFor([this] { return user->CanUse("Nombre"); });
    EXPECT_FALSE(user->Sees("Ana") || user->Sees("C/ Mayor, 3") || user->Sees("demo@") ||
                 user->Sees("Pagar "));
}

}  // namespace
}  // namespace app
