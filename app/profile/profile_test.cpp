// The user's profile in the whole application.
#include <gmock/gmock.h>

#include "app/profile/delivery_form.h"
#include "app/profile/delivery_user_data_controller.h"
#include "app/profile/own_records.h"
#include "app/profile/test_signed_in.h"
#include "app/profile/user_data_provider.h"
#include "app/ui/events/bar_events.h"

namespace app {
namespace {

using testing::ElementsAre;

class ProfileTest : public SignedInTest {
protected:
    // From the editor's menu.
    void OpenProfile() {
        UIEvents::Trigger_PopupKillAll();
        UIEvents::Trigger_HamburgerButtonClick(HamburgerItemAction::Profile);
        WaitFor([this] { return user->CanUse("Nombre") || user->CanUse("Reintentar"); });
        application->Frames(2);
    }
};

TEST_F(ProfileTest, KeepsAnAddressForItsOwnerAlone) {
    OpenProfile();
    EXPECT_TRUE(user->Sees("demo@zelmora.local"));
    user->Tap("Guardar");
    EXPECT_TRUE(user->Sees("Rellena este campo"));

    FillIn("Ana");
    user->Choose("País", "Francia");
    user->Choose("Provincia", "Bretagne");
    user->Choose("Documento", "NIE");
    user->Type("Número del documento", "X1234567L");
    user->Tap("Guardar");
    WaitFor([this] { return user->Sees("Guardado"); });
    EXPECT_TRUE(user->Sees("Hola, Ana"));
    EXPECT_FALSE(user->CanUse("Guardar")) << "nothing has changed since";
    UserDataProvider::Instance().DeliveryAssetData->braintreeCustomerId = "b-7";  // written by a payment
    user->Type("Ciudad", "Brest");
    user->Tap("Guardar");
    WaitFor([this] { return user->Sees("Guardado"); });

    user->Tap("Cerrar");
    OpenProfile();
    const DeliveryAssetData shown = engine::Scene::Find<DeliveryForm>()->Read();
    EXPECT_THAT((std::vector<std::string>{shown.userName, shown.city, shown.country, shown.province,
                                          shown.documentIdType, shown.documentNumber, shown.phoneCode}),
                ElementsAre("Ana", "Brest", "Francia", "Bretagne", "NIE", "X1234567L", "+34"));

    EXPECT_EQ(UserDataProvider::Instance().BraintreeCustomerId, "b-7");

    SignInAsEva();
    EXPECT_FALSE(user->Sees("Brest")) << "the page of the one before is gone";
    OpenProfile();
    EXPECT_FALSE(user->Sees("Ana") || user->Sees("Brest") || user->Sees("demo@"));
    EXPECT_TRUE(user->Sees("Hola, Eva") && user->Sees("Sanz")) << "as she has registered";
    user->Tap("Tus compras");
    WaitFor([this] { return user->Sees("Todavía no has comprado nada"); });
}

TEST_F(ProfileTest, LosesNothingThatWasTypedWhenItCanNotBeStored) {
    OpenProfile();
    FillIn("Ana");
    broken = "/api/assets";
    user->Tap("Guardar");
    WaitFor([this] { return user->Sees("No se han podido guardar tus datos"); });
    EXPECT_TRUE(user->Sees("C/ Mayor, 3") && user->CanUse("Guardar"));

    user->Tap("Cerrar");
    OpenProfile();
    EXPECT_TRUE(user->Sees("C/ Mayor, 3") && user->Sees("sin guardar"));
    broken = "";
    user->Tap("Guardar");
    WaitFor([this] { return user->Sees("Guardado"); });

    // Closed before the answer has come.
    broken = "/api/assets";
    user->Type("Ciudad", "Toledo");
    user->Tap("Guardar");
    user->Tap("Cerrar");
    WaitFor([this] { return user->Sees("No se han podido guardar tus datos"); });
    broken = "";
    OpenProfile();
    EXPECT_TRUE(user->Sees("Toledo"));
}

// The browser's way back is beside the page's own.
TEST_F(ProfileTest, WhoHasTypedSomethingIsAskedBeforeThePageCloses) {
    struct : engine::Visit {
        bool asks = false;
        void AskBeforeLeaving(bool asksNow) override { asks = asksNow; }
    } visit;
    engine::Visit::current = &visit;
    OpenProfile();
    EXPECT_FALSE(visit.asks);
    FillIn("Ana");
    EXPECT_TRUE(visit.asks);
    user->Tap("Guardar");
    WaitFor([this] { return user->Sees("Guardado"); });
    EXPECT_FALSE(visit.asks);
    user->Type("Ciudad", "Toledo");
    user->Tap("Cerrar");
    application->Frames(2);
    EXPECT_FALSE(visit.asks);
    engine::Visit::current = nullptr;
}

TEST_F(ProfileTest, WhatIsTypedWhileTheFormIsOnItsWayStaysAndIsntTakenForStored) {
    OpenProfile();
    FillIn("Ana");
    application->network.held = "/api/assets";
    user->Tap("Guardar");
    application->Seconds(1);
    EXPECT_TRUE(user->Sees("Guardando…"));
    user->Type("Ciudad", "Toledo");
    application->network.held = "";
    WaitFor([this] { return user->Sees("Hola, Ana"); });
    EXPECT_TRUE(user->Sees("Toledo") && user->CanUse("Guardar"));
    EXPECT_FALSE(user->Sees("Guardado"));
    user->Tap("Guardar");
    WaitFor([this] { return user->Sees("Guardado"); });
    EXPECT_EQ(UserDataProvider::Instance().DeliveryAssetData->city, "Toledo");
}

TEST_F(ProfileTest, AnAddressThatWasCorrectedIsNotReplacedByTheOneBeforeIt) {
    OpenProfile();
    FillIn("Ana");
    broken = "/api/assets";
    user->Tap("Guardar");
    application->Seconds(0.5);  // it is sent once more a moment later
    broken = "";
    user->Type("Ciudad", "Toledo");
    user->Tap("Guardar");
    WaitFor([this] { return user->Sees("Guardado"); });
    application->Seconds(5);
    const auto records = GetOwnRecords<DeliveryAssetData>();
    WaitFor([&] { return !records.IsPending(); });
    EXPECT_EQ(records.Get()[0]->city, "Toledo");
}

TEST_F(ProfileTest, WhatIsTypedWhileTheFormIsStoredIsStillUnsaved) {
    OpenProfile();
    auto& records = DeliveryUserDataController::Instance();
    DeliveryAssetData typed;
    typed.city = "Madrid";
    records.Keep(typed, true);
    records.Save();
    typed.city = "Toledo";
    records.Keep(typed, true);
    WaitFor([] { return UserDataProvider::Instance().DeliveryAssetData != nullptr; });
    ASSERT_TRUE(records.Unsaved());
    EXPECT_EQ(records.Unsaved()->city, "Toledo");
}

TEST_F(ProfileTest, WhatIsStoredLateIsntStoredForWhoeverSignsInMeanwhile) {
    OpenProfile();
    int stored = 0;
    application->network.intercept =
        [&](const engine::HttpRequest& request) -> std::optional<engine::HttpAnswer> {
        stored += request.verb == "POST" && request.url.find("/api/assets") != std::string::npos;
        return std::nullopt;
    };
    auto& records = DeliveryUserDataController::Instance();
    DeliveryAssetData typed;
    typed.consentDataSave = 1;
    records.Keep(typed, true);
    records.Save();
    const auto late = records.Save();  // when the first one has ended
    Session::SetCredentials("eva@zelmora.local", "other", Session::m_userId + 1, "");
    WaitFor([&] { return !late.IsPending(); });
    EXPECT_EQ(stored, 1);
}

TEST_F(ProfileTest, ListsPurchasesFromTheLatestToTheOldest) {
    OpenProfile();
    user->Tap("Tus compras");
    WaitFor([this] { return user->Sees("ZL-2026-10482"); });
    EXPECT_TRUE(user->Sees("Fecha: 09/12/2026") && user->Sees("Total: 1.183,30 €"));
    EXPECT_FALSE(user->CanUse("Nombre"));

    user->Tap("Descargar presupuesto ZL-2026-10482");
    application->Frames(2);
    user->Type("Nombre del presupuesto", "Sofa");
    user->Tap("Aceptar");
    WaitFor([this] { return application->device.saved.size() == 1; });
    EXPECT_EQ(application->device.saved[0].name, "Sofa.pdf");
}

}  // namespace
}  // namespace app
