// The user's profile in the whole application, against the real local cloud.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/application.h"
#include "app/game_manager.h"
#include "app/net/accounts/credentials.h"
#include "app/net/accounts/user_data_provider.h"
#include "app/net/test_client.h"
#include "app/profile/delivery_form.h"
#include "app/ui/bars/bar_events.h"
#include "app/ui/loading.h"
#include "app/ui/popups/popup_events.h"
#include "app/ui/views/complete_panel_manager.h"
#include "cloud/test_cloud.h"
#include "engine/io/http.h"
#include "headless/robot.h"

namespace app {
namespace {

using testing::ElementsAre;

class ProfileTest : public testing::Test {
protected:
    ProfileTest() {
        application = std::make_unique<headless::Application>([] {}, folder.path / "device");
        application->network.home = service.address;
        application->network.intercept = [this](const engine::HttpRequest& request) {
            const bool isBroken = !broken.empty() && request.url.find(broken) != std::string::npos;
            return isBroken ? std::optional(TestNetwork::Answer(500, "")) : std::nullopt;
        };
        CredentialsData{"demo@zelmora.local", "zelmora-demo"}.Remember();
        GameManager::CleanCredential();
        Start();
        user = std::make_unique<headless::Robot>(*application);
        WaitForProjects();
    }

    void WaitFor(const std::function<bool()>& condition) { EXPECT_TRUE(application->Until(condition, 30)); }
    void WaitForProjects() {
        WaitFor([this] { return user->CanUse("Nuevo proyecto") && !Loading::isCovering; });
    }
    // From the editor's menu.
    void OpenProfile() {
        UIEvents::Trigger_PopupKillAll();
        UIEvents::Trigger_HamburgerButtonClick(HamburgerItemAction::Profile);
        WaitFor([this] { return user->CanUse("Nombre") || user->CanUse("Reintentar"); });
        application->Frames(2);
    }
    void FillIn(const std::string& name) {
        user->Type("Nombre", name);
        user->Type("Apellidos", "Ríos-García");
        user->Type("Teléfono", "600 123 456");
        user->Type("Dirección", "C/ Mayor, 3");
        user->Type("Código postal", "28013");
        user->Type("Ciudad", "Madrid");
    }
    void SignInAs(const std::string& email, const std::string& password) {
        GameManager::CleanCredential();
        UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {"Entrar"});
        application->Frames(2);
        user->Type("E-mail", email);
        user->Type("Contraseña", password);
        user->Tap("Entrar");
        WaitForProjects();
    }

    headless::TestFolder folder;
    cloud::TestCloud service;
    std::string broken;  // a part of the addresses that fail
    std::unique_ptr<headless::Application> application;
    std::unique_ptr<headless::Robot> user;
};

TEST_F(ProfileTest, KeepsAnAddressForItsOwnerAlone) {
    OpenProfile();
    EXPECT_TRUE(user->Sees("demo@zelmora.local"));
    user->Tap("Guardar");
    EXPECT_TRUE(user->Sees("El texto no puede ser vacío"));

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
    const DeliveryAssetData shown = engine::Scene::Find<DeliveryForm>()->Read({});
    EXPECT_THAT((std::vector<std::string>{shown.userName, shown.city, shown.country, shown.province,
                                          shown.documentIdType, shown.documentNumber, shown.phoneCode}),
                ElementsAre("Ana", "Brest", "Francia", "Bretagne", "NIE", "X1234567L", "+34"));

    EXPECT_EQ(UserDataProvider::Instance().BraintreeCustomerId, "b-7");

    const auto registered = engine::Http::Form("POST", service.address + "/site/v_registerpre.php",
                                               {{"email", "eva@zelmora.local"},
                                                {"name", "Eva"},
                                                {"lastname", "Sanz"},
                                                {"password", "correcthorse"},
                                                {"client", cloud::Options().registrationKey}});
    bool isThere = false;
    engine::Http::Send(registered, [&](const engine::HttpAnswer& answer) { isThere = answer.status == 200; });
    WaitFor([&] { return isThere; });
    SignInAs("eva@zelmora.local", "correcthorse");
    EXPECT_FALSE(user->Sees("Brest")) << "the page of the one before is gone";
    OpenProfile();
    EXPECT_FALSE(user->Sees("Ana") || user->Sees("Brest") || user->Sees("demo@"));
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
    EXPECT_TRUE(user->Sees("No se han podido leer tus datos"));
    broken = "";
    user->Tap("Reintentar");
    WaitFor([this] { return user->CanUse("Guardar"); });
    EXPECT_TRUE(user->Sees("C/ Mayor, 3") && user->Sees("sin guardar"));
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

TEST_F(ProfileTest, ListsPurchasesFromTheLatestToTheOldest) {
    OpenProfile();
    user->Tap("Tus compras");
    WaitFor([this] { return user->Sees("ZL-2026-10482"); });
    EXPECT_TRUE(user->Sees("Fecha: 09/12/2026") && user->Sees("Total: 1.183,30 €"));
    EXPECT_FALSE(user->CanUse("Nombre"));
}

}  // namespace
}  // namespace app
