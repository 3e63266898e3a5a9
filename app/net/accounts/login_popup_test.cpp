/*
 * Drives the whole application without a screen, as a user would: a robot taps and types by the
 * Spanish captions, and the tests look at what it sees, at Session and at the remembered
 * credentials. SignInTest runs against a test cloud and can restart the application on the same
 * device folder, which is how the tests find out what was remembered. The last test needs no
 * service and checks the domain rule alone.
 */
#include "app/net/accounts/login_popup.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/game_manager.h"
#include "app/interface.h"
#include "app/net/accounts/credentials.h"
#include "app/net/web_api.h"
#include "app/ui/events/popup_events.h"
#include "cloud/test_cloud.h"
#include "engine/ui/interface.h"
#include "headless/robot.h"

namespace app {
namespace {

// No test registers this account, so the test cloud has to know it from the beginning.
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
    SignInTest() { Restart(); }

    // Ends the running application and starts another on the same folder, so stored credentials
    // survive while the widgets and any network intercept are gone.
    void Restart() {
        // The robot works on the application, so it has to go first.
        user.reset();
        application.reset();
        // The function passed in does nothing; StartCore is called further down, once the network
        // points at the test service and the old session is gone.
        application = std::make_unique<headless::Application>([] {}, folder.path / "device");
        application->network.home = service.address;
        // Session is static and outlives the application: a token left in it would make IsSignedIn
        // true without any sign-in.
        Session::CleanCredential();
        StartCore();
        user = std::make_unique<headless::Robot>(*application);
        // Either ending is fine: remembered people are signed in at once, others get a sign-in
        // page that can be used.
        WaitFor([this] { return (IsSignedIn() || user->CanUse("Entrar")) && !IsLoading(); });
        user->Frames(2);
    }
    void Register(const std::string& email, const std::string& password) {
        user->Tap("Regístrate");
        user->Type("E-mail", email);
        user->Type("Nombre", "Luis");
        user->Type("Apellidos", "Ríos");
        user->Type("Contraseña", password);
        user->Type("Repite la contraseña", password);
        user->Tap("He leído y acepto las condiciones de uso y la política de privacidad.");
        user->Tap("Crear cuenta");
        WaitFor([this] { return user->Sees("¡Cuenta creada!"); });
        user->Tap("Iniciar sesión");
        user->Frames(2);
    }
    // Recognises the loading screen by its percent sign, so any other text with "%" in sight would
    // count as loading.
    bool IsLoading() const { return user->Sees("%"); }
    bool IsSignedIn() const { return !Session::m_token.empty(); }
    // A wait that runs out is recorded as a failure, but the test goes on.
    void WaitFor(const std::function<bool()>& condition) { EXPECT_TRUE(application->Until(condition, 30)); }

    headless::TestFolder folder;
    cloud::TestCloud service;
    std::unique_ptr<headless::Application> application;
    std::unique_ptr<headless::Robot> user;
};

TEST_F(SignInTest, AWrongPasswordKeepsWhatWasTyped) {
    // With no e-mail known, the page selects that field first.
    EXPECT_EQ(engine::Interface::Selected()->Name(), "E-mail");
    user->Tap("Entrar");
    EXPECT_TRUE(user->Sees("Escribe tu e-mail."));
    // Both fields are blank, yet FirstComplaint stops at the first.
    EXPECT_FALSE(user->Sees("Escribe tu contraseña."));

    user->Type("E-mail", DEMO);
    user->Type("Contraseña", "no es ésta");
    user->PressKey("Enter");
    WaitFor([this] { return user->Sees("El e-mail o la contraseña no son correctos"); });
    EXPECT_FALSE(IsLoading() || IsSignedIn());
    EXPECT_TRUE(user->Sees(DEMO) && user->Sees("no es ésta"));
    EXPECT_TRUE(user->CanUse("Entrar"));
    // ShowError knows this message as WrongCredentialsText and therefore leads back to the
    // password.
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Contraseña");
}

TEST_F(SignInTest, IsRememberedOnceItHasWorked) {
    user->Type("E-mail", DEMO);
    user->Type("Contraseña", "no es ésta");
    user->PressKey("Enter");
    WaitFor([this] { return user->Sees("no son correctos"); });
    // Credentials are stored in EndLogin, which a refused sign-in doesn't reach.
    EXPECT_FALSE(CredentialsData::Remembered());
    // Typing replaces the wrong password instead of adding to it, as the stored value below
    // confirms.
    user->Type("Contraseña", PASSWORD);
    user->Tap("Entrar");
    WaitFor([this] { return IsSignedIn() && !IsLoading(); });
    EXPECT_EQ(CredentialsData::Remembered()->pass, PASSWORD);

    Restart();
    EXPECT_TRUE(IsSignedIn());
    EXPECT_FALSE(user->CanUse("Entrar"));
}

TEST_F(SignInTest, TabGoesThroughTheFormAndThenToAllElseBeforeItComesRound) {
    // Starts from the e-mail, selected on opening; the seventh press comes back to it. The order
    // has to match LinkTabOrder in Build.
    for (const char* next : {"Contraseña", "Recordarme", "Mostrar contraseña", "¿Has olvidado tu contraseña?",
                             "Entrar", "Regístrate", "E-mail"}) {
        user->PressKey("Tab");
        EXPECT_EQ(engine::Interface::Selected()->Name(), next);
    }
}

TEST_F(SignInTest, TwoPeopleOnOneDevice) {
    const auto enter = [this](const std::string& email, const std::string& password, bool remembers) {
        user->Type("E-mail", email);
        user->Type("Contraseña", password);
        if (!remembers) user->Tap("Recordarme");  // which it does unless asked not to
        user->Tap("Entrar");
        // Waits for the e-mail and not just for a token, because in the last round somebody else
        // is still signed in when this begins.
        WaitFor([&] { return Session::m_email == email && !IsLoading(); });
        EXPECT_FALSE(user->CanUse("Entrar"));
    };
    const auto leave = [this] {
        bool isOut = false;
        WebApi::Instance()->LogoutToServer(Session::m_email, [&](bool isDone) { isOut = isDone; });
        WaitFor([&] { return isOut; });
        EXPECT_FALSE(IsSignedIn());
    };
    Register("luis@zelmora.local", "larga y buena");

    enter(DEMO, PASSWORD, true);
    leave();
    Restart();
    EXPECT_FALSE(IsSignedIn()) << "signing out also forgets";

    enter(DEMO, PASSWORD, true);
    Restart();
    ASSERT_EQ(Session::m_email, DEMO);
    // The first one goes away without signing out, and the server forgets them.
    application->network.intercept = [](const engine::HttpRequest& request) {
        engine::HttpAnswer answer{.outcome = engine::HttpAnswer::Outcome::Answered, .status = 401};
        // Answers 401 to addresses containing "/users/"; an empty result lets the other requests
        // through to the service.
        return request.url.find("/users/") == std::string::npos ? std::nullopt : std::optional(answer);
    };
    // Signing out has to report that it is done even though the server answers 401.
    leave();
    EXPECT_FALSE(CredentialsData::Remembered()) << "whom the server doesn't know is out, too";
    Restart();

    enter(DEMO, PASSWORD, true);
    // Opens the sign-in over a running session, without leave, so the first person's credentials
    // are still stored when the second signs in with the box off. EndLogin must then forget them,
    // or the restart would bring the first one back.
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {"Entrar"});
    user->Frames(2);
    enter("luis@zelmora.local", "larga y buena", false);
    Restart();
    EXPECT_FALSE(IsSignedIn()) << "not the first one in place of the second";
}

TEST_F(SignInTest, AServerThatFailsAndRecoversLosesNothing) {
    // Captured by reference, so the test can change it while the intercept is in place: 502 fails
    // the sign-in requests, 0 lets everything through.
    int status = 502;
    application->network.intercept = [&](const engine::HttpRequest& request) {
        engine::HttpAnswer answer{.outcome = engine::HttpAnswer::Outcome::Answered, .status = status};
        return status == 0 || request.url.find("signin") == std::string::npos ? std::nullopt
                                                                              : std::optional(answer);
    };
    // The blanks around the address are there on purpose: TypedEmail has to drop them before it is
    // checked and sent.
    user->Type("E-mail", std::string(" ") + DEMO + " ");
    user->Type("Contraseña", PASSWORD);
    user->PressKey("Enter");
    WaitFor([this] { return user->Sees("El fallo es nuestro"); });
    // Declining the retry must leave the page as it was, with the button usable again.
    user->Tap("Ahora no");
    user->Frames(2);
    EXPECT_TRUE(user->Sees(DEMO) && user->CanUse("Entrar") && !IsLoading());

    user->Tap("Entrar");
    WaitFor([this] { return user->CanUse("Reintentar"); });
    status = 0;
    // The second attempt starts from the message, not from the form, and must still carry what was
    // typed.
    user->Tap("Reintentar");
    WaitFor([this] { return IsSignedIn() && !IsLoading(); });
    EXPECT_EQ(Session::m_email, DEMO) << "without the blanks";
}

TEST_F(SignInTest, WhoeverRegistersCanSignIn) {
    // Only 390 high, so that expectError can check that the field complained about is brought into
    // view.
    application->display.shape = {{844, 390}, {0, 0, 844, 390}, 1};
    user->Tap("Regístrate");
    const auto expectError = [this](const std::string& text, const std::string& field) {
        user->Tap("Crear cuenta");
        application->Frames(2);
        EXPECT_TRUE(user->Sees(text)) << text;
        // Leaves just the lambda when it fails; the test itself continues with the next step.
        ASSERT_EQ(engine::Interface::Selected()->Name(), field) << text;
        const engine::Rect place = engine::Interface::Selected()->Element().OnScreen();
        EXPECT_TRUE(place.Bottom() >= 0 && place.Top() <= 390) << field << " can't be seen";
    };
    user->Type("E-mail", "ana.zelmora");
    user->Type("Nombre", "Ana");
    user->Type("Apellidos", "R");
    user->Type("Contraseña", "corta");
    // The short password and the malformed e-mail are wrong too, but blank fields are reported
    // before anything else.
    expectError("Rellena todos los campos", "Repite la contraseña");
    user->Type("Repite la contraseña", "otra");
    user->Tap("He leído y acepto las condiciones de uso y la política de privacidad.");
    expectError("Este e-mail no parece correcto", "E-mail");
    user->Type("E-mail", "ana@zelmora.local");
    expectError("entre 8 y 16 caracteres", "Contraseña");
    // Seven characters but eight bytes in UTF-8, because of the "ñ": counting bytes would wrongly
    // find it long enough.
    user->Type("Contraseña", "cortañ7");
    expectError("entre 8 y 16 caracteres", "Contraseña");
    // Seventeen characters, one more than allowed; the next one has 13.
    user->Type("Contraseña", "bastante larga ya");
    expectError("entre 8 y 16 caracteres", "Contraseña");
    user->Type("Contraseña", "larga y buena");
    expectError("no coinciden", "Repite la contraseña");
    user->Type("Repite la contraseña", "larga y buena");
    expectError("al menos 2 caracteres", "Apellidos");
    user->Type("Apellidos", "Ríos");
    user->PressKey("Escape");  // perhaps meant for a list that the browser had opened
    // Escape has led back to the sign-in. The form opened from there must hold the five texts and
    // the tick again, since the account is created without typing anything.
    user->Tap("Regístrate");
    user->Tap("Crear cuenta");
    WaitFor([this] { return user->Sees("¡Cuenta creada!"); });

    // After success OKButton is the confirmation's button, so Enter goes on to the sign-in.
    user->PressKey("Enter");
    user->Frames(2);
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Contraseña") << "the e-mail is there already";
    user->Tap("Regístrate");
    EXPECT_FALSE(user->Sees("Ana") || user->Sees("larga y buena")) << "what has been sent";
    user->Tap("Ya tengo cuenta");
    // Typed again because the form, opened blank this time, passed on a blank e-mail.
    user->Type("E-mail", "ana@zelmora.local");
    user->Type("Contraseña", "larga y buena");
    user->Tap("Entrar");
    WaitFor([] { return Session::m_email == "ana@zelmora.local"; });
}

TEST(LoginPopupTest, LetsInTheDomainsOfTheEdition) {
    headless::Application application;
    EXPECT_TRUE(LoginPopup::CheckValidDomain("ana@otra.com"));
    // Changes a copy, which has no effect until SetValue puts it back.
    ConfigurationSettings settings = CustomZelmoraSettings::Instance().GetValue();
    settings.clients.apiSettings.whitelistedDomains = {"@zelmora.com"};
    CustomZelmoraSettings::Instance().SetValue(settings);
    EXPECT_TRUE(LoginPopup::CheckValidDomain("ana@zelmora.com"));
    // Domains are compared exactly, so capitals matter; below, nothing stands before the "@".
    EXPECT_FALSE(LoginPopup::CheckValidDomain("ana@ZELMORA.com"));
    EXPECT_FALSE(LoginPopup::CheckValidDomain("@zelmora.com"));
}

}  // namespace
}  // namespace app
