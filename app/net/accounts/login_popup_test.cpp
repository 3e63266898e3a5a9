#include "app/net/accounts/login_popup.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/settings/configuration_installer.h"
#include "app/game_manager.h"
#include "app/net/accounts/credentials.h"
#include "app/net/web_api.h"
#include "app/ui/interface.h"
#include "cloud/server.h"
#include "engine/ui/interface.h"
#include "headless/robot.h"

namespace app {
namespace {

constexpr const char *DEMO = "demo@zelmora.local", *PASSWORD = "zelmora-demo";

void StartCore() {
    MakeInterface();
    engine::SceneObject& core = engine::Scene::Create("Core");
    core.Add<WebApi>();
    core.Add<GameManager>();
}

// The start of the application, against the real service.
class SignInTest : public testing::Test {
protected:
    SignInTest() {
        cloud::Options options;
        options.data = folder.path / "cloud";
        options.passwordPasses = 1;
        server = std::make_unique<cloud::Server>(options);
        home = "http://localhost:" + std::to_string(server->Start());
        Restart();
    }

    void Restart() {
        user.reset();
        application.reset();
        application = std::make_unique<headless::Application>([] {}, folder.path / "device");
        application->network.home = home;
        GameManager::CleanCredential();
        StartCore();
        user = std::make_unique<headless::Robot>(*application);
        WaitFor([this] { return (IsSignedIn() || user->CanUse("Entrar")) && !IsLoading(); });
        user->Frames(2);
    }
    bool IsLoading() const { return user->Sees("%"); }
    bool IsSignedIn() const { return !GameManager::m_token.empty(); }
    void WaitFor(const std::function<bool()>& condition) { EXPECT_TRUE(application->Until(condition, 30)); }

    headless::TestFolder folder;
    std::unique_ptr<cloud::Server> server;
    std::string home;
    std::unique_ptr<headless::Application> application;
    std::unique_ptr<headless::Robot> user;
};

TEST_F(SignInTest, AWrongPasswordKeepsWhatWasTyped) {
    EXPECT_EQ(engine::Interface::Selected()->Name(), "E-mail");
    user->Tap("Entrar");
    EXPECT_TRUE(user->Sees("Debes Introducir tu email."));
    EXPECT_FALSE(user->Sees("Debes Introducir tu contraseña."));

    user->Type("E-mail", DEMO);
    user->PressKey("Tab");
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Contraseña");
    user->Type("Contraseña", "no es ésta");
    user->PressKey("Enter");
    WaitFor([this] { return user->Sees("Email y/o contraseña incorrectos"); });
    EXPECT_FALSE(IsLoading() || IsSignedIn());
    EXPECT_TRUE(user->Sees(DEMO) && user->Sees("no es ésta"));
    EXPECT_TRUE(user->CanUse("Entrar"));
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Contraseña");
}

TEST_F(SignInTest, IsRememberedOnlyWhenItWasAskedForAndHasWorked) {
    user->Type("E-mail", DEMO);
    user->Type("Contraseña", "no es ésta");
    user->Tap("Recordarme");
    user->PressKey("Enter");
    WaitFor([this] { return user->Sees("incorrectos"); });
    EXPECT_FALSE(CredentialsData::Remembered());
    user->Type("Contraseña", PASSWORD);
    user->Tap("Entrar");
    WaitFor([this] { return IsSignedIn() && !IsLoading(); });
    EXPECT_EQ(CredentialsData::Remembered()->pass, PASSWORD);

    Restart();
    EXPECT_TRUE(IsSignedIn());
    EXPECT_FALSE(user->CanUse("Entrar"));
}

TEST_F(SignInTest, TabGoesThroughTheFormAndThenToAllElseBeforeItComesRound) {
    for (const char* next : {"Contraseña", "Recordarme", "Mostrar contraseña", "¿Has olvidado tu contraseña?",
                             "Entrar", "Regístrate", "E-mail"}) {
        user->PressKey("Tab");
        EXPECT_EQ(engine::Interface::Selected()->Name(), next);
    }
}

TEST_F(SignInTest, WhoeverRegistersCanSignIn) {
    user->Tap("Regístrate");
    const auto expectError = [this](const std::string& text, const std::string& field) {
        user->Tap("Crear cuenta");
        application->Frames(2);
        EXPECT_TRUE(user->Sees(text)) << text;
        EXPECT_EQ(engine::Interface::Selected()->Name(), field) << text;
    };
    user->Type("E-mail", "ana.zelmora");
    user->Type("Nombre", "Ana");
    user->Type("Apellidos", "R");
    user->Type("Contraseña", "corta");
    expectError("Rellena todos los campos", "Repite la contraseña");
    user->Type("Repite la contraseña", "otra");
    user->Tap("He leído y acepto las condiciones de uso y la política de privacidad.");
    expectError("Email no válido", "E-mail");
    user->Type("E-mail", "ana@zelmora.local");
    expectError("al menos 6 caracteres", "Contraseña");
    user->Type("Contraseña", "cortañ7");
    expectError("entre 8 y 16 caracteres", "Contraseña");
    user->Type("Contraseña", "bastante larga ya");
    expectError("entre 8 y 16 caracteres", "Contraseña");
    user->Type("Contraseña", "larga y buena");
    expectError("no coinciden", "Repite la contraseña");
    user->Type("Repite la contraseña", "larga y buena");
    expectError("al menos 2 caracteres", "Apellidos");
    user->Type("Apellidos", "Ríos");
    user->Tap("Crear cuenta");
    WaitFor([this] { return user->Sees("¡Cuenta creada!"); });

    user->PressKey("Enter");
    user->Type("E-mail", "ana@zelmora.local");
    user->Type("Contraseña", "larga y buena");
    user->Tap("Entrar");
    WaitFor([this] { return IsSignedIn(); });
}

TEST(LoginPopupTest, KnowsAddresses) {
    for (const char* good : {"a@b.cd", "ana.rios+casa@mi-sitio.com.es", "-{x}@a.b"})
        EXPECT_TRUE(LoginPopup::CheckValidEmail(good)) << good;
    for (const char* bad :
         {"", "ana", "ana@", "@b.cd", "ana@local", ".ana@b.cd", "a..b@b.cd", "ana.@b.cd", "a@1b.cd",
          "a@b-.cd", "a@b--c.de", "a@b.cd.", "a@b@c.de", "a b@c.de", "añ@b.cd", "a@b.cd "})
        EXPECT_FALSE(LoginPopup::CheckValidEmail(bad)) << bad;
}

TEST(LoginPopupTest, LetsInTheDomainsOfTheEdition) {
    headless::Application application;
    EXPECT_TRUE(LoginPopup::CheckValidDomain("ana@otra.com"));
    ConfigurationSettings settings = CustomZelmoraSettings::Instance().GetValue();
    settings.clients.apiSettings.whitelistedDomains = {"@zelmora.com"};
    CustomZelmoraSettings::Instance().SetValue(settings);
    EXPECT_TRUE(LoginPopup::CheckValidDomain("ana@zelmora.com"));
    EXPECT_FALSE(LoginPopup::CheckValidDomain("ana@ZELMORA.com"));
    EXPECT_FALSE(LoginPopup::CheckValidDomain("@zelmora.com"));
}

}  // namespace
}  // namespace app
